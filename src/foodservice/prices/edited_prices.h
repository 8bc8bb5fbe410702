#pragma once
// Window: prices that are being edited.
#include "foodservice/meal_prices.h"
#include "session/draft.h"

namespace foodservice {
class EditedPrices : public Draft<MealPricesRecord> {
 public:
  EditedPrices();

  enum class Saved {
    Failed,    // or stored only in part; the user has been told
    Declined,  // because the year has sales
    Yes
  };
  Saved save();
  bool changedDespiteSales = false;  // set by a save, even one that left out some prices
};
}  // namespace foodservice
