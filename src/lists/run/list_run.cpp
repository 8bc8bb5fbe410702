#include "lists/run/list_run.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "lists/definition/list_settings.h"
#include "lists/run/selection.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/student_index.h"

namespace {
enum Step { Reading, Selecting, Building, Sorting, Steps };

bool isAllowed(const ListDefinition& list, const FieldCatalogue& fields) {
  if (list.selectMode == ListDefinition::Ranges && !list.unseenCriteria.parts.empty()) {
    const ListCriterion& criterion = list.unseenCriteria.parts.front().second;
    ReportSettings_TellHiddenCriterion(fields[criterion.field], RightToSelect(criterion, fields));
    return false;
  }
  for (const int id : list.usedFields()) {
    const ListField& field = fields[id];
    const bool isKey = list.sortsBy(id) || list.criterionOn(id);
    if (isKey ? field.maySelectOrSort() : field.mayShow()) continue;
    ListField_TellNoPrivilege(field);
    return false;
  }
  return true;
}

// Contacts, activities and sections get a row each only through a column; other records also as criterion or sort key.
std::vector<SubRecord> multiplyingKinds(const ListDefinition& list, const FieldCatalogue& fields) {
  std::vector<SubRecord> kinds;
  for (const int id : list.usedFields())
    if (const auto kind = fields[id].of; kind && (*kind >= SubRecord::Health || list.prints(id)))
      if (!std::ranges::count(kinds, *kind)) kinds.push_back(*kind);
  return kinds;
}

void addSortKey(std::vector<FieldKey>& keys, const ListSortKey& key, const ListField& field, const RowView& view) {
  for (const lists::KeyReader& part : field.value.order) keys.push_back(part(view));
  if (field.id == FieldId::BirthDate && key.monthFirst) keys.back() = MonthFirstDateKey(std::get<double>(keys.back()));
  if (field.of == SubRecord::Health)  // among equals, rows without an entry come last
    keys.emplace_back(view.row.ordinal(SubRecord::Health) == 0 ? 1. : 0.);
}

// The criteria also apply to picked students, but aren't shown while picking.
std::string textOfLeftOut(std::size_t leftOut, std::size_t picked) {
  const char* why = "meet the selection criteria under Ranges";
  if (leftOut < picked)
    return Fmt("%zu of the %zu students that you picked don't %s, and are left out.", leftOut, picked, why);
  return Fmt(picked == 1 ? "The student that you picked doesn't %s." : "None of the students that you picked %s.", why);
}
}  // namespace

std::optional<ListRun> ListRun::make(const ListDefinition& list, const ListChoices& choices, Contacts contacts) {
  if (!isAllowed(list, choices.fields)) return {};
  std::optional<Progress> progress(std::in_place, "Reading the students' data...", Steps, true);
  auto data = lists::ListData::load(list, choices.fields);
  if (!data || !progress->Set(Selecting, "Selecting the students...")) return {};

  ListRun run(std::move(*data));
  lists::Selection selection(list, choices, run.data_);
  run.students_.resize(MemoryList.size());
  const std::vector<int> candidates = selection.candidates();
  std::vector<int> selected;
  for (const int slot : candidates) {
    auto& student = run.students_[static_cast<std::size_t>(slot)] = selection.student(slot);
    if (student) selected.push_back(slot);
  }
  if (!progress->Set(Building, "Building the rows...")) return {};

  ListRowRequest request = run.rowRequest(list, choices.fields);
  request.keeps = [&](const ListRow& row) { return selection.contactsPass(run.viewOf(row)); };
  request.firstContactsOnly = contacts == Contacts::FirstOnly && !selected.empty();
  run.rows_ = BuildListRecords_Contacts(run.data_.students, selected, request);
  std::set<int> listed;
  for (const ListRow& row : run.rows_) listed.insert(row.student);
  const std::size_t leftOut = list.picked.empty() ? 0 : candidates.size() - listed.size();
  if (run.rows_.empty()) {
    progress.reset();
    WarningBox(leftOut ? textOfLeftOut(leftOut, candidates.size())
                       : "There are no students with the requested criteria.");
    return {};
  }
  if (!progress->Set(Sorting, "Sorting...")) return {};

  run.sort(list.sortKeys, choices.fields);
  if (const auto tests = list.tests(); tests.size() == 1 && tests[0].includeSummary) run.tallyScores(tests[0]);
  progress.reset();
  if (leftOut) WarningBox(textOfLeftOut(leftOut, candidates.size()));
  return run;
}

ListRowRequest ListRun::rowRequest(const ListDefinition& list, const FieldCatalogue& fields) const {
  const auto listed = [this](const RunStudent& student) -> const ListStudent& {
    return *students_[static_cast<std::size_t>(student.slot)];
  };
  ListRowRequest request{multiplyingKinds(list, fields),
                         [=](const RunStudent& student, SubRecord kind) { return listed(student).count(kind); }};
  if (list.criterionOn(FieldId::TestScore))
    request.testEntries = [=](const RunStudent& student) {
      TestEntryCounts counts{};
      std::ranges::transform(listed(student).tests, counts.begin(),
                             [](const auto& results) { return static_cast<int>(results.size()); });
      return counts;
    };
  return request;
}

// Each row's keys are built once, and stored row after row.
void ListRun::sort(const std::vector<ListSortKey>& sortKeys, const FieldCatalogue& fields) {
  std::vector<FieldKey> keys;
  for (const ListRow& row : rows_) {
    for (const ListSortKey& key : sortKeys) addSortKey(keys, key, fields[key.field], viewOf(row));
    keys.emplace_back(static_cast<double>(row.testEntry));
  }
  const std::size_t each = keys.size() / rows_.size();
  const auto keysOf = [&](std::size_t row) { return std::span(keys).subspan(row * each, each); };
  std::vector<std::size_t> order(rows_.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(
      order, [&](std::size_t a, std::size_t b) { return std::ranges::lexicographical_compare(keysOf(a), keysOf(b)); });
  std::vector<ListRow> sorted;
  sorted.reserve(rows_.size());
  for (const std::size_t row : order) sorted.push_back(rows_[row]);
  rows_ = std::move(sorted);
}

void ListRun::tallyScores(const TestScoreCriterion& test) {
  tally_.emplace();
  for (const auto& student : students_) {
    if (!student) continue;
    const StudentSummaryRecord& summary = *student->records.summary;
    for (const ListTestResult& result : data_.tests.tallied(summary.StuRefNum))
      tally_->add(result.grade, test.holds(LeadingNumber(result.score).value_or(0)), summary.Gender);
  }
}

void ListField_TellNoPrivilege(const ListField& field) {
  constexpr std::pair<Right, const char*> data[] = {
      {Right::Sensitive, "sensitive"},   {Right::Health, "health"},
      {Right::Attendance, "attendance"}, {Right::PeriodAttendance, "period attendance"},
      {Right::Grades, "grades"},         {Right::Activities, "activities"},
      {Right::Schedules, "scheduling"},  {Right::Discipline, "discipline"},
      {Right::Passwords, "password"}};
  for (const auto& [right, name] : data)
    if (right == field.right)
      WarningBox(Fmt("You currently do not have sufficient privileges to access %s data. ", name));
}
