#include "sql/queries.h"

#include <algorithm>
#include <array>
#include <string>

#include "sql/tables/Sql_DeletedNumbers.h"

namespace {
std::string whereKey(const SqlKeyDescriptor& key) {
  return " FROM " + SqlName(key.table) + " WHERE " + SqlName(key.column) + "=?";
}
}  // namespace

Rc SqlExecDefault(SqlErrorList& e, std::string_view text, SqlArgs args) {
  return SqlDefaultConnection.run(e, text, args);
}

Rc SqlStatementReturnsRow(SqlErrorList& e, std::string_view text, bool& found, SqlArgs args) {
  found = false;
  return SqlDefaultConnection.rows(e, text, args, [&](auto) { found = true; });
}

Rc SqlGetOneLong(SqlErrorList& e, std::string_view text, std::int64_t& value, SqlArgs args, Connection& connection) {
  value = 0;
  bool any = false;
  return connection.rows(e, text, args, [&](std::span<const Value> row) {
    if (!any) value = row[0].i;
    any = true;
  });
}

Rc SqlCountRows(SqlErrorList& e, std::string_view table, std::int32_t& count, Connection& connection) {
  std::int64_t value = 0;
  const Rc rc = SqlGetOneLong(e, "SELECT COUNT(*) FROM " + SqlName(table), value, {}, connection);
  count = static_cast<std::int32_t>(value);
  return rc;
}

Rc SqlKeyExists(SqlErrorList& e, const SqlKeyDescriptor& key, bool& exists) {
  return SqlStatementReturnsRow(e, "SELECT 1" + whereKey(key) + " LIMIT 1", exists, std::array{Arg(key.value)});
}

Rc SqlDeleteByKey(SqlErrorList& e, const SqlKeyDescriptor& key) {
  return SqlExecDefault(e, "DELETE" + whereKey(key), std::array{Arg(key.value)});
}

Rc SqlGetNextKey(SqlErrorList& e, std::uint32_t& next, std::string_view table, std::string_view column) {
  std::vector<std::int64_t> had(1);
  Rc rc = SqlGetOneLong(e, "SELECT MAX(" + SqlName(column) + ") FROM " + SqlName(table), had[0]);
  if (SqlSucceeded(rc)) rc = SqlFetch_DeletedNumbers(e, had, table);
  next = SqlSucceeded(rc) ? static_cast<std::uint32_t>(std::ranges::max(had) + 1) : 0;
  return rc;
}
