#include "sql/tables/Sql_DatabaseVersion.h"

#include "sql/tables/named_columns.h"

namespace {
using Row = DatabaseVersion;
constexpr std::int16_t allYears = 9999;
std::string yearText(int year) { return year == allYears ? "ALL" : std::to_string(year); }
constexpr Column<Row> year{
    1,
    "Year",
    Sql::VarChar,
    20,
    [](const Row& r, Value& v) { v.s = yearText(r.Year); },
    [](Row& r, const Value& v) { r.Year = v.s == "ALL" ? allYears : static_cast<std::int16_t>(Num_FromText(v.s)); }};
constexpr auto columns = Numbered<Row>({year, COLUMN(MajorVersion), COLUMN(MinorVersion)});
const Table<Row> T{names::DatabaseVersion, columns, {1}};
}  // namespace

Rc SqlFetchByYear_DatabaseVersion(SqlErrorList& e, Row& version, int year, Connection& connection) {
  return T.on(connection).one(e, {.where = T.eq(1, Arg(yearText(year)))}, version);
}
