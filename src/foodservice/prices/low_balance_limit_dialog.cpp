#include "foodservice/prices/low_balance_limit_dialog.h"

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/balances/account_balances.h"
#include "foodservice/meal_prices.h"
#include "session/draft.h"

namespace {
constexpr int form = 315;
constexpr ItemId doneButton = 1, saveButton = 1061, limitField = 1101, readOnlyMark = 2702;

struct Limit {
  std::int32_t cents = 0;
  bool operator==(const Limit&) const = default;
};

void edit(Draft<Limit>& subject) {
  const DlgScope dialog(form);
  subject.showAccess(readOnlyMark);
  Limit& limit = subject.now;
  Fields<Limit> fields({Field_Cents(limitField, &Limit::cents, LimitCents)});
  fields.Show(limit);
  DlgItem_SelectText(limitField);
  const auto save = [&] {
    const bool saved = subject.save();
    if (!subject.changed()) fields.Replace(limit);
    return saved;
  };
  for (;;) {
    DlgItem_Enable(saveButton, fields.changed);
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, limit)) continue;
    if (fields.changed && !subject.take()) fields.Replace(limit);
    if (hit == saveButton && fields.changed && save()) DlgItem_SelectText(limitField);
    if (hit == doneButton && AskSaveChanges(subject.changed(), save) != Leaving::Stay) return;
  }
}
}  // namespace

void LowBalanceLimitDialog() {
  if (!MayRead(Right::Lunch)) return;
  const auto read = [](bool) -> std::optional<Limit> {
    const std::optional<std::int32_t> cents = ReadLowBalanceLimit();
    return cents ? std::optional(Limit{*cents}) : std::nullopt;
  };
  Draft<Limit> limit({.what = "the low balance limit",
                      .right = Right::Lunch,
                      .tables = {&names::MealPrices_PricingGroups},
                      .read = read,
                      .write = [](const Limit& edited, auto&) { return WriteLowBalanceLimit(edited.cents); }});
  if (limit.openToChange()) edit(limit);
}
