// Lists and labels that an office has saved.
#include "lists/definition/list_settings.h"
#include "lists/labels/label_definition.h"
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

bool addLabels(Sample& sample) {
  const FieldCatalogue fields = BuildLabelFieldList();
  const auto id = [&](const char* name) { return fields.find(name)->id; };
  const std::pair<const char*, CustomLabelDefinition> labels[] = {
      {"Folder Labels",
       {.items =
            {{FieldId::Name, 1, 0}, {FieldId::StudentID, 2, 0}, {FieldId::BirthDate, 2, 1}, {FieldId::Grade, 3, 0}},
        .sortKeys = {{{FieldId::Grade}, {FieldId::Name}}}}},
      {"Locker Slips",
       {.items = {{FieldId::Name, 1, 0}, {FieldId::Advisor, 2, 0}, {id("Locker"), 4, 0}, {id("Combination"), 4, 1}},
        .sortKeys = {{{FieldId::Advisor}, {FieldId::Name}}}}},
      {"Bus Tags",
       {.size = CustomLabelDefinition::Wide,
        .items = {{FieldId::Name, 1, 0},
                  {id("Bus #"), 2, 0},
                  {id("Prim Cont Name"), 4, 0},
                  {id("Prim Address"), 5, 0},
                  {id("Prim Phone1"), 6, 0}},
        .sortKeys = {{{id("Bus #")}, {FieldId::Name}}},
        .selections = {{{id("Bus #"), {"1", "255"}}}}}}};
  for (const auto& [name, label] : labels) {
    const ReportSettingsRow row{name, ReportSettingsTypeText(static_cast<int>(SettingsKind::Labels), 0),
                                ReportSettings_WriteLabels(label, fields)};
    if (!SqlSucceeded(ReportSettingsRow::table().save(sample.errors, row))) return false;
  }
  return true;
}
}  // namespace

const SampleStep step{"lists", {"enrollment"}, addLists};
const SampleStep labelsStep{"labels", {"enrollment"}, addLabels};
