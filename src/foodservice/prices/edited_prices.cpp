#include "foodservice/prices/edited_prices.h"

#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"

namespace foodservice {
namespace {
std::optional<MealPricesRecord> readPrices(bool) {
  std::optional<MealPricesRecord> prices(std::in_place);
  if (!ReadMealPrices(*prices)) prices.reset();
  return prices;
}

// Merges price by price, unless somebody has changed the groups' grades: then the prices belong to other groups.
MealPricesRecord joinPrices(const MealPricesRecord& latest, const MealPricesRecord& stored, const MealPricesRecord& now,
                            Overlap& both) {
  using R = MealPricesRecord;
  if (latest.PricingGroups != stored.PricingGroups || now.PricingGroups != stored.PricingGroups)
    return JoinValue(latest, stored, now, both);
  return JoinParts(latest, stored, now, both, &R::Meals, &R::AlaCarte);
}
}  // namespace

EditedPrices::EditedPrices()
    : Draft({.what = "the prices",
             .right = Right::Lunch,
             .tables = {&names::MealPrices_MealDefs, &names::MealPrices_AlaCarteDefs, &names::MealPrices_PricingGroups},
             .read = readPrices,
             .write = [](auto& edited, auto&) { return WriteMealPrices(edited); },
             .join = joinPrices}) {}

EditedPrices::Saved EditedPrices::save() {
  const std::optional<bool> sold = changed() ? StudentLunchTransExistThisYear() : false;
  if (!sold) return Saved::Failed;
  if (*sold && Alert_Question(Alert::ChangeDespiteTransactions) != Answer::Yes) return Saved::Declined;
  const bool isAllStored = Draft::save();
  changedDespiteSales |= *sold && !changed();
  return isAllStored ? Saved::Yes : Saved::Failed;
}
}  // namespace foodservice
