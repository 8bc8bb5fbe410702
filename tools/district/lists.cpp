// Lists that an office has saved.
#include "reports/lists/definition/list_settings.h"
#include "reports/settings_store.h"
#include "sample.h"
#include "sql/tables/Sql_ReportSettings.h"

namespace {
struct SavedList {
  const char* name;
  std::vector<const char*> fields, sortKeys;
  int columns = 1;
  std::vector<ListCriterion> criteria = {};
};

std::vector<SavedList> savedLists() {
  constexpr int busNumber = 7;
  const DaysCountCriterion tenDays{.howMany = "10", .excused = PeriodAttendanceCriterion::Both};
  const GpaCriterion honors{{.atLeast = 3.5}, 2, 1, GpaCriterion::Year};
  return {{"Students by Grade", {"Name", "Grade"}, {"Grade", "Name"}, 2},
          {"Birthdays", {"Birth Date", "Name", "Grade", "Advisor #"}, {"Birth Date", "Name"}},
          {"Bus Riders",
           {"Bus #", "Name", "Grade", "Prim Address", "Prim Phone1"},
           {"Bus #", "Name"},
           1,
           {{busNumber, Bounds{"1", "255"}}}},
          {"Lockers", {"Locker", "Combination", "Name", "Grade"}, {"Locker"}},
          {"Emergency Phone Numbers", {"Name", "Emer Desc", "Emer Cont Name", "Emer Phone1"}, {"Name"}},
          {"Health Conditions",
           {"Name", "HHist FieldB", "HHist Comment"},
           {"Name"},
           1,
           {{FieldId::HealthCategory, ChosenCode{21}}}},
          {"Ten Days Absent",
           {"Name", "Grade", "Advisor #", "Days Absent"},
           {"Days Absent", "Name"},
           1,
           {{FieldId::DaysAbsent, tenDays}}},
          {"Honor Students", {"Name", "Grade", "GPA"}, {"Grade", "Name"}, 2, {{FieldId::Gpa, honors}}}};
}

bool addLists(Sample& sample) {
  const FieldCatalogue fields;
  for (const SavedList& saved : savedLists()) {
    ListDefinition list = ListDefinition::standard();
    list.sortKeys.clear();
    for (const char* name : saved.fields) list.printFields.push_back(fields.find(name)->id);
    for (const char* name : saved.sortKeys) list.sortKeys.push_back({fields.find(name)->id});
    list.criteria.insert(list.criteria.end(), saved.criteria.begin(), saved.criteria.end());
    list.columns = saved.columns;
    const ReportSettingsRow row{saved.name, ReportSettingsTypeText(static_cast<int>(SettingsKind::Lists), 0),
                                ReportSettings_WriteList(list, fields)};
    if (!SqlSucceeded(ReportSettingsRow::table().save(sample.errors, row))) return false;
  }
  return true;
}
}  // namespace

const SampleStep step{"lists", {"enrollment"}, addLists};
