#include "activities/definitions/activities_editor.h"

#include <map>

#include "activities/activity_rules.h"
#include "activities/definitions/definition_steps.h"
#include "platform/edit_list.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "session/session.h"

namespace activities {
namespace {
constexpr int form = 302, sizeSlot = 25, activeColumn = 2, advisorColumn = 3;
constexpr ItemId yearChoice = 2701, readOnlyLabel = 2702;

struct Row : ActivityDef {
  std::optional<ActivityYearDef> year = {};  // kept while the activity is switched off, but not stored
  bool active = false;
  bool hasYear() const { return year.has_value(); }
};
using Steps = DefinitionSteps<ActivityDef, 4>;

const Steps::Kind kind{.id = &ActivityDef::ActivityID,
                       .name = &ActivityDef::ActivityName,
                       .addTitle = "Add An Activity Definition",
                       .editTitle = "Edit Activity Definition",
                       .nameLabel = "Activity Name",
                       .taken = "This activity ID is already in use.",
                       .editWarning =
                           "Editing an activity definition may affect existing student activity records and/or "
                           "activity definition year-specific records.",
                       .what = "activity",
                       .toDelete = "this activity definition"};

std::string idOf(const Row& row) { return row.ActivityID.str(); }
std::string nameOf(const Row& row) { return row.ActivityName.str(); }
std::string advisorOf(const Row& row) { return row.year ? row.year->Advisor.str() : ""; }
std::string physicalOf(const Row& row) { return row.year ? Date_FieldText(row.year->PhysicalDate) : ""; }
std::string permissionOf(const Row& row) { return row.year ? Date_FieldText(row.year->ParentPermDate) : ""; }
auto whileActive(std::string (*text)(const Row&)) {
  return [text](const Row& row) { return row.active ? text(row) : ""; };
}

EditColumn<Row> dateCell(const char* title, int width, std::string (*text)(const Row&),
                         Seconds1904 ActivityYearDef::*date) {
  const auto store = [date](Row& row, std::string typed) {
    const Typed read = Date_FromField(typed, {.year = CurrentSchoolYear}, *row.year.*date);
    return read <= Typed::Valid ? "" : "Enter dates as mm/dd/yy or mm/dd/yyyy.";
  };
  return Cell_Text<Row>({title, width, Align::Left, whileActive(text)}, 10, store).when(&Row::active);
}

std::vector<EditColumn<Row>> columns() {
  const auto storeActive = [](Row& row, const std::string& checked) {
    row.active = checked == "1";
    if (!row.year) row.year = ActivityYearDef{.ActivityID = row.ActivityID};
    return "";
  };
  const auto storeAdvisor = [](Row& row, const std::string& typed) {
    row.year->Advisor = typed;
    return "";
  };
  return {
      Cell_Shown<Row>({"ID", 7, Align::Left, idOf}),
      Cell_Shown<Row>({"Name", 0, Align::Left, nameOf}),
      Cell_Check<Row>({"Active", 7, Align::Center, [](const Row& row) { return row.active ? "1" : "0"; }}, storeActive),
      Cell_Text<Row>({"Advisor/Coach", 28, Align::Left, whileActive(advisorOf)}, 40, storeAdvisor).when(&Row::active),
      dateCell("Physical Exam Date", 18, physicalOf, &ActivityYearDef::PhysicalDate),
      dateCell("Parent Permission Date", 21, permissionOf, &ActivityYearDef::ParentPermDate)};
}

void print(const std::vector<Row>& rows, int year) {
  const std::vector<ListColumn<Row>> filed{
      {"Activity ID", 0, {}, idOf},
      {"Activity Name", 0, {}, nameOf},
      {"Active Status", 0, {}, [](const Row& row) { return row.active ? "A"
                                                           : row.year ? "I"
                                                                      : ""; }},
      {"Coach or Advisor", 0, {}, advisorOf},
      {"Physical Exam Date", 0, {}, physicalOf},
      {"Parent Permission Date", 0, {}, permissionOf}};
  TableReport<Row> report(
      {{"ID", 6, Align::Left, idOf},
       {"Name", 33, Align::Left, nameOf},
       {"Active", 6, Align::Center, [](const Row& row) { return row.active ? "X" : ""; }},
       {"Advisor/Coach", 33, Align::Left, whileActive(advisorOf)},
       {"Physical\nExam\nDate", 9, Align::Center, whileActive(physicalOf)},
       {"Parent\nPermission\nDate", 10, Align::Center, whileActive(permissionOf)}},
      {.name = "Activity Definitions",
       .titles = {Fmt("Activity Definitions for %d-%d", year, year + 1)},
       .none = "No activities have been defined.",
       .textFile = [&] { WriteTextFile(filed, rows, "Activity_Defs.txt", "\r", IoErrorCreatingTextFile); }});
  report.add(rows);
  report.preview();
}

class ActivitiesEditor {
 public:
  ActivitiesEditor() {
    for (int year = CurrentSchoolYear; year >= FirstSchoolYear; --year)
      Combo_Append(yearChoice, Fmt("%d-%d", year, year + 1));
    list_.readOnly = !MayChangeActivities();
    List_SetNone(list_, "No activities have been defined.");
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Activities, "activities"));
    for (const ItemId button : {AddButton, EditButton, DeleteButton}) DlgItem_Enable(button, MayChangeActivities());
  }

  void run() {
    if (load(CurrentSchoolYear) == Then::Close) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(DefinitionList);
    do {
      DlgItem_Enable(SaveButton, list_.changed);
      Combo_SetSelection(yearChoice, CurrentSchoolYear - year_ + 1);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const auto withYear = std::ranges::count_if(list_.rows, &Row::hasYear);
    if (!list_.Accept(hit)) return Then::Stay;
    if (std::ranges::count_if(list_.rows, &Row::hasYear) > withYear) list_.Open({list_.selected, advisorColumn});
    if (hit == OK) return leave({}) == Leaving::Stay ? Then::Stay : Then::Close;
    if (hit == SaveButton && save()) return load(year_);
    if (hit == PrintButton) print(list_.rows, year_);
    if (hit == yearChoice) {
      const int year = CurrentSchoolYear - Combo_GetSelection(yearChoice) + 1;
      if (year != year_ && leave({.canCancel = false}) != Leaving::Stay) return load(year);
    }
    std::vector<ActivityDef> activities(list_.rows.begin(), list_.rows.end());
    if (const auto selected = steps_.accept(hit, activities, list_.selected)) {
      takeYears();
      show(std::move(activities), *selected);
      list_.changed = true;
    }
    return Then::Stay;
  }

  Leaving leave(SaveQuestion question) {
    return AskSaveChanges(
        list_.changed, [this] { return save(); }, question);
  }

  Then load(int year) {
    const std::optional<ActivityDefs> stored = ActivityDefs::load();
    if (!stored) return Then::Close;
    year_ = year;
    stored_ = stored->ofYear(year);
    years_.clear();
    for (const ActivityYearDef& row : stored_.active) years_[row.ActivityID] = {row, true};
    show(stored_.activities, list_.selected < 0 ? FixedText<4>() : list_.rows[list_.selected].ActivityID);
    list_.changed = false;
    return Then::Stay;
  }

  void show(std::vector<ActivityDef> activities, FixedText<4> selected) {
    SortActivityDefs(activities);
    std::vector<Row> rows;
    for (const ActivityDef& activity : activities) {
      const auto year = years_.find(activity.ActivityID);
      rows.push_back(year == years_.end() ? Row{activity} : Row{activity, year->second.values, year->second.active});
    }
    list_.Show(std::move(rows));
    list_.selected = steps_.rowOf(activities, selected);
    List_SelectCell(list_, {list_.selected, list_.selected < 0 ? -1 : activeColumn});
  }

  void takeYears() {
    for (const Row& row : list_.rows)
      if (row.year) years_[row.ActivityID] = {*row.year, row.active};
  }

  bool save() {
    takeYears();
    ActivityYear edited{{list_.rows.begin(), list_.rows.end()}, {}};
    for (auto& [id, year] : years_) {
      year.values.SchoolYear = static_cast<std::int16_t>(year_);
      if (year.active) edited.active.push_back(year.values);
    }
    return SaveActivityYear(year_, stored_, edited, steps_.toldOf());
  }

  struct Year {
    ActivityYearDef values;
    bool active = false;
  };

  DlgScope dialog_{form};
  Steps steps_{kind};
  EditList<Row> list_{DefinitionList, columns()};
  int year_ = 0;
  ActivityYear stored_;
  std::map<FixedText<4>, Year> years_;  // of that year, including IDs that were changed or deleted: they stay stored
};
}  // namespace
}  // namespace activities

void EditActivityDefinitions() {
  if (MayOpenActivities()) activities::ActivitiesEditor().run();
}
