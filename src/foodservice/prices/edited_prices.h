#pragma once
// The prices in an editor: locked, read, changed and saved as a whole.
#include "foodservice/meal_prices.h"

namespace foodservice {
class EditedPrices {
 public:
  EditedPrices() = default;
  ~EditedPrices();  // releases the lock
  EditedPrices(const EditedPrices&) = delete;
  EditedPrices& operator=(const EditedPrices&) = delete;

  bool open(bool toChange);  // false: they can't be read, and the user has been told
  bool takeIfFree();         // once others have left: they are locked and read again
  bool writable() const { return writable_; }
  bool changed() const { return now != stored_; }

  enum class Saved {
    Failed,    // the user has been told
    Declined,  // because the year has sales
    Yes,
    DespiteSales
  };
  Saved save();  // at once and for good
  void revert() { now = stored_; }

  MealPricesRecord now;

 private:
  MealPricesRecord stored_;
  bool writable_ = false;
};
}  // namespace foodservice
