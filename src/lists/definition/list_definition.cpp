#include "lists/definition/list_definition.h"

#include <algorithm>

#include "session/admin_info.h"
#include "session/codes/test_codes.h"
#include "session/course_table.h"

const std::array<ActiveStatusChoice, 6> ActiveStatusChoices = {{{"Include All Students", "A", "I", false},
                                                                {"Include Active Students Only", "A", "A", false},
                                                                {"Include Inactive Students Only", "I", "I", false},
                                                                {"Include All Adults", "C", "D", true},
                                                                {"Include Active Adults Only", "C", "C", true},
                                                                {"Include Inactive Adults Only", "D", "D", true}}};

namespace {
constexpr int bstGrad = 11, mca = 49, mcaStrands = 50;
bool isStateTest(const TestCodeEntry& test) { return test.family == bstGrad || test.family == mca; }

bool isOffered(const TestCodeEntry& test) {
  if (isStateTest(test) && !MayRead(Right::StateReporting)) return false;
  if ((isStateTest(test) || test.family == mcaStrands) && StateSelector != Minnesota) return false;
  return IsTestCodeInUse(test.code);
}
}  // namespace

std::string TestScoreCriterion::testName() const {
  const TestCodeEntry* test = FindTestCode(testCode);
  return test ? test->name : "";
}

ListCriterion NewCriterion(const ListField& field) {
  const int id = field.id;
  if (field.value.kind == FieldKind::Chosen) return {id, ChosenCode{}};
  if (IsTestField(id)) return {id, TestScoreCriterion{}};
  if (id == FieldId::DaysAbsent || id == FieldId::TimesTardy) return {id, DaysCountCriterion{}};
  if (IsPeriodField(id))
    return {id, PeriodAttendanceCriterion{.Kind = static_cast<std::int16_t>(id - FieldId::PeriodAbsences + 1)}};
  if (id == FieldId::Gpa) return {id, GpaCriterion{}};
  if (id == FieldId::Activity) return {id, ChosenActivities{}};
  if (id == FieldId::CourseSection) return {id, CourseSectionSelection{}};
  return {id, Bounds{}};
}

Right RightToSelect(const ListCriterion& criterion, const FieldCatalogue& fields) {
  const Right right = fields[criterion.field].right;
  const auto* score = std::get_if<TestScoreCriterion>(&criterion.value);
  const TestCodeEntry* test = score && MayRead(right) ? FindTestCode(score->testCode) : nullptr;
  return test && isStateTest(*test) ? Right::StateReporting : right;
}

ListDefinition ListDefinition::standard() {
  return {.sortKeys = {{FieldId::Name}}, .criteria = {{FieldId::ActiveStatus, Bounds{"A", "A"}}}};
}

bool ListDefinition::prints(int field) const { return std::ranges::count(printFields, field); }
bool ListDefinition::sortsBy(int field) const { return std::ranges::count(sortKeys, field, &ListSortKey::field); }

const ListCriterion* ListDefinition::criterionOn(int field) const {
  const auto found = std::ranges::find(criteria, field, &ListCriterion::field);
  return found == criteria.end() ? nullptr : &*found;
}

std::vector<TestScoreCriterion> ListDefinition::tests() const {
  std::vector<TestScoreCriterion> found;
  for (const ListCriterion& criterion : criteria)
    if (const auto* test = std::get_if<TestScoreCriterion>(&criterion.value); test && found.size() < ListTestSlots)
      found.push_back(*test);
  return found;
}

std::vector<int> ListDefinition::shownFields() const {
  std::vector<int> fields = printFields;
  for (int next = FieldId::TestScore; int& field : fields)
    if (field == FieldId::TestScore && IsTestField(next)) field = next++;
  return fields;
}

std::vector<int> ListDefinition::usedFields() const {
  std::vector<int> fields = printFields;
  for (const ListSortKey& key : sortKeys) fields.push_back(key.field);
  for (const ListCriterion& criterion : criteria) fields.push_back(criterion.field);
  return fields;
}

int ListDefinition::activeStatus() const {
  for (const ListCriterion& criterion : criteria) {
    if (criterion.field != FieldId::ActiveStatus) continue;
    const Bounds& bounds = std::get<Bounds>(criterion.value);
    for (int choice = 1; const ActiveStatusChoice& status : ActiveStatusChoices) {
      if (bounds.from.starts_with(status.from) && bounds.to.starts_with(status.to)) return choice;
      ++choice;
    }
  }
  return 0;
}

void ListDefinition::setActiveStatus(int choice) {
  const ActiveStatusChoice& status = ActiveStatusChoices.at(static_cast<std::size_t>(choice - 1));
  for (ListCriterion& criterion : criteria)
    if (criterion.field == FieldId::ActiveStatus) criterion.value = Bounds{status.from, status.to};
}

void ListDefinition::removeColumn(std::size_t place) {
  const auto column = printFields.begin() + static_cast<std::ptrdiff_t>(place);
  const int field = *column;
  if (field == FieldId::TestScore) {
    auto testsBefore = std::count(printFields.begin(), column, field);
    const auto own = std::ranges::find_if(
        criteria, [&](const ListCriterion& criterion) { return criterion.field == field && testsBefore-- == 0; });
    if (own != criteria.end()) criteria.erase(own);
  } else if (HasOwnCriterion(field)) {
    std::erase_if(criteria, [=](const ListCriterion& criterion) { return criterion.field == field; });
    std::erase_if(sortKeys, [=](const ListSortKey& key) { return key.field == field; });
  }
  printFields.erase(column);
}

std::optional<ListChoices> ListChoices::load() {
  auto customFields = CustomFieldSet::load(true);
  if (!customFields) return {};
  ListChoices choices{FieldCatalogue(std::move(*customFields))};
  if (!choices.fields.addCustomFieldsElsewhere()) return {};
  for (const TestCodeEntry& test : TestCodes)
    if (isOffered(test)) choices.tests.push_back(&test);
  if (Login_IsDistrictLevel()) return choices;
  auto activities = ActivityDefs::load();
  if (!activities || !LoadCourseData()) return {};
  choices.activities = std::move(*activities);
  return choices;
}

int LargestColumnCount(const ListDefinition& list, const FieldCatalogue& fields) {
  constexpr int lineLength = 107, pageLength = 111, betweenColumns = 2, betweenBlocks = 5, numberWidth = 4;
  int used = list.numberItems ? numberWidth : 0;
  for (const int id : list.printFields) {
    const int width = fields[id].width + (IsPeriodField(id) ? (LastPeriodNumber + 2) * 13 / 2 : 0);
    if (used + width >= lineLength) return 1;
    used += width + betweenColumns;
  }
  return std::clamp(pageLength / (used + betweenBlocks), 1, MaxListColumns);
}
