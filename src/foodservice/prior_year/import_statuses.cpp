#include "foodservice/prior_year/import_statuses.h"

#include <algorithm>
#include <memory>

#include "foodservice/lunch_ledger.h"
#include "foodservice/prior_year/last_year.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/second_building.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/last_year.h"
#include "students/named_students.h"
#include "students/records/lunch_records.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
using namespace LunchTransType;

struct Approval {
  bool determined = false;  // false: only the status was changed, which counts less
  Seconds1904 date = 0;
  std::int16_t typeThisYear = 0;
};
using Approvals = std::unordered_map<std::uint32_t, Approval>;  // by StuRefNum

std::optional<Approvals> lastYearsApprovals() {
  std::vector<LunchRow> rows;
  if (!InMem_InitLastYearLunchTransMem(CurrentSchoolYear, rows, LunchRows::StatusNotes)) return {};
  Approvals latest;
  for (const LunchRow& row : rows) {
    const bool free = row.type == ApprovedForFree || (row.type == StatusChange && row.status == 'F');
    const bool reduced = row.type == ApprovedForReduced || (row.type == StatusChange && row.status == 'R');
    if (!free && !reduced) continue;
    const Approval found{row.type != StatusChange, row.date,
                         free ? ApprovedForFreeLastYear : ApprovedForReducedLastYear};
    Approval& known = latest[row.stuRef];
    if (std::pair(found.determined, found.date) > std::pair(known.determined, known.date)) known = found;
  }
  return latest;
}

// True: this year's application has a result, or the student was changed to paying this year.
bool isSettledThisYear(const LunchAccount& account) {
  const bool isPaying = statusLetter(account.record().LunchStatus) == 'P';
  return std::ranges::any_of(account.rows(), [&](const LunchRow& row) {
    const bool isLastYears = row.type == ApprovedForFreeLastYear || row.type == ApprovedForReducedLastYear;
    return !row.deleted &&
           ((!isLastYears && IsDeterminationTransaction(row.type)) || (isPaying && row.type == StatusChange));
  });
}

struct Counts {
  int considered = 0, updated = 0;
  std::vector<std::string> renamed = {};  // free or reduced last year, under another name or birth date
};

std::optional<Counts> ImportStudentStatusesFromPriorYear(const MealPricesRecord& prices, Seconds1904 from) {
  const std::vector<int> students = studentsToImport();
  Progress progress("Importing...", static_cast<int>(students.size()));
  const std::optional<LastYearStudents> lastYear = LastYearStudents::load();
  std::optional<Approvals> approvals = lastYear ? lastYearsApprovals() : std::nullopt;
  const std::optional<LunchLedger> ledger = approvals ? LunchLedger::load(LunchLedger::Students) : std::nullopt;
  std::vector<StudentLunchRecord> records;
  if (!ledger || !ReadStudentLunchRecords(records)) return {};

  Counts counts;
  for (int n = 0; const int recordNumber : students) {
    progress.Set(n++);
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
    if (student.Grade == AdultGrade) continue;
    const StudentLunchRecord* then = lastYear->match(student);
    if (then) ++counts.considered;
    LunchAccount account(studentAccount(student), ledger->of(student), records[static_cast<std::size_t>(recordNumber)]);
    if (isSettledThisYear(account)) continue;
    const char letter = statusLetter(then ? then->LunchStatus : lastYear->underOtherName(student).LunchStatus);
    const char now = statusLetter(account.record().LunchStatus);
    const bool isEligible = letter == 'F' || letter == 'R';
    if (!then) {
      if (isEligible && now == 'P')
        counts.renamed.push_back(FormatStudentName_LastFirst(student) + " (" + LunchStatusText(letter) + ")");
      continue;
    }
    if (now != letter) account.apply({.letter = letter, .from = from, .statusRow = letter != 'A'}, prices);
    const Approval& approval = (*approvals)[student.StuRefNum];
    if (isEligible && approval.date && !account.has(approval.typeThisYear, approval.date))
      account.addNote(approval.typeThisYear, approval.date);
    if (!account.changed()) continue;
    if (SqlErrorList e; !saveAccounts(e, {&account})) {
      DisplaySqlError("An error occurred updating student Lunch Accounts.  Not all students were processed.", e,
                      SqlTextAlone);
      break;
    }
    ++counts.updated;
  }
  return counts;
}

std::optional<Counts> askAndImport() {
  const SecondBuilding database{SecondBuilding::LastYear{}};
  if (!database.connected() || !ConfirmImportOverExistingTransactions(false)) return {};
  const std::optional<Seconds1904> from = askConfirmedDate(
      {.title = "Lunch Status Change - Effective Date",
       .prompt = "Enter the date imported status changes become effective.  Any transactions after the effective date "
                 "will be updated to the new status and account balances will be adjusted."});
  const auto prices = std::make_unique<MealPricesRecord>();
  if (!from || !ReadMealPrices(*prices)) return {};
  AllOrNothing importing;
  std::optional<Counts> counts;
  if (LockAllStudentLunchRecords()) counts = ImportStudentStatusesFromPriorYear(*prices, *from);
  if (counts && !importing.keep()) counts->updated = 0;
  return counts;
}
}  // namespace
}  // namespace foodservice

void ImportFreeReducedFromPriorYear() {
  if (!MayChangeLunch() || !OpenFoodService()) return;
  const auto counts = foodservice::askAndImport();
  if (!counts) return;
  const std::vector<std::string>& renamed = counts->renamed;
  const std::string who =
      renamed.empty() || MayRead(Right::Sensitive) ? foodservice::listed(renamed) : StudentsText(renamed.size());
  WarningBox(Fmt("Status records were updated for %d of ", counts->updated) + StudentsText(counts->considered) + "." +
             foodservice::notCarriedOver(who, "status"));
}
