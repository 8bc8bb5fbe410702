// What the imports from the year before need: its students, and how their lunch accounts ended.
#include "sample.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/lunch_sales.h"

namespace {
bool addStudents(Sample& sample) {
  std::vector<StudentsRow> students;
  for (StudentsRow s : sample.students)
    if (s.IsInUse && s.Grade-- > 0) students.push_back(s);
  const OtherTables lastYear(sample.order.year - 1, 0);
  return SqlSucceeded(StudentsTable.create(sample.errors)) &&
         SqlSucceeded(StudentsTable.insert(sample.errors, students));
}

// Most balances have already been carried over, but not those of the other students and of the families.
bool addLunchAccounts(Sample& sample) {
  SqlErrorList& e = sample.errors;
  std::unordered_map<std::uint32_t, StudentLunchRecord> now, then;
  std::unordered_map<std::uint32_t, std::int32_t> carried;
  std::vector<FamilyLunchAccount> families;
  const auto noteCarryover = [&](const LunchRow& row) {
    if (row.status == 'I') carried[row.stuRef] = row.amount;
  };
  if (!SqlSucceeded(SqlFetchAll_StudentLunch(e, now)) || !SqlSucceeded(SqlFetchAll_ContactLunch(e, families)) ||
      !SqlSucceeded(SqlFetchByDate_StudentLunchTrans(e, 0, 0, noteCarryover)))
    return false;

  const Seconds1904 autumn = Date_RecordToSeconds({static_cast<std::int16_t>(sample.order.year - 1), 9, 12});
  const auto deposit = [&](std::int32_t cents) {
    return LunchRow{.date = autumn, .amount = cents, .status = 'C', .location = "Office"};
  };
  std::vector<LunchRow> rows, familyRows;
  for (const StudentsRow& s : sample.students) {
    if (!s.IsInUse || s.Grade == 0) continue;
    const char status = now[s.StuRefNum].LunchStatus;
    const std::int32_t cents = carried.contains(s.StuRefNum) ? carried[s.StuRefNum] : sample.random.from(1, 90) * 25;
    then[s.StuRefNum] = {.LunchStatus = status, .Balance = cents};
    rows.emplace_back(deposit(cents)).stuRef = s.StuRefNum;
    if (status != 'P')
      rows.push_back({.stuRef = s.StuRefNum,
                      .date = autumn,
                      .type = static_cast<std::int16_t>(status == 'F' ? 4 : 5),
                      .location = "Office"});
  }
  for (const FamilyLunchAccount& family : families)
    familyRows.emplace_back(deposit(sample.random.from(1, 12) * 325)).famRef = family.FamRefNum;

  const OtherTables lastYear(sample.order.year - 1, 0);
  for (TableName* name : {&names::StudentLunch, &names::StudentLunchTransactions, &names::ContactLunchTransactions})
    if (!SqlSucceeded(TableOf(*name)->create(e))) return false;
  return SqlSucceeded(SqlSaveAll_StudentLunch(e, then)) && SqlSucceeded(SqlSaveRows_StudentLunchTrans(e, rows)) &&
         SqlSucceeded(SqlSaveRows_ContactLunchTrans(e, familyRows));
}
}  // namespace

const SampleStep studentsStep{"last year", {"enrollment"}, addStudents};
const SampleStep lunchStep{"last year's lunch", {"last year", "lunch"}, addLunchAccounts};
