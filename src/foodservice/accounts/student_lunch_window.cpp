#include "foodservice/accounts/student_lunch_window.h"

#include <algorithm>

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/accounts/account_documents.h"
#include "foodservice/accounts/student_account_window.h"
#include "foodservice/point_of_sale/allowed_purchases.h"
#include "foodservice/status/contact_status.h"
#include "platform/alerts.h"
#include "session/record_holder.h"
#include "students/records/contacts.h"

namespace foodservice {
namespace {
enum : ItemId { AllowCharges = 1001, FamilyBalanceLabel = 2509, FamilyBalance = 2706 };
constexpr std::size_t mostRows = 8191;

class StudentLunchWindow : public StudentAccountWindow {
 public:
  explicit StudentLunchWindow(MealPricesRecord& prices)
      : StudentAccountWindow(
            {.form = 318, .sizeSlot = 21, .columns = purchaseColumns(prices), .balance = 2703, .takesDeposits = true},
            {.statusPopup = 2704,
             .economicPopup = 2705,
             .asksDetermination = true,
             .noSensitiveRight = NoRightToChangeStatusText},
            prices) {
    showBalance(FamilyBalance, [this] { return family_ ? family_->balance() : 0; });
  }

 private:
  bool load() override {
    family_.reset();
    return StudentAccountWindow::load();
  }

  bool checkBalance() override {
    if (account_.rows().size() > mostRows) {
      WarningBox("Too many records for this list handle.  Please call QEL.");
      return false;
    }
    if (account_.sum() == account_.balance()) return true;
    refresh(Scroll::ToEnd);
    if (!BalanceDiscrepancyDialog()) return false;
    if (writable_)
      account_.takeSumAsBalance();
    else
      WarningBox("You currently have read-only access to the lunch data.  I cannot update the balance at this time.");
    return writable_;
  }

  bool readContact(std::uint32_t famRefNum) override {
    if (!StudentAccountWindow::readContact(famRefNum)) return false;
    if (!contact_.FamRefNum) return true;  // the contact is gone: the student's own account can still be used
    family_ = LunchAccount::read(familyAccount(famRefNum));
    return family_.has_value();
  }

  bool familyChanged() const { return family_ && family_->changed(); }
  bool changed() const override { return StudentAccountWindow::changed() || familyChanged(); }

  bool lock() override {
    if (!StudentAccountWindow::lock()) return false;
    if (!familyChanged()) return true;
    ContactRecord contact;
    const Access access = ReadContact(contact_.FamRefNum, true, contact);
    return access == Access::Locked || (access == Access::ReadOnly && refuseToSave(heldFamily()));
  }

  std::optional<bool> joinLatest() override {
    const std::optional<bool> own = StudentAccountWindow::joinLatest();
    if (own != true || !familyChanged()) return own;
    const std::optional<std::uint32_t> linked = linkedFamily();
    if (!linked) return {};
    if (*linked != linkedFamily_) return false;  // otherwise a deposit would go to the former family
    const std::optional<LunchAccount> latest = LunchAccount::read(family_->key());
    return latest ? std::optional(family_->joinLatest(*latest)) : std::nullopt;
  }

  bool goOn() override { return StudentAccountWindow::goOn() && (!familyChanged() || family_->readNumbers()); }

  void followOthers() override {
    if (!family_ || family_->isAsRead() != false) return;
    if (std::optional<LunchAccount> latest = LunchAccount::read(family_->key())) family_ = std::move(latest);
    DlgItem_Redraw(FamilyBalance);
  }

  bool write() override { return writeWith(family_ ? &*family_ : nullptr); }

  void showMore() override {
    StudentAccountWindow::showMore();
    DlgItem_SetCheck(AllowCharges, !account_.record().NoCharges);
    DlgItem_Enable(AllowCharges, writable_);
    for (const ItemId item : {FamilyBalanceLabel, FamilyBalance}) DlgItem_Show(item, family_.has_value());
    DlgItem_Redraw(FamilyBalance);
  }

  Then accept(ItemId hit) override {
    switch (hit) {
      case AllowCharges:
        if (writable_) account_.setNoCharges(!DlgItem_GetCheck(AllowCharges));
        break;
      case DepositButton: deposit(); break;
      case RefundButton: add(NewStudentDepositDialog(Money::Refund)); break;
      case NewButton: add(LunchStatusRecordDialog(NoteFor::Student)); break;
      case PurchasesButton: EditAllowedPurchases(recordNumber_, prices_, group(), !writable_); break;
      case ReceiptButton: PrintLunchDepositReceipt(student(), *selected()); break;
      case NoticeButton: printNotice(); break;
      case PrintButton:
        PrintLunchTransactionHistory(student(), account_, prices_, contact_, family_ ? &*family_ : nullptr);
        break;
    }
    return StudentAccountWindow::accept(hit);
  }

  int group() const { return GetPricingGroupIndex(student(), prices_); }

  void add(std::optional<LunchRow> row) {
    if (!row) return;
    row->priceGroup = static_cast<std::uint8_t>(group());
    account_.add(*row);
  }

  HeldRecord heldFamily() const {
    return {names::Contacts, contact_.FamRefNum,
            Fmt("the family lunch account of %s, %s", contact_.LastName.c_str(), contact_.FirstName.c_str())};
  }

  void deposit() {
    if (!family_) return add(NewStudentDepositDialog(Money::Deposit));
    const std::optional<FamilyDeposit> deposit = NewFamilyDepositDialog();
    if (deposit && deposit->toFamily)
      family_->add(deposit->row);
    else if (deposit)
      add(deposit->row);
  }

  // The two sides of a transfer change together. The other side may belong to a former lunch contact.
  void toggleDeleted(const AccountLine& line) override {
    if (line.type != LunchTransType::Transfer) return StudentAccountWindow::toggleDeleted(line);
    if (!confirmToggle(line)) return;
    const char* verb = line.deleted ? "undelete" : "delete";
    const std::vector<LunchRow> rows = family_ ? family_->rows() : std::vector<LunchRow>();
    const auto side = std::ranges::find_if(rows, [&](const LunchRow& row) {
      return row.type == line.type && row.deleted == line.deleted && row.stuRef == line.stuRef &&
             row.date == line.date && row.amount == -line.amount;
    });
    if (side == rows.end())
      return WarningBox(
          Fmt("Unable to %s the corresponding Family Lunch transfer record.  For now, please make the transfer's "
              "family the student's lunch contact, and try again.",
              verb));
    family_->setDeleted(static_cast<std::size_t>(side - rows.begin()), !line.deleted);
    account_.setDeleted(line.at, !line.deleted);
  }

  void printNotice() const {
    if (family_)
      WarningBox("This report may be generated from the Edit Family Lunch screen for this student's lunch contact.");
    else if (const std::optional<std::string> message = LunchNoticeMessageDialog())
      PrintLunchAccountNotice(student(), *message, account_);
  }

  std::optional<LunchAccount> family_;
};
}  // namespace
}  // namespace foodservice

void StudentLunchWin_Open() {
  MealPricesRecord prices;
  if (OpenFoodService() && LoadLunchPOSSettings() && ReadMealPrices(prices))
    foodservice::StudentLunchWindow(prices).open();
}
