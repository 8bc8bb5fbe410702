#include "sql/tables/student_columns.h"

namespace {
std::string keyOf(const TableName& table) { return &table == &names::Students ? "QELRecordNumber" : "StuRefNum"; }
}  // namespace

Rc SqlFetchColumn(SqlErrorList& e, const TableName& table, const char* column, std::vector<StudentValue>& values) {
  values.clear();
  return SqlDefaultConnection.rows(
      e, "SELECT " + keyOf(table) + "," + SqlName(column) + " FROM " + SqlName(table), {},
      [&](std::span<const Value> row) {
        values.push_back({static_cast<std::uint32_t>(row[0].i), row[1].null ? Value{} : row[1]});
      });
}

Rc SqlSetColumn(SqlErrorList& e, const TableName& table, const char* column, std::span<const StudentValue> values,
                ColumnRows rows) {
  std::string text = "UPDATE " + SqlName(table) + " SET " + SqlName(column) + "=? WHERE " + keyOf(table) + "=?";
  if (rows == ColumnRows::Zero) text += " AND COALESCE(" + SqlName(column) + ",0)=0";
  return SqlDefaultConnection.repeat(e, text, 2, [&](std::span<Value> parameters) {
    if (values.empty()) return false;
    parameters[0] = values.front().value;
    parameters[1] = Arg(values.front().key);
    values = values.subspan(1);
    return true;
  });
}
