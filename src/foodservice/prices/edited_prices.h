#pragma once
// Window: the prices in an editor.
#include "foodservice/meal_prices.h"
#include "session/draft.h"

namespace foodservice {
class EditedPrices : public Draft<MealPricesRecord> {
 public:
  EditedPrices();

  enum class Saved {
    Failed,    // or not all of it is stored: the user has been told
    Declined,  // because the year has sales
    Yes
  };
  Saved save();
  bool changedDespiteSales = false;  // by a save, also by one that has left out some
};
}  // namespace foodservice
