#include "sql/tables/Sql_Templates.h"

#include "sql/tables/named_columns.h"

namespace {
struct Row : TemplateName {
  std::string Content;
};
constexpr auto columns =
    Numbered<Row>({COLUMN(Name), COLUMN(BuildingNum, Sql::SmallInt), COLUMN(Content, Sql::MediumBlob)});
const Table<Row> tables[] = {{names::Templates_ReportCardForms, columns, {1}},
                             {names::Templates_StandardsBenchmarkForms, columns, {1}},
                             {names::Templates_StudentInfoForms, columns, {1}}};

const Table<Row>& of(TemplateTable table) { return tables[static_cast<std::size_t>(table)]; }
Cond named(std::string_view name) { return tables[0].eq(1, {.s = FixedText<99>(name).str()}); }
}  // namespace

Rc SqlFetchByBuilding_Templates(SqlErrorList& e, TemplateTable table, std::int32_t building,
                                std::vector<TemplateName>& found) {
  found.clear();
  return of(table).each(e, {.where = building == -1 ? Cond{} : tables[0].eq(2, Arg(building)), .only = {1, 2}},
                        [&](const Row& r) { found.push_back(r); });
}

Rc SqlFetchByName_Templates(SqlErrorList& e, TemplateTable table, std::string_view name, std::string& content,
                            std::int32_t* building, bool lock) {
  Row row;
  const Rc rc = of(table).one(e, {.where = named(name), .lock = lock, .only = {2, 3}}, row);
  if (!SqlSucceeded(rc)) return rc;
  content = std::move(row.Content);
  if (building) *building = row.BuildingNum;
  return rc;
}

Rc SqlFetchBuilding_Templates(SqlErrorList& e, TemplateTable table, std::string_view name, std::int32_t& building) {
  Row row;
  const Rc rc = of(table).one(e, {.where = named(name), .only = {2}}, row);
  if (SqlSucceeded(rc)) building = row.BuildingNum;
  return rc;
}

Rc SqlSave_Templates(SqlErrorList& e, TemplateTable table, const TemplateName& name, std::string_view content,
                     bool replace) {
  const Row row{name, std::string(content)};
  return replace ? of(table).save(e, row) : of(table).insert(e, row);
}

Rc SqlDelete_Templates(SqlErrorList& e, TemplateTable table, std::string_view name) {
  return of(table).remove(e, named(name));
}
