#pragma once
// The prices in an editor.
#include "foodservice/meal_prices.h"
#include "session/edited_subject.h"

namespace foodservice {
class EditedPrices : public EditedSubject<MealPricesRecord> {
 public:
  EditedPrices();

  bool open(bool toChange);  // false: they can't be read, and the user has been told

  enum class Saved {
    Failed,    // or not all of it is stored: the user has been told
    Declined,  // because the year has sales
    Yes
  };
  Saved save();
  bool changedDespiteSales = false;  // by a save, also by one that has left out some
};
}  // namespace foodservice
