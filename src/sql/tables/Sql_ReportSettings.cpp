#include "sql/tables/Sql_ReportSettings.h"

#include "sql/tables/named_columns.h"

namespace {
using Row = ReportSettingsRow;
constexpr auto columns = Numbered<Row>({COLUMN(Name), COLUMN(Type), COLUMN(Text, Sql::MediumBlob)});
const Table<Row> T{names::ReportSettings, columns, {1}};
}  // namespace

const Table<Row>& Row::table() { return T; }

std::string ReportSettingsTypeText(int kind, std::int32_t building) {
  static constexpr const char* kinds[] = {"Lists",          "Custom_Labels", "MARSS_Lists", "SnB_Report_Cards",
                                          "Stu_Info_Forms", "Report_Cards"};
  if (kind < 1 || kind > 6) return "";
  return (kind > 3 && building != -1 ? Fmt("%03d", building) : "") + kinds[kind - 1] + "_Report_Settings_File";
}

Cond Row::ofKind(int kind, std::int32_t building) {
  const std::string type = ReportSettingsTypeText(kind, building);
  return building == -1 ? T.like(2, Arg("%" + type + "%")) : T.eq(2, Arg(type));
}

Rc SqlFetchText_ReportSettings(SqlErrorList& e, std::string_view name, std::string& text, bool lock) {
  Row row;
  const Rc rc = T.one(e, {.where = T.keyOf({.Name = name}), .lock = lock, .only = {3}}, row);
  if (SqlSucceeded(rc)) text = std::move(row.Text);
  return rc;
}
