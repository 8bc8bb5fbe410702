#include "foodservice/family/family_lunch_window.h"

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/accounts/account_documents.h"
#include "foodservice/accounts/account_window.h"
#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/record_holder.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/contact_picker.h"

namespace foodservice {
namespace {
enum : ItemId { StudentsList = 2603, Balance = 2703, FamilyName = 2704 };

class FamilyLunchWindow : public AccountWindow {
 public:
  explicit FamilyLunchWindow(ContactPickerList contacts)
      : AccountWindow(
            {.form = 343, .sizeSlot = 23, .columns = familyColumns(), .balance = Balance, .takesDeposits = true}),
        contacts_(std::move(contacts)),
        students_(StudentsList, {{.text = [](const std::string& name) { return name; }}}),
        families_({.count = [this] { return static_cast<int>(contacts_.size()); },
                   .leave = [this] { return leave(); },
                   .preview = [this](int position) { showName(nameAt(position)); },
                   .show = [this](int) { return show(); },
                   .key = [this](int position) { return ContactNameKey(nameAt(position)); },
                   .readAgain = [this] { readNames(); }},
                  position_, FindField, ScrollBar) {
    List_SetNone(students_, "None");
  }

  void open() {
    if (families_.Go(position_) != Navigator::Close) run(&families_);
  }

 private:
  const ContactName& nameAt(int position) const { return contacts_[static_cast<std::size_t>(position - 1)]; }
  static std::string called(const auto& contact) {  // goes after "the contact"
    const std::string name = Str_Trim(contact.FirstName.str() + " " + contact.LastName.str());
    return name.empty() ? "without a name" : name;
  }
  static void showName(const ContactName& name) {
    DlgItem_SetTextNoFocus(FamilyName, name.FirstName.str() + " " + name.LastName.str() + "\n\n");
  }

  bool load() override {
    if (!readContact()) return false;
    if (contact_.FamRefNum == 0) {
      const std::string name = called(nameAt(position_));
      if (!beginAnew() || !readContact() || !contact_.FamRefNum) return false;
      WarningBox("Another user has deleted the contact " + name + ".  The first one is shown now.");
    }
    DlgItem_SetTextNoFocus(
        FamilyName, FormatContactName(contact_) + "\n" + contact_.Address.str() + "\n" + FormatCityStateZip(contact_));
    std::optional<LunchAccount> account = LunchAccount::read(familyAccount(contact_.FamRefNum));
    if (!account) return false;
    account_ = std::move(*account);
    return showStudents();
  }

  std::string owner() const override { return contact_.LastName.str() + ", " + contact_.FirstName.str(); }

  bool lock() override {
    const Access access = ReadContact(contact_.FamRefNum, true, locked_);
    return access == Access::Locked ||
           (access == Access::ReadOnly && refuseToSave({names::Contacts, contact_.FamRefNum, "this contact"}));
  }

  // False if the contact is gone: nobody would find the money again.
  std::optional<bool> joinLatest() override { return locked_.FamRefNum ? AccountWindow::joinLatest() : false; }

  void readNames() {
    std::optional<ContactPickerList> latest = LoadContactPickerList();
    const auto shown = latest ? std::ranges::find(*latest, contact_.FamRefNum, &ContactName::FamRefNum)
                              : ContactPickerList::iterator();
    if (!latest || shown == latest->end()) return;
    position_ = static_cast<int>(shown - latest->begin()) + 1;
    contacts_ = std::move(*latest);
    ScrollBar_Set(ScrollBar, position_, 1, static_cast<int>(contacts_.size()), 10);
  }

  bool readContact() { return ReadContact(nameAt(position_).FamRefNum, false, contact_) != Access::Failed; }

  // Starts over with the first contact, after somebody has deleted the one to be shown.
  bool beginAnew() {
    contacts_ = LoadContactPickerList().value_or(ContactPickerList());
    position_ = 1;
    ScrollBar_Set(ScrollBar, position_, 1, std::max(static_cast<int>(contacts_.size()), 1), 10);
    return !contacts_.empty();
  }

  bool showStudents() {
    SqlErrorList e;
    SqlContacts links(e);
    std::vector<std::string> names;
    for (const int student : StudentsOfContact(links, contact_.FamRefNum, LunchContactType))
      names.push_back(FormatStudentName_Full(MemoryList[static_cast<std::size_t>(student)]));
    if (Dlg_Event().alt)
      names.resize(std::max(names.size(), studentsOf(links, contact_.FamRefNum, LunchContactType).size()),
                   "?? Unknown student");
    students_.Show(std::move(names));
    if (!e.state.empty()) DisplaySqlError("An error occurred reading Contacts data.", e);
    return e.state.empty();
  }

  Then accept(ItemId hit) override {
    switch (hit) {
      case DepositButton:
        if (confirmPayer("deposit")) add(NewStudentDepositDialog(Money::Deposit));
        break;
      case RefundButton:
        if (account_.balance() > 0 || confirmPayer("refund")) add(NewStudentDepositDialog(Money::Refund));
        break;
      case NewButton: add(LunchStatusRecordDialog(NoteFor::Family)); break;
      case ReceiptButton: PrintFamilyReceipt(contact_, *selected()); break;
      case PrintButton: PrintFamilyTransactions(contact_, account_); break;
      case NoticeButton:
        if (const std::optional<std::string> message = LunchNoticeMessageDialog())
          PrintFamilyLunchNotice(contact_, *message, account_);
        break;
    }
    return Then::Stay;
  }

  bool confirmPayer(const char* money) const {  // otherwise a namesake may be meant
    return !students_.Rows().empty() ||
           Alert_Question(Alert::YesNo, {"The contact " + called(contact_) + " pays for no student.  Is the " + money +
                                         " meant for this contact?"}) == Answer::Yes;
  }

  void add(const std::optional<LunchRow>& row) {
    if (!row) return;
    account_.add(*row);
    refresh(Scroll::ToEnd);
  }

  // A transfer's other side is in a student's account, which is not saved here.
  void toggleDeleted(const AccountLine& line) override {
    if (line.type != LunchTransType::Transfer) return AccountWindow::toggleDeleted(line);
    WarningBox(
        Fmt("Transfer records must be %s from the Edit Student Lunch screen.", line.deleted ? "undeleted" : "deleted"));
  }

  ContactPickerList contacts_;
  static inline int position_ = 1;  // the window opens where it was left
  ContactRecord contact_, locked_;  // as shown, and as read for a save
  RowList<std::string> students_;
  Navigator families_;
};
}  // namespace
}  // namespace foodservice

void FamilyLunchWin_Open() {
  std::optional<ContactPickerList> contacts = OpenFoodService() ? LoadContactPickerList() : std::nullopt;
  if (!contacts) return;
  if (contacts->empty())
    return WarningBox(
        "There are no contact records at this time. You cannot edit family lunch accounts until contacts are "
        "established.");
  foodservice::FamilyLunchWindow(std::move(*contacts)).open();
}
