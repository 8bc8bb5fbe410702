#include "sql/tables/Sql_SB.h"

#include <algorithm>
#include <unordered_set>

#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
// IDs of standards and benchmarks are case-sensitive.
#define BY_CASE(name, member) \
  NamedColumn<MEMBER_OF(key.member)> { name, Sql::VarChar, "CHARACTER SET latin1 COLLATE latin1_general_cs DEFAULT ''" }

namespace definitions {
using Row = SBDefinition;
template <std::uint16_t longest>
constexpr Column<Row> text(const char* name, Sql type) {
  auto column = col<&Row::text, Row>(1, name, type, longest + 1);
  column.in = [](Row& r, const Value& v) { r.text = std::string_view(v.s).substr(0, longest); };
  return column;
}
constexpr Column<Row> area = COLUMN_AS("SubjectAreaID", key.area), standard = BY_CASE("StandardID", standard),
                      group = COLUMN_AS("BenchmarkGroupID", key.group), benchmark = BY_CASE("BenchmarkID", benchmark);

constexpr auto subjectAreas = Numbered<Row>({COLUMN_AS("ID", key.area), text<35>("Name", Sql::VarChar)});
constexpr auto standards = Numbered<Row>({area, BY_CASE("ID", standard), text<255>("Name", Sql::Text)});
constexpr auto standardInstances =
    Numbered<Row>({area, standard, COLUMN_AS("ID", key.instance), text<255>("Text", Sql::Text)});
constexpr auto benchmarkGroups = Numbered<Row>({COLUMN_AS("ID", key.group), text<100>("Name", Sql::VarChar)});
constexpr auto benchmarks =
    Numbered<Row>({area, standard, group, BY_CASE("ID", benchmark), text<255>("Name", Sql::Text)});
constexpr auto benchmarkInstances = Numbered<Row>({area, standard, group, benchmark, COLUMN_AS("ID", key.instance),
                                                   text<255>("Text", Sql::Text), COLUMN_AS("TestID", testId)});
constexpr auto resultDefs =
    Numbered<Row>({area, COLUMN_AS("ID", key.symbol), text<20>("Name", Sql::VarChar), COLUMN_AS("Cutoff", cutoff)});

const Table<Row> tables[] = {  // in the order of SBKind
    {names::SB_SubjectAreas, subjectAreas, {1}},
    {names::SB_Standards, standards, {1, 2}},
    {names::SB_StandardInstances, standardInstances, {1, 2, 3}},
    {names::SB_BenchmarkGroups, benchmarkGroups, {1}},
    {names::SB_Benchmarks, benchmarks, {1, 2, 3, 4}},
    {names::SB_BenchmarkInstances, benchmarkInstances, {1, 2, 3, 4, 5}},
    {names::SB_ResultDefs, resultDefs, {1, 2}}};
const Table<Row>& table(SBKind kind) { return tables[static_cast<std::size_t>(kind)]; }
}  // namespace definitions

namespace results {
using Row = SBResult;
std::vector<Column<Row>> columns(bool standard, bool calculated) {
  std::vector<Column<Row>> list{COLUMN_AS("SubjectAreaID", key.area),
                                BY_CASE("StandardID", standard),
                                COLUMN_AS("BenchmarkGroupID", key.group),
                                BY_CASE("BenchmarkID", benchmark),
                                COLUMN_AS(standard ? "StandardInstanceID" : "BenchmarkInstanceID", key.instance),
                                COLUMN_AS("Date", date, Sql::Date),
                                COLUMN_AS("ResultID", key.symbol),
                                COLUMN_AS("ResultPercent", percent),
                                COLUMN_AS("Teacher", teacher),
                                COLUMN_AS("Comment", comment),
                                COLUMN_AS("Term", term),
                                COLUMN_AS("GradeLevel", gradeLevel),
                                COLUMN_AS("Year", year),
                                COLUMN_AS("StuRefNum", stuRefNum, Sql::BigInt)};
  std::erase_if(list, [&](const Column<Row>& c) {
    const std::string_view name = c.name;
    return name == (calculated ? "ResultID" : "ResultPercent") ||
           (standard && (name == "BenchmarkGroupID" || name == "BenchmarkID"));
  });
  for (std::int16_t number = 0; auto& column : list) column.id = ++number;
  return list;
}

constexpr const char* byStudent = "KEY(`StuRefNum`)";
const struct Kept {
  Table<Row> table;
  bool standard, calculated;
  std::vector<Row> of(std::span<const Row> rows) const {
    std::vector<Row> own;
    std::ranges::copy_if(rows, std::back_inserter(own),
                         [&](const Row& r) { return r.standard == standard && r.calculated == calculated; });
    return own;
  }
  Rc each(SqlErrorList& e, Cond where, const EachSBResult& take) const {
    return table.each(e, {.where = std::move(where)}, [&](Row r) {
      r.standard = standard;
      r.calculated = calculated;
      take(r);
    });
  }
} tables[] = {
    {{names::SB_BenchmarkResults, columns(false, false), {1, 2, 3, 4, 5, 6, 12, 13}, byStudent}, false, false},
    {{names::SB_StandardResults, columns(true, false), {1, 2, 3, 4, 10, 11}, byStudent}, true, false},
    {{names::SB_BenchmarkResultsCalculated, columns(false, true), {1, 2, 3, 4, 5, 6, 12, 13}, byStudent}, false, true},
    {{names::SB_StandardResultsCalculated, columns(true, true), {1, 2, 3, 4, 10, 11}, byStudent}, true, true}};
}  // namespace results

// How other tables refer to a definition.
struct NamedBy {
  const char* column;
  FixedText<5> SBKey::*id;
};
std::vector<NamedBy> columnsNaming(SBKind kind) {
  const NamedBy area{"SubjectAreaID", &SBKey::area}, standard{"StandardID", &SBKey::standard},
      group{"BenchmarkGroupID", &SBKey::group}, benchmark{"BenchmarkID", &SBKey::benchmark};
  switch (kind) {
    case SBKind::SubjectArea: return {area};
    case SBKind::Standard: return {area, standard};
    case SBKind::StandardInstance: return {area, standard, {"StandardInstanceID", &SBKey::instance}};
    case SBKind::BenchmarkGroup: return {group};
    case SBKind::Benchmark: return {area, standard, group, benchmark};
    case SBKind::BenchmarkInstance:
      return {area, standard, group, benchmark, {"BenchmarkInstanceID", &SBKey::instance}};
    case SBKind::ResultDef: break;
  }
  return {area, {"ResultID", &SBKey::symbol}};
}
Cond rowsOf(const TableCore& table, std::span<const NamedBy> naming, const SBKey& key) {
  Cond where;
  for (const auto& n : naming) where = std::move(where) && table.eq(table.id(n.column), {.s = (key.*n.id).str()});
  return where;
}

struct NamingTable {
  const TableCore* table;
  bool results;
};
std::vector<NamingTable> tablesNaming(SBKind kind) {
  std::vector<NamingTable> found;
  const auto add = [&, naming = columnsNaming(kind)](const TableCore& table, bool results) {
    if (std::ranges::all_of(naming, [&](const NamedBy& n) { return table.id(n.column) != 0; }))
      found.push_back({&table, results});
  };
  for (const auto& table : definitions::tables) add(table, false);
  for (const auto& kept : results::tables) add(kept.table, true);
  return found;
}
}  // namespace

Rc SqlFetchAll_SB(SqlErrorList& e, SBKind kind, std::vector<SBDefinition>& found) {
  const char* order = kind == SBKind::ResultDef ? "SubjectAreaID,Cutoff DESC" : "";
  return definitions::table(kind).all(e, {.order = order}, found);
}

Rc SqlWriteByParent_SB(SqlErrorList& e, SBKind kind, const SBKey& parent, std::span<const SBDefinition> rows) {
  auto naming = columnsNaming(kind);
  naming.pop_back();  // the definition's own
  const auto& table = definitions::table(kind);
  return table.replace(e, rowsOf(table, naming, parent), rows);
}

Rc SqlEachResultOfStudents_SB(SqlErrorList& e, std::span<const std::uint32_t> refs, const EachSBResult& take) {
  constexpr std::size_t mostNamed = 200;  // for more students it is faster to read everybody's
  if (refs.empty()) return 0;
  Cond where;
  if (refs.size() <= mostNamed) {
    std::string marks;
    for (const std::uint32_t ref : refs) {
      Str_AppendTo(marks, ",", "?");
      where.args.push_back(Arg(ref));
    }
    where.text = "StuRefNum IN (" + marks + ")";
  }
  const std::unordered_set<std::uint32_t> wanted(refs.begin(), refs.end());
  for (const auto& kept : results::tables) {
    const Rc rc = kept.each(e, where, [&](const SBResult& r) {
      if (wanted.contains(r.stuRefNum)) take(r);
    });
    if (!SqlSucceeded(rc)) return rc;
  }
  return 0;
}

Rc SqlEachResultUnder_SB(SqlErrorList& e, SBKind kind, const SBKey& parent, const EachSBResult& take) {
  auto naming = columnsNaming(kind);
  naming.pop_back();  // the definition's own
  for (const auto& kept : results::tables) {
    if (kept.standard != (kind == SBKind::Standard)) continue;
    if (const Rc rc = kept.each(e, rowsOf(kept.table, naming, parent), take); !SqlSucceeded(rc)) return rc;
  }
  return 0;
}

Rc SqlInsertResults_SB(SqlErrorList& e, std::span<const SBResult> rows) {
  AllOrNothing writing;
  for (const auto& kept : results::tables)
    if (const Rc rc = kept.table.insert(e, kept.of(rows)); !SqlSucceeded(rc)) return rc;
  return writing.commit(e);
}

Rc SqlWriteStudent_SB(SqlErrorList& e, std::uint32_t ref, std::span<const SBResult> rows,
                      std::span<const SBResult> stored) {
  AllOrNothing writing;
  for (const auto& kept : results::tables) {
    const std::vector<SBResult> own = kept.of(rows);
    if (own == kept.of(stored)) continue;
    if (const Rc rc = kept.table.replace(e, OfStudent(ref), own); !SqlSucceeded(rc)) return rc;
  }
  return writing.commit(e);
}

Rc SqlDeleteOneStudentResult_SB(SqlErrorList& e, const SBResult& r) {
  AllOrNothing removing;
  for (const auto& kept : results::tables) {
    if (kept.standard != r.standard) continue;
    const Rc rc = kept.table.remove(e, kept.table.keyOf(r) && Cond{"GradeLevel=?", {Arg(r.gradeLevel)}});
    if (!SqlSucceeded(rc)) return rc;
  }
  return removing.commit(e);
}

Rc SqlCountDependants_SB(SqlErrorList& e, SBKind kind, const SBKey& key, SBDependantRows& found) {
  found = {};
  for (const auto& [table, results] : tablesNaming(kind)) {
    std::int32_t rows = 0;
    if (const Rc rc = table->count(e, rowsOf(*table, columnsNaming(kind), key), rows); !SqlSucceeded(rc)) return rc;
    (results ? found.results : found.definitions) += rows;
  }
  return 0;
}

Rc SqlFetchNamed_SB(SqlErrorList& e, SBKind kind, std::vector<SBDefinition>& found) {
  const auto& own = definitions::table(kind);
  const auto naming = columnsNaming(kind);
  Cond isNamed;
  for (const auto& [table, results] : tablesNaming(kind)) {
    std::string same;
    for (const NamedBy& n : naming)
      Str_AppendTo(same, " AND ",
                   SqlName(table->name()) + "." + n.column + "=" + SqlName(own.name()) + "." +
                       (&n == &naming.back() ? "ID" : n.column));
    // This uses the table's key; for EXISTS the server may read the whole table.
    isNamed =
        std::move(isNamed) || Cond{"(SELECT 1 FROM " + SqlName(table->name()) + " WHERE " + same + " LIMIT 1)", {}};
  }
  return own.all(e, {.where = std::move(isNamed)}, found);
}

Rc SqlDeleteDependants_SB(SqlErrorList& e, SBKind kind, const SBKey& key) {
  AllOrNothing removing;
  for (const auto& [table, results] : tablesNaming(kind))
    if (const Rc rc = table->remove(e, rowsOf(*table, columnsNaming(kind), key)); !SqlSucceeded(rc)) return rc;
  return removing.commit(e);
}
