#include "activities/definitions/ties_window.h"

#include <algorithm>

#include "activities/activity_data.h"
#include "platform/alerts.h"
#include "platform/choice_list.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/read_only.h"

namespace activities {
namespace {
constexpr int form = 299, sizeSlot = 27;
constexpr ItemId activityList = 2601, availableList = 2602, tiedList = 2603, revertButton = 1061, printButton = 1062,
                 readOnlyLabel = 2701;

std::string idOf(const CommendationDef& commendation) { return commendation.CommendationID.str(); }
std::string nameOf(const CommendationDef& commendation) { return commendation.CommendationName.str(); }

void print(const std::vector<ActivityDef>& activities, const std::vector<CommendationDef>& commendations) {
  constexpr int activityColumn = 5, commendationColumn = 43;
  Report report({.name = "Activities and Special Commendations",
                 .titles = {"  Activities with associated Special Commendations.", ReportRule::Light}});
  for (const ActivityDef& activity : activities) {
    report.together([&] {
      report.line({{activity.ActivityID.str(), activityColumn, Align::Right},
                   {"- " + activity.ActivityName.str(), activityColumn + 1}});
      if (activity.CommendationIDs.empty())
        report.line({"No special commendations for this activity", commendationColumn + 3});
      for (const FixedText<3>& id : activity.CommendationIDs) {
        const std::vector<CommendationDef> known = CommendationsAmong(commendations, {&id, 1});
        report.line({{id.str(), commendationColumn, Align::Right},
                     {"- " + (known.empty() ? "" : nameOf(known[0])), commendationColumn + 1}});
      }
    });
    report.gap();
  }
  report.preview();
}

class TiesWindow {
 public:
  TiesWindow(std::vector<ActivityDef> activities, std::vector<CommendationDef> commendations)
      : stored_(std::move(activities)), commendations_(std::move(commendations)) {
    activities_.Show(stored_);
    available_.Show(commendations_);
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Activities, "activities"));
  }

  void run() {
    show(0);
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do {
      DlgItem_Enable(revertButton, changed_);
      List_SelectRow(activities_, row_);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const int selected = List_FirstSelected(activities_);
    if (hit == OK) return save() ? Then::Close : Then::Stay;
    if (hit == activityList && selected >= 0 && selected != row_) {
      const FixedText<4> chosen = stored_[selected].ActivityID;
      if (save()) show(rowOf(chosen));
    }
    if (hit == printButton && save()) print(stored_, commendations_);
    if (stored_.empty()) return Then::Close;
    if (hit == revertButton) {
      show(row_);
      changed_ = false;
    }
    for (const auto& chosen : {available_.Chosen(hit), tied_.Chosen(hit)})
      if (chosen) toggle(chosen->CommendationID);
    return Then::Stay;
  }

  bool isTied(const CommendationDef& commendation) const {
    return std::ranges::count(shown_.CommendationIDs, commendation.CommendationID);
  }

  int rowOf(const FixedText<4>& id) const {
    return static_cast<int>(std::ranges::find(stored_, id, &ActivityDef::ActivityID) - stored_.begin());
  }

  void show(int row) {
    row_ = row;
    shown_ = stored_[row];
    const auto isGone = [this](const FixedText<3>& id) { return CommendationsAmong(commendations_, {&id, 1}).empty(); };
    if (std::ranges::any_of(shown_.CommendationIDs, isGone))
      if (auto latest = GetCommendationDefs()) available_.Show(commendations_ = std::move(*latest));  // others add some
    changed_ = std::erase_if(shown_.CommendationIDs, isGone) && MayChangeActivities();
    showTies();
  }

  void showTies() {
    tied_.Show(CommendationsAmong(commendations_, shown_.CommendationIDs));
    List_SelectRow(tied_, -1);
    DlgItem_Redraw(availableList);
  }

  void toggle(const FixedText<3>& id) {
    if (!MayChangeActivities()) return Alert_ReadOnlyRights();
    if (!std::erase(shown_.CommendationIDs, id)) {
      if (shown_.CommendationIDs.size() >= MaxCommendations)
        return WarningBox("No more than 12 specials may be tied to an activity.");
      shown_.CommendationIDs.push_back(id);
    }
    changed_ = true;
    showTies();
  }

  bool save() {
    if (!changed_) return true;
    if (!SaveActivityTies(stored_[row_], shown_)) return false;
    stored_[row_] = shown_;
    changed_ = false;
    if (!shown_.ActivityID.empty()) return true;
    stored_.erase(stored_.begin() + row_);  // another user has deleted it
    activities_.Show(stored_);
    if (!stored_.empty()) show(0);
    return true;
  }

  DlgScope dialog_{form};
  std::vector<ActivityDef> stored_;
  std::vector<CommendationDef> commendations_;
  ActivityDef shown_;
  int row_ = 0;
  bool changed_ = false;
  RowList<ActivityDef> activities_{
      activityList,
      {{"ID", 7, Align::Left, [](const ActivityDef& activity) { return activity.ActivityID.str(); }},
       {"Name", 0, Align::Left, [](const ActivityDef& activity) { return activity.ActivityName.str(); }}}};
  ChoiceList<CommendationDef> tied_{tiedList, {{"Name", 0, Align::Left, nameOf}}};
  ChoiceList<CommendationDef> available_{
      availableList,
      {{"Tied", 5, Align::Center, [this](const CommendationDef& row) { return ChoiceMark(isTied(row)); }},
       {"ID", 6, Align::Left, idOf},
       {"Name", 0, Align::Left, nameOf}},
      [this](const CommendationDef& row) { return isTied(row); }};
};
}  // namespace
}  // namespace activities

void OpenActivitiesWindow() {
  if (!MayOpenActivities()) return;
  const std::optional<ActivityDefs> definitions = ActivityDefs::load();
  auto commendations = definitions ? GetCommendationDefs() : std::nullopt;
  if (!commendations) return;
  if (definitions->all().empty()) return WarningBox("No activities have been defined.");
  activities::TiesWindow(definitions->all(), std::move(*commendations)).run();
}
