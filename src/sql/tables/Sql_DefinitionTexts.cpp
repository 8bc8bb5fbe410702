#include "sql/tables/Sql_DefinitionTexts.h"

#include "sql/tables/named_columns.h"

namespace {
namespace only {  // tables of one row
struct Row {
  std::string FileData;
};
constexpr auto columns = Numbered<Row>({COLUMN(FileData, Sql::MediumBlob)});
const Table<Row> Prerequisites{names::Prerequisites, columns, {}};
const Table<Row> CreditRequirements{names::CreditRequirements, columns, {}};
}  // namespace only

namespace named {
struct Row {
  FixedText<254> FileName;
  std::string FileData;
};
constexpr auto columns = Numbered<Row>({COLUMN(FileName), COLUMN(FileData, Sql::Blob)});
const Table<Row> T{names::GraduationRequirements, columns, {}};
}  // namespace named

Rc fetch(const Table<only::Row>& table, SqlErrorList& e, std::string& text) {
  std::vector<only::Row> rows;
  const Rc rc = table.all(e, {}, rows);
  text = rows.size() == 1 ? std::move(rows[0].FileData) : "";
  return SqlSucceeded(rc) && rows.size() != 1 ? SqlNoData : rc;
}
Rc write(const Table<only::Row>& table, SqlErrorList& e, std::string_view text) {
  const only::Row row{std::string(text)};
  return table.replace(e, {}, std::span(&row, 1));
}
std::string fileName(int year) { return "GSY" + std::to_string(year); }
}  // namespace

Rc SqlFetch_Prerequisites(SqlErrorList& e, std::string& text) { return fetch(only::Prerequisites, e, text); }
Rc SqlUpdate_Prerequisites(SqlErrorList& e, std::string_view text) { return write(only::Prerequisites, e, text); }
Rc SqlFetch_CreditRequirements(SqlErrorList& e, std::string& text) { return fetch(only::CreditRequirements, e, text); }
Rc SqlUpdate_CreditRequirements(SqlErrorList& e, std::string_view text) {
  return write(only::CreditRequirements, e, text);
}

Rc SqlFetch_GraduationRequirements(SqlErrorList& e, int year, std::string& text) {
  named::Row row;
  const Rc rc = named::T.one(e, {.where = named::T.eq(1, {.s = fileName(year)})}, row);
  text = std::move(row.FileData);
  return rc;
}
Rc SqlSave_GraduationRequirements(SqlErrorList& e, int year, std::string_view text) {
  const named::Row row{fileName(year), std::string(text)};
  return named::T.replace(e, named::T.eq(1, {.s = fileName(year)}), std::span(&row, 1));
}
