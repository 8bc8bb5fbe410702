#include "foodservice/prices/edited_prices.h"

#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "session/record_holder.h"
#include "session/rights.h"

namespace foodservice {
EditedPrices::~EditedPrices() { ReleaseRows(); }

bool EditedPrices::open(bool toChange) {
  if (!OpenFoodService()) return false;
  writable_ = toChange && MayChange(Right::Lunch) && LockMealPrices();
  if (!ReadMealPrices(stored_)) return false;
  revert();
  return true;
}

bool EditedPrices::takeIfFree() {
  writable_ = LockMealPrices(WhenHeld::GiveUp) && ReadMealPrices(stored_);
  if (writable_) revert();
  return writable_;
}

EditedPrices::Saved EditedPrices::save() {
  if (!writable_ || !RowsAsRead("the prices")) return Saved::Failed;
  const std::optional<bool> sold = StudentLunchTransExistThisYear();
  if (!sold) return Saved::Failed;
  if (*sold && Alert_Question(Alert::ChangeDespiteTransactions) != Answer::Yes) return Saved::Declined;
  if (!WriteMealPrices(now) || !CommitEditsAndGoOn()) return Saved::Failed;
  stored_ = now;
  return *sold ? Saved::DespiteSales : Saved::Yes;
}
}  // namespace foodservice
