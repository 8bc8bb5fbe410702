#include <algorithm>

#include "sample.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "sql/table.h"
#include "sql/tables/Sql_StudentLunch.h"

namespace {
// The buildings for which a table of this form exists; 0 is the district.
std::vector<std::int32_t> buildingsOf(const TableName& name, const std::vector<School>& schools) {
  if (name.form() == TableName::Form::Plain || name.form() == TableName::Form::Year) return {0};
  std::vector<std::int32_t> buildings = {0};
  for (const School& school : schools) buildings.push_back(school.number);
  return buildings;
}

// The district's course codes are copied with its other rows. A building that has its own codes keeps them, too.
bool keepBuildingsCodes(int year, const std::vector<School>& schools, SqlErrorList& e) {
  for (const School& school : schools)
    for (const TableName* codes : {&names::StarCodes, &names::PerkinsCodes}) {
      const std::string former = MakeYearBuildingTableName(codes->base(), year - 1, school.number),
                        own = MakeYearBuildingTableName(codes->base(), year, school.number);
      bool hadOwn = false, hasOwn = false;
      if (!SqlSucceeded(SqlFindTable(e, former, hadOwn)) || !SqlSucceeded(SqlFindTable(e, own, hasOwn))) return false;
      if (!hadOwn || hasOwn) continue;
      const std::string copy =
          "CREATE TABLE " + SqlName(own) + " (PRIMARY KEY(CourseNum)) ENGINE=InnoDB SELECT * FROM " + SqlName(former);
      if (!SqlSucceeded(SqlExecDefault(e, copy))) return false;
    }
  return true;
}
}  // namespace

bool District_Tables(const Order& order, const std::vector<School>& schools, SqlErrorList& e) {
  for (const TableCore* table : AllTables()) {
    TableName& name = table->tableName();
    if (&name == &names::Students) continue;
    for (const std::int32_t building : buildingsOf(name, schools)) {
      const TableName::Switch there(name, name.made(order.year, building));
      if (!SqlSucceeded(table->create(e))) return false;
    }
  }
  return keepBuildingsCodes(order.year, schools, e) && SqlSucceeded(SqlCreateTable_FamilyLunchBalance_View(e));
}

bool District_Open(SqlErrorList& e) { return SqlSucceeded(TableOf(names::Students)->create(e)); }
