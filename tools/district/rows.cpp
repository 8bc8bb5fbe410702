// The rows that every district, building and year must have: the program changes them, but never creates them.
#include <algorithm>
#include <cstring>

#include "sample.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "sql/table.h"
#include "sql/tables/Sql_DatabaseVersion.h"
#include "sql/tables/Sql_SysInfo.h"
#include "state/south_dakota/sims_data.h"

namespace {
struct Numbered {  // one empty row for each number of the first column
  TableName& table;
  int first, last;
};
const Numbered numbered[] = {
    {names::SysInfo_Teachers, 0, 99},
    {names::SysInfo_Rooms, 0, 99},
    {names::SysInfo_Reasons, 0, 99},
    {names::SysInfo_Cutoffs, 0, 12},
    {names::SysInfo_DaysCycle, 1, 1},
    {names::SysInfo_RestrictCAESubmissionDate, 0, 0},
    {names::SysInfo_LunchNoticeMsg, 0, 0},
    {names::SysInfo_GradeValues, 0, 99},
    {names::EndingDays, 1, 8},
    {names::Courses, 1, 599},
    {names::DayNames, 1, 255},
    {names::SequenceNumbers, 0, 0},
};

// What users would have to type again, since no window copies it.
const TableName* const typedAgain[] = {
    &names::Courses,
    &names::CourseSections,
    &names::Prerequisites,
    &names::StarCodes,
    &names::PerkinsCodes,
    &names::Standards_Courses,
    &names::Staff_Licensed,
    &names::Staff_Nonlicensed,
    &names::MealPrices_MealDefs,
    &names::MealPrices_AlaCarteDefs,
    &names::MealPrices_PricingGroups,
    &names::Violations,
    &names::Consequences,
    &names::VisitLog_Actions,
    &names::VisitLog_Reasons,
    &names::CustomFields_TableListing,
    &names::ReportSettings,
};

// What stays the same from year to year, not what depends on the calendar or the year's schedule.
bool isCarriedOver(const TableName& name) {
  if (std::ranges::count(typedAgain, &name)) return true;
  return name.form() == TableName::Form::Settings && &name != &names::SysInfo_StudyData &&
         !std::string_view(name.base()).starts_with("SysInfo_SpecialAtt");
}

bool isEmpty(const TableCore& table, SqlErrorList& e) {
  std::int32_t rows = 1;
  return SqlSucceeded(table.count(e, {}, rows)) && rows == 0;
}

bool insertNumbered(const TableCore& table, int first, int last, SqlErrorList& e) {
  std::vector<TableCore::Values> rows;
  const auto columns =
      static_cast<std::size_t>(std::ranges::count_if(table.columns(), [](const auto& c) { return c.id != 0; }));
  for (int n = first; n <= last; ++n) {
    rows.emplace_back(columns);
    rows.back()[0].i = n;
  }
  return SqlSucceeded(table.insertValues(e, rows));
}

// Another program may have created last year's table, with more columns.
bool copyRows(const std::string& from, const std::string& to, SqlErrorList& e) {
  std::string columns;
  const char* both =
      "SELECT GROUP_CONCAT('`',COLUMN_NAME,'`') FROM information_schema.COLUMNS a JOIN information_schema.COLUMNS b "
      "USING (TABLE_SCHEMA,COLUMN_NAME) WHERE TABLE_SCHEMA=DATABASE() AND a.TABLE_NAME=? AND b.TABLE_NAME=?";
  const std::array names{Arg(from), Arg(to)};
  return SqlSucceeded(SqlDefaultConnection.rows(e, both, names, [&](const auto& row) { columns = row[0].s; })) &&
         SqlSucceeded(SqlExecDefault(
             e, "INSERT INTO " + SqlName(to) + " (" + columns + ") SELECT " + columns + " FROM " + SqlName(from)));
}

bool carryOver(int year, std::int32_t building, SqlErrorList& e) {
  for (const TableCore* table : AllTables()) {
    if (!isCarriedOver(table->tableName())) continue;
    const std::string former = table->tableName().made(year - 1, building);
    bool exists = false, hasRows = false;
    if (!SqlSucceeded(SqlFindTable(e, former, exists)) ||
        !SqlSucceeded(SqlStatementReturnsRow(e, "SELECT 1 FROM " + SqlName(table->name()), hasRows)))
      return false;
    if (exists && !hasRows && !copyRows(former, std::string(table->name()), e)) return false;
  }
  return true;
}

// Last year's days have other dates this year, and reports would silently end on them. The End of Year day stays where
// users are asked whether it is right.
bool forgetLastCalendar(SqlErrorList& e) {
  SchoolDataRecord school;
  if (!SqlSucceeded(SqlLoadAll_SysInfo_SchoolData(e, school))) return false;
  school.ThirdFridayDate = 0;
  if (StateSelector == Minnesota || StateSelector == SouthDakota) school.YearCapture = 0;
  if (StateSelector == SouthDakota) sims::fallDay(school) = sims::decemberDay(school) = 0;
  return SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(e, school));
}
}  // namespace

// 1.01 is the oldest version from which the next year may import.
bool District_NoteVersion(int year, SqlErrorList& e) {
  DatabaseVersion stored;
  const Rc rc = SqlFetchByYear_DatabaseVersion(e, stored, year);
  if (!SqlIsNoData(rc)) return SqlSucceeded(rc);
  const std::array rows{TableCore::Values{Arg(std::to_string(year)), Arg(1), Arg(1)}};
  return SqlSucceeded(TableOf(names::DatabaseVersion)->insertValues(e, rows));
}

bool District_Rows(const Order& order, const std::vector<School>& schools, SqlErrorList& e) {
  AllOrNothing writing;
  std::vector<std::int32_t> buildings = {0};
  for (const School& school : schools) buildings.push_back(school.number);
  for (const std::int32_t building : buildings) {
    RegisterBuildingTables(building, order.year);
    RegisterSysInfoTables(building, order.year);
    bool isSetUp = false;
    if (!SqlSucceeded(SqlStatementReturnsRow(e, "SELECT 1 FROM " + SqlName(names::SysInfo_AdminInfo), isSetUp)) ||
        (!isSetUp && !(carryOver(order.year, building, e) && forgetLastCalendar(e))))
      return false;
    for (const TableCore* table : AllTables()) {
      const std::string_view base = table->tableName().base();
      const auto* rows =
          std::ranges::find_if(numbered, [&](const Numbered& n) { return &n.table == &table->tableName(); });
      int first = 0, last = -1;
      if (rows != std::end(numbered))
        first = rows->first, last = rows->last;
      else if (base.starts_with("SysInfo_SpecialAtt"))
        first = 1, last = 255;
      else if (base.starts_with("Lock_"))
        last = 0;
      if (last >= first && isEmpty(*table, e) && !insertNumbered(*table, first, last, e)) return false;
    }
    AdminInfoRow settings;
    if (isEmpty(*TableOf(names::SysInfo_AdminInfo), e) && !SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(e, settings)))
      return false;
    if (isEmpty(*TableOf(names::SysInfo_SchoolData), e) && !SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(e, {})))
      return false;
  }
  return District_NoteVersion(order.year, e) && SqlSucceeded(writing.commit(e));
}
