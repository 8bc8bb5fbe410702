#include "foodservice/accounts/cash_account_window.h"

#include "foodservice/accounts/account_documents.h"
#include "foodservice/accounts/account_window.h"
#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "session/rights.h"
#include "session/select_building.h"
#include "session/session.h"
#include "students/records/lunch_records.h"

namespace foodservice {
namespace {
constexpr ItemId nameLabel = 2501;
constexpr int lockOfCashAccounts = 0;
constexpr std::ptrdiff_t mostLines = 8125;

class CashAccountWindow : public AccountWindow {
 public:
  CashAccountWindow(AccountKey key, const MealPricesRecord& prices)
      : AccountWindow({.form = 319, .sizeSlot = 22, .columns = purchaseColumns(prices), .balance = 2703}),
        key_(key),
        prices_(prices) {}

  void open(const char* building) {
    Win_SetTitle(
        dialog_,
        Fmt(key_.kind == AccountKey::AdultCash ? "%s - Adult Cash Account" : "%s - Student Cash Account", building));
    DlgItem_SetText(nameLabel, CashAccountName(key_));
    if (show()) run();
  }

 private:
  bool load() override {
    std::optional<LunchAccount> account = LunchAccount::read(key_);
    if (!account) return false;
    account_ = std::move(*account);
    if (std::ssize(account_.rows()) > mostLines)
      WarningBox("Not all transactions have been displayed due to the large number of transactions.");
    return true;
  }

  bool lock() override {
    return LockStudentLunchRecord(lockOfCashAccounts) ||
           refuseToSave({names::StudentLunch, lockOfCashAccounts, "this account"});
  }

  std::vector<AccountLine> lines() const override {
    std::vector<AccountLine> all = linesOf(account_);
    if (std::ssize(all) > mostLines) all.erase(all.begin(), all.end() - mostLines);
    return all;
  }

  Then accept(ItemId hit) override {
    if (hit == PrintButton) PrintCashTransactions(account_, prices_);
    return Then::Stay;
  }

  const AccountKey key_;
  const MealPricesRecord& prices_;
};

void CashAccountWin_Open(AccountKey::Kind kind) {
  if (!OpenFoodService()) return;
  auto building = static_cast<std::int16_t>(FirstBuildingWithData());
  if (Login_IsDistrictLevel() && !SelectBuildingDialog(false, building, "Please Select a Building")) return;
  MealPricesRecord prices;
  if (!ReadMealPrices(prices)) return;
  CashAccountWindow({kind, static_cast<std::uint32_t>(BuildingNumberAt(building))}, prices)
      .open(BuildingTable[building].Name.c_str());
}
}  // namespace
}  // namespace foodservice

void EditAdultCashAccount() { foodservice::CashAccountWin_Open(AccountKey::AdultCash); }
void EditStudentCashAccount() { foodservice::CashAccountWin_Open(AccountKey::StudentCash); }
