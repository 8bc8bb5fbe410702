#include "lists/windows/list_edits.h"

#include <algorithm>

#include "lists/run/list_run.h"
#include "lists/windows/column_criteria.h"
#include "lists/windows/criteria_dialog.h"
#include "platform/alerts.h"

namespace lists {
namespace {
void warnOfSummaries(const ListDefinition& list) {
  static bool told = false;  // once is enough until the program ends
  const auto tests = list.tests();
  if (!tests.empty() && tests.front().includeSummary && !std::exchange(told, true))
    WarningBox("If more than one test score is selected, then no test score summaries will be displayed on the list.");
}

bool mayAdd(const ListDefinition& list, const ListField& field) {
  const bool isTest = field.id == FieldId::TestScore;
  if (list.prints(field.id) && !isTest) return false;
  if (isTest && std::cmp_greater_equal(std::ranges::count(list.printFields, field.id), ListTestSlots))
    WarningBox("Maximum of 10 test scores per list at this time.");
  else if (!field.mayShow())
    ListField_TellNoPrivilege(field);
  else if (list.selectMode == ListDefinition::Random && IsComputedField(field.id))
    WarningBox("This item is not available when creating lists for random students.");
  else if (HasOwnCriterion(field.id) && !list.hasRoomForCriterion())
    WarningBox("This item needs a selection criterion, and a list can have only 16.  Please remove one first.");
  else
    return true;
  return false;
}

const char* columnNameOf(int field) {
  switch (field) {
    case FieldId::DaysAbsent:
    case FieldId::PeriodAbsences: return "Days Absent";
    case FieldId::TimesTardy:
    case FieldId::PeriodTardies: return "Times Tardy";
    case FieldId::PeriodBoth: return "Absent/Tardy";
    case FieldId::Gpa: return "GPA";
    case FieldId::EnrollmentStatus: return "EnrHist Status";
    default: return "Test Scores";
  }
}
}  // namespace

void addColumn(ListDefinition& list, const ListField& field, const ListChoices& choices) {
  if (field.id == FieldId::TestScore) warnOfSummaries(list);
  if (!mayAdd(list, field)) return;
  if (HasOwnCriterion(field.id)) {
    auto criterion = CreateColumnCriterion(field, list, choices);
    if (!criterion) return;
    list.criteria.push_back(std::move(*criterion));
  }
  list.printFields.push_back(field.id);
}

void editCriterion(ListDefinition& list, std::size_t place, const ListChoices& choices) {
  ListCriterion& criterion = list.criteria[place];
  if (criterion.field == FieldId::ActiveStatus)
    WarningBox("Active Status may be edited by using the Active Status menu below.");
  else if (HasOwnCriterion(criterion.field))
    EditColumnCriterion(criterion, choices);
  else if (auto edited = SelectionCriteriaDialog(list, choices, &criterion))
    criterion = std::move(*edited);
}

bool removeCriterion(ListDefinition& list, std::size_t place) {
  const int field = list.criteria[place].field;
  if (field == FieldId::ActiveStatus) {
    WarningBox("This option is not removable from the list of selection criteria.");
    return false;
  }
  if (HasOwnCriterion(field) && list.prints(field)) {
    WarningBox(
        Fmt("To remove this selection criteria, you must clear %s from the To Print list.", columnNameOf(field)));
    return false;
  }
  list.criteria.erase(list.criteria.begin() + static_cast<std::ptrdiff_t>(place));
  return true;
}

bool mayPickStudents(const ListDefinition& list) {
  const auto isComputed = [](const ListCriterion& criterion) { return IsComputedField(criterion.field); };
  if (std::ranges::any_of(list.criteria, isComputed))
    WarningBox(
        "Random option is not available if one of the following is selected: Test Score, Days Absent, Times Tardy, "
        "GPA.");
  else if (std::ranges::any_of(list.unseenCriteria.with({}), isComputed))
    WarningBox("Random option is not available, because this list has a selection criterion that you can't see.");
  else
    return true;
  return false;
}

}  // namespace lists
