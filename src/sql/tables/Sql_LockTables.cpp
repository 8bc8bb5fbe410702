#include "sql/tables/Sql_LockTables.h"

#include <algorithm>

#include "sql/tables/named_columns.h"

namespace {
using Row = LockTableRow;
constexpr auto columns = Numbered<Row>(
    {COLUMN(IsLocked), COLUMN(Application), COLUMN(User), COLUMN(IpAddress), COLUMN(DateTime, Sql::DateTime)});

using Lock = Table<Row>;
const Lock tables[] = {
    Lock(names::Lock_ActivityFiles, columns, {1}),
    Lock(names::Lock_CreditReqsFile, columns, {1}),
    Lock(names::Lock_GSY, columns, {1}),
    Lock(names::Lock_HealthHistory, columns, {1}),
    Lock(names::Lock_HealthNotes, columns, {1}),
    Lock(names::Lock_Immunizations, columns, {1}),
    Lock(names::Lock_TestScoresFile, columns, {1}),
    Lock(names::Lock_Transcript, columns, {1}),
    Lock(names::Lock_DayNames, columns, {1}),
    Lock(names::Lock_ImportingData, columns, {1}),
    Lock(names::Lock_ReportCardMessages, columns, {1}),
    Lock(names::Lock_Schedule, columns, {1}),
    Lock(names::Lock_Standards, columns, {1}),
    Lock(names::Lock_VisitLog, columns, {1}),
    Lock(names::Lock_Prerequisites, columns, {1}),
};
const Lock& tableOf(const TableName& name) {
  return *std::ranges::find(tables, &name, [](const Lock& t) { return &t.tableName(); });
}
}  // namespace

Rc SqlCreateTable_LockTables(SqlErrorList& e, const TableName& name) {
  const std::string row = "INSERT INTO " + SqlName(name) + " (IsLocked,Application,User,IpAddress) " +
                          "SELECT 0,'','','' FROM DUAL WHERE NOT EXISTS (SELECT 1 FROM " + SqlName(name) + ")";
  Rc rc = tableOf(name).create(e);
  if (SqlSucceeded(rc)) rc = SqlDefaultConnection.run(e, row);
  // If two programs do this at the same moment, the server refuses one, which then finds the other's row.
  const int code = SqlSucceeded(rc) ? 0 : SqlStateToErrorCode(e);
  return code == SqlCode::Held || code == SqlCode::DuplicateKey ? SqlDefaultConnection.run(e, row) : rc;
}

Rc SqlFetch_LockTables(SqlErrorList& e, const TableName& name, Row& row, bool lock) {
  return tableOf(name).one(e, {.lock = lock}, row);
}

Rc SqlUpdate_LockTables(SqlErrorList& e, const TableName& name, const Row& row) {
  const Value args[] = {Arg(row.IsLocked), Arg(row.Application.view()), Arg(row.User.view()),
                        Arg(row.IpAddress.view())};
  return SqlDefaultConnection.run(
      e, "UPDATE " + SqlName(name) + " SET IsLocked=?,Application=?,User=?,IpAddress=?,DateTime=NOW()", args);
}
