#include "foodservice/status/contact_status.h"

#include <algorithm>

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/lunch_ledger.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "students/records/lunch_records.h"

namespace {
std::optional<std::vector<int>> childrenOf(std::uint32_t famRefNum) {  // in all schools
  SqlErrorList e;
  SqlContacts contacts(e);
  const std::vector<int> children = StudentsOfContact(contacts, famRefNum, PrimaryContactType);
  if (e.state.empty()) return children;
  DisplaySqlError("", e);
  return {};
}

bool isPricedByStatus(const StudentSummaryRecord& student) {  // false: an adult's status, or the user has been told
  SqlErrorList e;
  StudentLunchRecord record;
  if (SqlSucceeded(SqlFetchOne_StudentLunch(e, record, student.StuRefNum, false))) return record.LunchStatus != 'A';
  DisplaySqlError("There was a problem accessing some student data in the STU_LUNCH file.", e, SqlTextAlone);
  return false;
}

void offerChange(int child, const LunchStatusChange& change, const MealPricesRecord& prices) {
  const char *first = MemoryList[child].FirstName.c_str(), *last = MemoryList[child].LastName.c_str();
  const char* meals = change.letter == 'F'   ? "Free Meals"
                      : change.letter == 'R' ? "Reduced Price Meals"
                                             : "Full Price Meals";
  const std::string question = Fmt("Do you want to change %s %s's lunch status to %s, effective %s?", first, last,
                                   meals, Date_ToText(change.from).c_str());
  const std::optional<int> purchases = ChangeStudentLunchStatus(child, change, prices, question);
  if (!purchases) return;
  DoneBox(*purchases
              ? Fmt("%s %s's status has been changed and %d transactions have been updated.", first, last, *purchases)
              : Fmt("%s %s's status has been changed.  No transactions needed updating.", first, last));
}
}  // namespace

bool MayChangeLunchStatus() {
  if (MayChange(Right::Sensitive)) return true;
  WarningBox(NoRightToChangeStatusText);
  return false;
}

std::optional<int> ChangeStudentLunchStatus(int recordNumber, const LunchStatusChange& change,
                                            const MealPricesRecord& prices, std::string_view question) {
  const StudentSummaryRecord& student = MemoryList[recordNumber];
  if (student.Grade == AdultGrade || BuildingIndexOfNumber(student.DbBuildingNumber) < 1) return {};
  // Ask before the lock, so that the registers keep selling while the user thinks. The account is read after it.
  if (!question.empty() && (!isPricedByStatus(student) || Alert_Question(Alert::YesNo, {question}) != Answer::Yes))
    return {};
  AllOrNothing changing;
  if (!LockStudentLunchRecord(recordNumber)) {
    const std::string what = Fmt("%s %s's lunch information", student.FirstName.c_str(), student.LastName.c_str());
    TellHeld("Please try again later.", {names::StudentLunch, recordNumber, what});
    return {};
  }
  std::optional<LunchAccount> account = LunchAccount::read(studentAccount(student));
  const bool wanted = account && account->record().LunchStatus != 'A';
  const int purchases = wanted ? account->apply(change, prices) : 0;
  SqlErrorList e;
  const bool saved = wanted && saveAccounts(e, {&*account}) && SqlSucceeded(changing.commit(e));
  if (wanted && !saved)
    WarningBox(
        Fmt("An error occurred updating %s %s's status and/or lunch transactions.  Please review the student's account "
            "for accuracy.",
            student.FirstName.c_str(), student.LastName.c_str()));
  return saved ? std::optional(purchases) : std::nullopt;
}

bool ChangeContactStudentsLunchStatus(char letter, Seconds1904 effective, const MealPricesRecord& prices,
                                      std::uint32_t famRefNum) {
  if (!MayChange(Right::Sensitive)) {
    Alert_ReadOnlyRights();
    return false;
  }
  LunchStatusChange change{letter, effective};
  if (letter == 'F' || letter == 'R') {
    const std::optional<Seconds1904> determined = AskDeterminationDate();
    if (!determined) {
      WarningBox("Student statuses were not changed.");
      return false;
    }
    change.noteType = letter == 'F' ? LunchTransType::ApprovedForFree : LunchTransType::ApprovedForReduced;
    change.noteDate = *determined;
  }
  const std::optional<std::vector<int>> children = famRefNum ? childrenOf(famRefNum) : std::nullopt;
  if (!children) return false;
  if (children->empty()) WarningBox("This contact is not listed as the Primary or Secondary contact for any students.");
  for (const int child : *children) offerChange(child, change, prices);
  return !children->empty();
}

void DetermineFreeReducedStatus() {
  if (MayChangeLunch())
    WarningBox(
        "Updated Income Eligibility Guidelines from the Federal Government were not  available at the time this "
        "version "
        "was released.  Please look for updated software or call technical support.");
}
