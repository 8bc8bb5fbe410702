#include "sql/tables/Sql_LockStatus.h"

#include <algorithm>
#include <tuple>

#include "sql/tables/named_columns.h"

namespace {
using Row = LockStatusRow;
constexpr auto columns = Numbered<Row>({COLUMN(Application), COLUMN(QelUser), COLUMN(IpAddress),
                                        COLUMN(DateTime, Sql::DateTime), COLUMN(Action), COLUMN(TableName)});
const Table<Row> T{names::LockStatus, columns, {}};
}  // namespace

Rc SqlFetchAll_LockStatus(SqlErrorList& e, std::vector<Row>& rows) {
  const Rc rc =
      T.all(e, {.where = T.ne(6, Arg("")), .order = "Application,QelUser,IpAddress,TableName,DateTime"}, rows);
  const auto lock = [](const Row& r) { return std::tuple(r.Application, r.QelUser, r.IpAddress, r.TableName); };
  const auto repeated = std::ranges::unique(rows, {}, lock);
  rows.erase(repeated.begin(), repeated.end());
  return rc;
}
