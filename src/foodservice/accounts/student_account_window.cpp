#include "foodservice/accounts/student_account_window.h"

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/lunch_ledger.h"
#include "session/record_holder.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "students/records/lunch_records.h"
#include "students/records/student_records.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
enum : ItemId {
  NameLabel = 2501,
  GradeLabel,
  BirthDateLabel,
  NumberLabel,
  ContactName = 2508,
  ContactLabel = 2510,
  GradeChoice = 2701
};
constexpr int gradesWithAdults = 7801, statusMenu = 14400, economicMenu = 14500;
constexpr std::string_view statusLetters = "PFRA";  // in the order of the menu

int statusItem(char status) { return static_cast<int>(statusLetters.find(statusLetter(status))) + 1; }
int economicItem(int indicator) { return indicator <= 2 ? indicator + 1 : 1; }

void showHead(int recordNumber) {
  const StudentSummaryRecord& student = MemoryList[recordNumber];
  DlgItem_SetTextNoFocus(NameLabel, FormatStudentName_LastFirstM(student));
  DlgItem_SetTextNoFocus(GradeLabel, GradeCodeText(student.Grade));
  DlgItem_SetTextNoFocus(BirthDateLabel, BirthDateAndAgeText(student));
  DlgItem_SetTextNoFocus(NumberLabel, std::to_string(student.StudentID));
}
}  // namespace

StudentAccountWindow::StudentAccountWindow(Look look, const Kind& kind, MealPricesRecord& prices)
    : AccountWindow(std::move(look)),
      prices_(prices),
      kind_(kind),
      students_({.leave = [this] { return leave(); },
                 .preview = showHead,
                 .show =
                     [this](int recordNumber) {
                       recordNumber_ = recordNumber;
                       return show();
                     }},
                GradeChoice, gradesWithAdults, FindField, ScrollBar) {
  DlgItem_Show(kind_.economicPopup, StateSelector == Minnesota && MayRead(Right::Sensitive));
}

void StudentAccountWindow::open() {
  if (students_.Start()) run(&students_);
  if (StudentGradeChoice == AdultGrade) StudentGradeChoice = AllGrades;
}

const StudentSummaryRecord& StudentAccountWindow::student() const { return MemoryList[recordNumber_]; }
std::string StudentAccountWindow::owner() const { return FormatStudentName_LastFirst(student()); }

bool StudentAccountWindow::load() {
  showHead(recordNumber_);
  if (BuildingIndexOfNumber(student().DbBuildingNumber) < 1) {
    WarningBox("This student is not in a valid building number.  Please use EDIT->EDIT STUDENT DATA to fix it.");
    return false;
  }
  if (!readStudent() || !checkBalance()) return false;
  if (student().Grade == AdultGrade && account_.hasMealsOfAStudent()) convertAdult();
  return readFamily();
}

std::optional<std::uint32_t> StudentAccountWindow::linkedFamily() const {
  StudentContactRef links;
  if (ReadStudentContactRef(student().StuRefNum, false, links) == Access::Failed) return {};
  return LunchContactOf(links);
}

bool StudentAccountWindow::readFamily() {
  const std::optional<std::uint32_t> linked = linkedFamily();
  if (!linked) return false;
  contact_ = {};
  linkedFamily_ = *linked;
  if (linkedFamily_ && !readContact(linkedFamily_)) return false;
  DlgItem_SetTextNoFocus(ContactName, contact_.LastName.str() + ", " + contact_.FirstName.str());
  for (const ItemId item : {ContactName, ContactLabel}) DlgItem_Show(item, contact_.FamRefNum != 0);
  return true;
}

bool StudentAccountWindow::readStudent() {
  const std::uint32_t stuRefNum = student().StuRefNum;
  const OneMoment together;
  StudentSummaryRecord summary;
  GeneralStudentRow general;
  if (ReadStudentRecord_Whole(recordNumber_, false, summary, general) == Access::Failed) return false;
  if (!summary.IsInUse || summary.StuRefNum != stuRefNum) {
    WarningBox("This student has been deleted by another user.");
    return false;
  }
  indicator_ = storedIndicator_ = general.MN_EconomicIndicator;
  unsavedChange_.reset();
  std::optional<LunchAccount> account = LunchAccount::read(studentAccount(summary));
  if (account) account_ = std::move(*account);
  return account.has_value();
}

bool StudentAccountWindow::lock() {
  return LockStudentLunchRecord(recordNumber_) ||
         refuseToSave({names::StudentLunch, recordNumber_, "this student's account"});
}

// False if the student has been deleted: nobody would find the money again.
std::optional<bool> StudentAccountWindow::joinLatest() {
  StudentSummaryRecord now;
  if (ReadStudentRecord_Data(recordNumber_, false, now) == Access::Failed) return {};
  return now.IsInUse && now.StuRefNum == student().StuRefNum ? AccountWindow::joinLatest() : false;
}

bool StudentAccountWindow::goOn() {
  storedIndicator_ = indicator_;
  unsavedChange_.reset();
  return AccountWindow::goOn();
}

bool StudentAccountWindow::readContact(std::uint32_t famRefNum) {
  return ReadContact(famRefNum, false, contact_) != Access::Failed;
}

// At current prices: the window may have been open for a long time.
std::optional<int> StudentAccountWindow::apply(const LunchStatusChange& change) {
  if (!ReadMealPrices(prices_)) return {};
  unsavedChange_ = change;
  if (change.noteType) unsavedChange_->noteGroup = GetPricingGroupIndex(student(), prices_);
  return account_.apply(*unsavedChange_, prices_);
}

void StudentAccountWindow::convertAdult() {
  if (!writable_)
    return WarningBox(
        Fmt("You currently have read-only access to the %s.  I cannot change this Adult's transactions to Adult status "
            "at this time.",
            look_.data));
  const std::optional<int> purchases = apply({.letter = 'A', .statusRow = false});
  if (!purchases) return;
  refresh(Scroll::ToEnd);
  DoneBox(Fmt("Adult %s %s's status has been changed to Paying Adult and %d transactions were updated.",
              student().FirstName.c_str(), student().LastName.c_str(), *purchases));
}

void StudentAccountWindow::showMore() {
  const bool settledAdult = student().Grade == AdultGrade && !account_.hasMealsOfAStudent();
  DlgItem_Show(kind_.statusPopup, MayRead(Right::Sensitive) && !settledAdult);
  if (!MayRead(Right::Sensitive)) return;
  Popup_Show(kind_.statusPopup, statusMenu, statusItem(account_.record().LunchStatus));
  Popup_Show(kind_.economicPopup, economicMenu, economicItem(indicator_));
}

Then StudentAccountWindow::accept(ItemId hit) {
  if (hit == kind_.statusPopup && !changeStatus()) DlgItem_SelectText(FindField);
  if (hit == kind_.economicPopup) changeEconomicIndicator();
  return Then::Stay;
}

// The popup entry that the user chose instead of the present one, and may choose. 0: none.
int StudentAccountWindow::otherEntry(ItemId popup, int present) const {
  int taken = present;
  if (!Popup_TrackAtItem(popup, taken)) return 0;
  if (MayChange(Right::Sensitive) && writable_) return taken;
  if (MayChange(Right::Sensitive))
    Alert_ReadOnlyRights();
  else
    WarningBox(kind_.noSensitiveRight);
  return 0;
}

// Paying Adult is listed among the students' statuses, and asks for no date: it changes the whole year.
static bool confirmAdult(const StudentSummaryRecord& student) {
  return Alert_Question(Alert::YesNo, {Fmt("%s is a student.  All meals of this year will be charged at the adult "
                                           "price, and earlier status changes will be deleted.\n\nChange the status to "
                                           "Paying Adult?",
                                           FormatStudentName_LastFirstM(student).c_str())}) == Answer::Yes;
}

bool StudentAccountWindow::changeStatus() {
  const int taken = otherEntry(kind_.statusPopup, statusItem(account_.record().LunchStatus));
  if (!taken) return true;
  const char letter = statusLetters[taken - 1];
  if (letter == 'A' && student().Grade != AdultGrade && !confirmAdult(student())) return false;
  const std::optional<Seconds1904> from = letter == 'A' ? 0 : LunchStatusChangeDateDialog();
  if (!from) return false;
  LunchStatusChange change{.letter = letter, .from = *from, .statusRow = letter != 'A'};
  if (kind_.asksDetermination && (letter == 'F' || letter == 'R')) {
    const std::optional<Seconds1904> determined = AskDeterminationDate();
    if (!determined) return false;
    change.noteType = letter == 'F' ? LunchTransType::ApprovedForFree : LunchTransType::ApprovedForReduced;
    change.noteDate = *determined;
  }
  const std::optional<int> purchases = apply(change);
  if (!purchases) return false;
  refresh();
  const char *first = student().FirstName.c_str(), *last = student().LastName.c_str();
  DoneBox(*purchases ? Fmt("%s %s's status is changed and %d transactions are updated.", first, last, *purchases)
                     : Fmt("%s %s's status is changed.  No transactions need updating.", first, last));
  return true;
}

void StudentAccountWindow::changeEconomicIndicator() {
  if (const int taken = otherEntry(kind_.economicPopup, economicItem(indicator_)))
    indicator_ = static_cast<std::uint8_t>(taken - 1);
}

bool StudentAccountWindow::changed() const { return account_.changed() || indicator_ != storedIndicator_; }

bool StudentAccountWindow::write() { return writeWith(nullptr); }

// Locks the student's general data, and reads it as it is now.
bool StudentAccountWindow::lockIndicator(GeneralStudentRow& general) {
  const NoLockWait atOnce;  // the user who holds the student may be waiting for the family
  StudentSummaryRecord summary;
  const Access access = ReadStudentRecord_Whole(recordNumber_, true, summary, general);
  if (access == Access::ReadOnly)
    WarningBox(HeldText({names::Students, recordNumber_, "this student's data"}) +
               ", so the economic indicator can't be saved now.\n\nNothing has been saved "
               "yet.  Try again later, or choose the old indicator.");
  if (access != Access::Locked) return false;
  const std::uint8_t latest = general.MN_EconomicIndicator;
  const bool isAsShown = latest == storedIndicator_ || latest == indicator_;
  storedIndicator_ = latest;
  if (!isAsShown)
    WarningBox(
        "Someone else has changed this student's economic indicator in the meantime.  Nothing has been saved yet.  "
        "Save again to replace it with yours.");
  return isAsShown;
}

bool StudentAccountWindow::writeWith(LunchAccount* family) {
  LunchAccount own = account_, shared = family ? *family : LunchAccount();  // after a failure they are still unsaved
  if (unsavedChange_ && !own.applyToNewSales(*unsavedChange_, prices_)) return false;
  GeneralStudentRow general;
  const bool hasNewIndicator = indicator_ != storedIndicator_;
  if (hasNewIndicator && !lockIndicator(general)) return false;
  general.MN_EconomicIndicator = indicator_;
  AllOrNothing writing;
  if (hasNewIndicator && !WriteStudentRecord_GeneralData(recordNumber_, general)) return false;
  return writeAccounts({&own, &shared}) && writing.keep();
}
}  // namespace foodservice
