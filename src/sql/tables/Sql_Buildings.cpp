#include "sql/tables/Sql_Buildings.h"

#include "sql/ensure.h"
#include "sql/tables/named_columns.h"

namespace {
using Row = BuildingRow;
TableName buildings("Buildings");
constexpr auto columns = Numbered<Row>({COLUMN(Place), COLUMN(Number)});
const Table<Row> T{buildings, columns, {1}};
}  // namespace

Rc SqlFetchAll_Buildings(SqlErrorList& e, std::vector<Row>& rows) {
  bool exists = false;
  const Rc rc = SqlFindTable(e, buildings, exists);
  if (!SqlSucceeded(rc) || !exists) return rc;
  return T.each(e, {}, [&](const Row& row) { rows.push_back(row); });
}

Rc SqlInsert_Buildings(SqlErrorList& e, const std::vector<Row>& rows) { return T.insert(e, rows); }
