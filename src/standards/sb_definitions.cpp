#include "standards/sb_definitions.h"

#include <algorithm>
#include <tuple>

#include "platform/alerts.h"
#include "session/course_table.h"
#include "session/ensure_tables.h"
#include "session/rights.h"

namespace {
struct KindRow {
  SBKind kind;
  SBId SBKey::*id;
  std::vector<SBId SBKey::*> parents;
  const char *unread, *unwritten;
  const char* none = nullptr;  // of the kinds without which there can be no results
};
constexpr auto area = &SBKey::area, standard = &SBKey::standard, group = &SBKey::group, benchmark = &SBKey::benchmark;

// clang-format off
const KindRow kindRows[] = {  // in the order of SBKind
    {SBKind::SubjectArea, area, {},
     "An error occurred reading a Subject Area Definitions record.",
     "There was a problem writing a Subject Area Definitions record.",
     "No subject areas have been defined."},
    {SBKind::Standard, standard, {area},
     "An error occurred reading a Standard Definitions record.",
     "There was a problem writing a Standard Definitions record."},
    {SBKind::StandardInstance, &SBKey::instance, {area, standard},
     "An error occurred reading a Standard Instance Definitions record",
     "There was a problem writing a Standard Definitions record."},
    {SBKind::BenchmarkGroup, group, {},
     "An error occurred reading a Benchmark Group Definitions record.",
     "There was a problem writing a Benchmark Group Definitions record.",
     "No benchmark groups have been defined."},
    {SBKind::Benchmark, benchmark, {area, standard, group},
     "An error occurred reading a Benchmark Definitions record.",
     "There was a problem writing a Benchmark Definitions record."},
    {SBKind::BenchmarkInstance, &SBKey::instance, {area, standard, group, benchmark},
     "An error occurred reading a Benchmark Instance Definitions record.",
     "There was a problem writing a Benchmark Instance Definitions record."},
    {SBKind::ResultDef, &SBKey::symbol, {area},
     "An error occurred reading a Result Definitions record.",
     "There was a problem writing a Result Definitions record.",
     "No standard result symbols and cutoffs have been defined."}};
// clang-format on

const KindRow& rowOf(SBKind kind) { return kindRows[static_cast<std::size_t>(kind)]; }

auto familyOrder(SBKind kind) {
  return [&parents = rowOf(kind).parents](const SBKey& a, const SBKey& b) {
    for (const auto id : parents)
      if (const auto order = a.*id <=> b.*id; order != 0) return order < 0;
    return false;
  };
}

const char* courseName(int course) {
  return course >= 1 && course < std::ssize(allCourses) ? allCourses[course].CourseName.c_str() : nullptr;
}
}  // namespace

SBId SBKey::*SBKind_Id(SBKind kind) { return rowOf(kind).id; }

SBKey SBKey_Parent(SBKind kind, const SBKey& key) {
  SBKey parent;
  for (const auto id : rowOf(kind).parents) parent.*id = key.*id;
  return parent;
}

bool SBKey_IsSame(const SBKey& a, const SBKey& b) {
  const auto isSame = [&](SBId SBKey::*id) { return Str_CompareNoCase(a.*id, b.*id) == 0; };
  return a.standard == b.standard && a.benchmark == b.benchmark && isSame(&SBKey::area) && isSame(&SBKey::group) &&
         isSame(&SBKey::instance) && isSame(&SBKey::symbol);
}

SBInstance SBInstance::of(const SBId& id) {
  if (id.empty()) return {};
  return {.course = id.view().front() != 'G', .number = Num_FromText(id.view().substr(1))};
}

SBId SBInstance::id() const { return Fmt("%c%03d", course ? 'C' : 'G', number); }

std::string SBInstance_Name(const SBId& id) {
  const SBInstance instance = SBInstance::of(id);
  if (!instance.course) return "Grade " + std::to_string(instance.number);
  const char* name = courseName(instance.number);
  return name ? CourseNameFirstPart(name) : "";
}

std::string SBInstance_Label(const SBId& id) {
  const int number = SBInstance::of(id).number;
  if (!id.view().starts_with('C')) return Fmt("Grade %d", number);
  return Fmt("%3s %s", id.c_str() + 1, courseName(number) ? SBInstance_Name(id).c_str() : "unknown course");
}

std::string SBInstance_Path(const SBKey& key) {
  std::string path = key.area.str() + " " + key.standard.str();
  Str_AppendTo(path, " ", key.benchmark.str());
  return path + ", " + SBInstance_Name(key.instance);
}

void SortSBDefinitions(SBKind kind, std::span<SBDefinition> family) {
  if (kind == SBKind::ResultDef) {
    std::ranges::stable_sort(family, std::greater(), &SBDefinition::cutoff);
    return;
  }
  std::ranges::stable_sort(family, [id = SBKind_Id(kind)](const SBDefinition& a, const SBDefinition& b) {
    return Str_CompareNoCase(a.key.*id, b.key.*id) < 0;
  });
}

std::span<const SBDefinition> SBDefinitions::list(SBKind kind, const SBKey& parent) const {
  return std::ranges::equal_range(of(kind), parent, familyOrder(kind), &SBDefinition::key);
}

const SBDefinition* SBDefinitions::find(SBKind kind, const SBKey& key) const {
  const auto id = SBKind_Id(kind);
  for (const SBDefinition& definition : list(kind, key))
    if (definition.key.*id == key.*id) return &definition;
  return nullptr;
}

std::string SBDefinitions::title(SBKind kind, const SBKey& key) const {
  const SBDefinition* found = find(kind, key);
  return found ? (key.*SBKind_Id(kind)).str() + " " + found->text.str() : "";
}

void SBDefinitions::dropUnknownInstance(SBKey& key, bool ofStandard) const {
  if (!find(ofStandard ? SBKind::StandardInstance : SBKind::BenchmarkInstance, key)) key.instance = "";
}

void SBDefinitions::set(SBKind kind, std::vector<SBDefinition> rows) {
  std::erase_if(rows, [id = SBKind_Id(kind)](const SBDefinition& row) { return (row.key.*id).empty(); });
  SortSBDefinitions(kind, rows);
  std::ranges::stable_sort(rows, familyOrder(kind), &SBDefinition::key);
  kinds_[static_cast<std::size_t>(kind)] = std::move(rows);
}

bool SBDefinitions::load(SBKind kind) {
  SqlErrorList errors;
  std::vector<SBDefinition> rows;
  if (!SqlSucceededOrTold(SqlFetchAll_SB(errors, kind, rows), errors, rowOf(kind).unread)) return false;
  set(kind, std::move(rows));
  return true;
}

namespace {
using Rows = std::vector<SBDefinition>;
struct LatestRows {
  Rows rows, inUse;  // inUse: deleted here, but still in use
  bool operator==(const LatestRows&) const = default;
};

SameRow<SBDefinition> sameDefinition(SBKind kind) {
  const auto id = SBKind_Id(kind);
  const auto hasSameKey = [](const SBDefinition& a, const SBDefinition& b) { return SBKey_IsSame(a.key, b.key); };
  const auto isRenamed = [=](const SBDefinition& a, const SBDefinition& b) {  // instances may share one text
    return id != &SBKey::instance && a.text == b.text && SBKey_Parent(kind, a.key) == SBKey_Parent(kind, b.key);
  };
  const auto name = [=](const SBDefinition& row) { return (row.key.*id).str() + " " + row.text.str(); };
  return {.byKey = hasSameKey, .byRest = isRenamed, .name = name};
}

// Finds deleted rows that have gotten results or definitions since the user was told that they had none.
Rc findInUse(SqlErrorList& errors, SBKind kind, const Rows& now, LatestRows& latest) {
  Rows gone, named;
  std::ranges::copy_if(latest.rows, std::back_inserter(gone),
                       [&](const SBDefinition& row) { return !std::ranges::count(now, row.key, &SBDefinition::key); });
  const Rc rc = gone.empty() ? Rc{0} : SqlFetchNamed_SB(errors, kind, named);
  std::ranges::copy_if(gone, std::back_inserter(latest.inUse),
                       [&](const SBDefinition& row) { return std::ranges::count(named, row) > 0; });
  return rc;
}

// Another user may have deleted a definition that the added ones belong to. `asRead` still has its title.
Rc refuseDeletedAbove(SqlErrorList& errors, SBKind kind, std::span<const SBDefinition> added,
                      const SBDefinitions& asRead) {
  std::string found;
  for (const KindRow& row : kindRows) {
    if (added.empty() || !std::ranges::count(rowOf(kind).parents, row.id)) continue;
    std::vector<SBDefinition> rows;
    if (const Rc rc = SqlFetchAll_SB(errors, row.kind, rows); !SqlSucceeded(rc)) return rc;
    SBDefinitions latest;
    latest.set(row.kind, std::move(rows));
    for (const SBDefinition& each : added) {
      if ((each.key.*row.id).empty() || latest.find(row.kind, each.key)) continue;
      const std::string title = asRead.title(row.kind, each.key);
      if (found.find(title) == found.npos) Str_AppendTo(found, "\n", title);
    }
  }
  if (found.empty()) return 0;
  AddProgramErrorToErrorList(
      errors, "In the meantime, someone else has deleted what this belongs to:\n\n" + found +
                  "\n\nYour changes have not been saved. Please close this window without saving, and look again.");
  return -1;
}

// Each user's symbols may be valid, but not both users' together.
Rc refuseUnsoundSymbols(SqlErrorList& errors, std::span<const SBDefinition> symbols, const Rows& theirs) {
  const std::vector<std::string> reasons = SBSymbols_Refusals(symbols);
  if (reasons.empty()) return 0;
  std::string text = "Someone else has changed these results in the meantime:\n";
  for (const SBDefinition& symbol : theirs)
    text += Fmt("\n%s %s, cutoff %d", symbol.key.symbol.c_str(), symbol.text.c_str(), symbol.cutoff);
  for (const std::string& reason : reasons) text += "\n\n" + reason;
  AddProgramErrorToErrorList(errors, text + "\n\nChange yours, then save again.");
  return -1;
}
}  // namespace

std::vector<std::string> SBSymbols_Refusals(std::span<const SBDefinition> symbols) {
  std::vector<std::string> reasons;
  if (symbols.size() > MostSBSymbols)
    reasons.push_back("Cannot exceed maximum number of result definitions per subject area.");
  if (std::ranges::adjacent_find(symbols, std::less_equal(), &SBDefinition::cutoff) != symbols.end())
    reasons.push_back("Cutoffs must be in descending order.");
  if (!symbols.empty() && symbols.back().cutoff != 0) reasons.push_back("The lowest cutoff must be set to 0.");
  return reasons;
}

bool SBDefinitions::replace(SBKind kind, std::span<const Family> families) {
  const auto familiesIn = [&](const SBDefinitions& definitions) {
    Rows rows;
    for (const Family& family : families)
      std::ranges::copy(definitions.list(kind, family.parent), std::back_inserter(rows));
    return rows;
  };
  const Rows former = familiesIn(*this);
  Rows now;
  for (const Family& family : families) std::ranges::copy(family.members, std::back_inserter(now));

  const auto read = [&]() -> std::optional<LatestRows> {
    SBDefinitions definitions;
    if (!definitions.load(kind)) return {};
    SqlErrorList errors;
    LatestRows latest{familiesIn(definitions), {}};
    if (!SqlSucceededOrTold(findInUse(errors, kind, now, latest), errors, rowOf(kind).unread)) return {};
    return latest;
  };
  const auto join = [&](const LatestRows& latest, Overlap& both) {
    return JoinUsedRows(latest.rows, latest.inUse, former, now, sameDefinition(kind), both);
  };
  const auto write = [&](SqlErrorList& errors, const Rows& joined, const LatestRows& latest) {
    SBDefinitions merged;
    merged.set(kind, joined);
    Rc rc = refuseDeletedAbove(errors, kind, RowsWithout(joined, latest.rows), *this);
    for (const SBDefinition& row : latest.inUse)
      if (SqlSucceeded(rc) && !merged.find(kind, row.key)) rc = SqlDeleteDependants_SB(errors, kind, row.key);
    for (const Family& family : families) {
      const auto members = merged.list(kind, family.parent);
      if (SqlSucceeded(rc) && kind == SBKind::ResultDef && latest.rows != former)
        rc = refuseUnsoundSymbols(errors, members, RowsWithout(latest.rows, former));
      if (SqlSucceeded(rc)) rc = SqlWriteByParent_SB(errors, kind, family.parent, members);
    }
    return rc;
  };
  const std::optional<Rows> saved =
      SaveJoined({&names::Lock_Standards}, read, join, write, "these definitions", rowOf(kind).unwritten);
  if (!saved) return false;
  Rows all = RowsWithout(of(kind), former);
  all.insert(all.end(), saved->begin(), saved->end());
  set(kind, std::move(all));
  return true;
}

std::optional<SBDefinitions> LoadSBDefinitions() {
  if (!SqlEnsureTableExists(names::SB_SubjectAreas)) return {};
  const OneMoment together;
  SBDefinitions definitions;
  for (const KindRow& row : kindRows)
    if (!definitions.load(row.kind)) return {};
  return definitions;
}

bool CheckSBDefinitionsExist(const SBDefinitions& definitions, SBKind kind) {
  if (!rowOf(kind).none || !definitions.all(kind).empty()) return true;
  WarningBox(rowOf(kind).none);
  return false;
}

bool CheckSBDefinitionsExist(const SBDefinitions& definitions) {
  return std::ranges::all_of(kindRows,
                             [&](const KindRow& row) { return CheckSBDefinitionsExist(definitions, row.kind); });
}

SBEditLock::SBEditLock() {
  if (MayChange(Right::StandardsAndBenchmarks)) lock_.emplace(LockedSubjects{&names::Lock_Standards});
}
