#include "foodservice/prices/low_balance_limit_dialog.h"

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/balances/account_balances.h"
#include "session/record_holder.h"

namespace {
constexpr int form = 315;
constexpr ItemId doneButton = 1, saveButton = 1061, limitField = 1101;

struct Limit {
  std::int32_t cents = 0;
  bool operator==(const Limit&) const = default;
};

void edit(Limit stored, const bool writable) {
  const DlgScope dialog(form);
  Limit limit = stored;
  Fields<Limit> fields({Field_Cents(limitField, &Limit::cents, LimitCents)});
  fields.Show(limit);
  DlgItem_SelectText(limitField);
  const auto save = [&] {
    if (!RowsAsRead("the low balance limit")) return false;
    const std::optional<std::int32_t> latest = ReadLowBalanceLimit();  // whose row the lock does not cover
    if (!latest || (*latest != stored.cents && !AskToReplaceOthersChanges("the low balance limit"))) return false;
    if (!WriteLowBalanceLimit(limit.cents) || !CommitEditsAndGoOn()) return false;
    fields.Replace(stored = limit);
    return true;
  };
  for (;;) {
    DlgItem_Enable(saveButton, fields.changed);
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, limit)) continue;
    if (fields.changed && !writable) {
      Alert_ReadOnlyWindow(Right::Lunch, names::MealPrices_MealDefs, "the meal prices");
      fields.Replace(limit = stored);
    }
    if (hit == saveButton && fields.changed && save()) DlgItem_SelectText(limitField);
    if (hit == doneButton && AskSaveChanges(limit != stored, save) != Leaving::Stay) return;
  }
}
}  // namespace

void LowBalanceLimitDialog() {
  if (!MayRead(Right::Lunch)) return;
  const bool writable = MayChange(Right::Lunch) && LockMealPrices();
  if (const std::optional<std::int32_t> cents = ReadLowBalanceLimit()) edit({*cents}, writable);
  ReleaseRows();
}
