#include "activities/records/record_grid.h"

#include <algorithm>

#include "activities/activity_rules.h"
#include "platform/alerts.h"
#include "session/read_only.h"

namespace activities {
namespace {
constexpr ItemId recordList = 2601, commendationList = 2603, readOnlyLabel = 2702;
using Record = StudentActivityRec;

std::string commentOf(const Record& record) { return record.Comment.str(); }

std::vector<EditColumn<Record>> withComment(std::vector<EditColumn<Record>> columns) {
  const auto store = [](Record& record, const std::string& typed) {
    record.Comment = typed;
    return "";
  };
  columns.push_back(Cell_Text<Record>({"Comment", 0, Align::Left, commentOf}, decltype(Record::Comment)::Max, store));
  return columns;
}

std::string toDelete(const Record& record, const Definitions& definitions) {
  return "the record of " + RosterNameOf(record) + " in " + definitions.activities.nameOf(record.ActivityID) + ", " +
         SchoolYearText(record.Year) + (record.CommendationIDs.empty() ? "" : " and its commendations");
}
}  // namespace

std::string GradeOf(const Record& record) { return record.Grade.str(); }

std::optional<Definitions> Definitions::load() {
  std::optional<ActivityDefs> activities = ActivityDefs::load();
  auto commendations = activities ? GetCommendationDefs() : std::nullopt;
  if (!commendations) return {};
  return Definitions{std::move(*activities), std::move(*commendations)};
}

RecordGrid::RecordGrid(Definitions& definitions, std::vector<EditColumn<Record>> columns, Order order)
    : definitions_(definitions),
      order_(std::move(order)),
      commentColumn_(static_cast<int>(columns.size())),
      list_(recordList, withComment(std::move(columns))),
      commendations_(
          commendationList,
          {{"Earned", 8, Align::Center, [this](const CommendationDef& row) { return ChoiceMark(isEarned(row)); }},
           {"Name", 0, Align::Left, [](const CommendationDef& row) { return row.CommendationName.str(); }}},
          [this](const CommendationDef& row) { return isEarned(row); }) {
  list_.readOnly = !MayChangeActivities();
  list_.returnEnds = true;
  ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Activities, "activities"));
}

void RecordGrid::show(StudentActivities records) {
  stored_ = records;
  const auto dropInvalid = [&] {
    return DropInvalidActivities(records, definitions_.activities, definitions_.commendations);
  };
  std::vector<std::string> invalid = dropInvalid();
  if (std::optional<Definitions> latest = invalid.empty() ? std::nullopt : Definitions::load()) {
    definitions_ = std::move(*latest);  // another user may have added it
    records = stored_;
    invalid = dropInvalid();
  }
  order_(records);
  list_.Show(std::move(records));
  List_ScrollToTop(list_);
  select(-1);
  list_.changed = !invalid.empty() && !list_.readOnly;
  for (const std::string& message : invalid) WarningBox(message);
}

bool RecordGrid::accept(ItemId hit) {
  const int before = list_.selected;
  const bool accepted = list_.Accept(hit);
  if (list_.selected != before) showCommendations();
  if (!accepted || list_.readOnly || list_.selected < 0) return accepted;
  if (const auto chosen = commendations_.Chosen(hit)) toggle(chosen->CommendationID);
  if (hit == DeleteButton &&
      Alert_Question(Alert::Delete, {toDelete(list_.rows[list_.selected], definitions_)}) == Answer::Yes) {
    const int place = list_.selected;
    list_.rows.erase(list_.rows.begin() + place);
    list_.Show(std::move(list_.rows));
    list_.changed = true;
    select(std::min(place, List_CountRows(list_) - 1));
  }
  return true;
}

void RecordGrid::add(const Record& record) {
  if (list_.readOnly) return Alert_ReadOnlyRights();
  const auto isSame = [&](const Record& other) {
    return other.StuRefNum == record.StuRefNum && other.ActivityID == record.ActivityID && other.Year == record.Year;
  };
  if (std::ranges::none_of(list_.rows, isSame)) {
    list_.rows.push_back(record);
    order_(list_.rows);
    list_.Show(std::move(list_.rows));
    list_.changed = true;
  }
  select(static_cast<int>(std::ranges::find_if(list_.rows, isSame) - list_.rows.begin()));
}

void RecordGrid::enableButtons() const {
  DlgItem_Enable(SaveButton, list_.changed);
  DlgItem_Enable(DeleteButton, list_.selected >= 0 && !list_.readOnly);
}

void RecordGrid::select(int row) {
  list_.selected = row;
  List_SelectCell(list_, {row, row < 0 ? -1 : commentColumn_});
  showCommendations();
}

void RecordGrid::showCommendations() {
  const ActivityDef* activity =
      list_.selected < 0 ? nullptr : definitions_.activities.find(list_.rows[list_.selected].ActivityID);
  commendations_.Show(activity ? CommendationsAmong(definitions_.commendations, activity->CommendationIDs)
                               : std::vector<CommendationDef>());
  List_SelectRow(commendations_, -1);
  DlgItem_Enable(commendationList, activity);
}

bool RecordGrid::isEarned(const CommendationDef& commendation) const {
  return list_.selected >= 0 && list_.selected < std::ssize(list_.rows) &&
         std::ranges::count(list_.rows[list_.selected].CommendationIDs, commendation.CommendationID);
}

void RecordGrid::toggle(const FixedText<3>& id) {
  std::vector<FixedText<3>>& earned = list_.rows[list_.selected].CommendationIDs;
  if (!std::erase(earned, id)) {
    if (earned.size() >= MaxCommendations) return WarningBox("Specials are full for this student activity record.");
    earned.push_back(id);
  }
  list_.changed = true;
  DlgItem_Redraw(commendationList);
}

void RecordGrid::preview(std::vector<ListColumn<Record>> columns, ReportDescription description) const {
  constexpr int indent = 3;
  columns.push_back({"Comment", 46, Align::Left, commentOf});
  TableReport<Record> report(std::move(columns), std::move(description));
  for (const Record& record : list_.rows) {
    report.together([&] {
      report.add(record);
      for (const CommendationDef& earned : CommendationsAmong(definitions_.commendations, record.CommendationIDs))
        report.line({earned.CommendationName.str(), indent});
    });
    report.gap(0.25);
  }
  report.preview();
}
}  // namespace activities
