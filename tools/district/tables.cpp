#include <algorithm>

#include "sample.h"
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
  return SqlSucceeded(SqlCreateTable_FamilyLunchBalance_View(e));
}

bool District_Open(SqlErrorList& e) { return SqlSucceeded(TableOf(names::Students)->create(e)); }
