#pragma once
// Window: what Edit Student Activities and Edit Activity Rosters both have: records whose cells are edited in place,
// and the commendations of the selected one.
#include "activities/activity_data.h"
#include "platform/choice_list.h"
#include "platform/edit_list.h"
#include "reports/table_report.h"

namespace activities {
constexpr ItemId SourceList = 2602, DeleteButton = 1061, PrintButton = 1062, SaveButton = 1063;

struct Definitions {  // as a window has read them; it reads them again if a record refers to something unknown
  static std::optional<Definitions> load();
  ActivityDefs activities;
  std::vector<CommendationDef> commendations;
};

class RecordGrid {
 public:
  using Order = std::function<void(StudentActivities&)>;
  // The comment follows the columns.
  RecordGrid(Definitions&, std::vector<EditColumn<StudentActivityRec>>, Order);

  void show(StudentActivities);         // as stored; tells the user which are no longer valid, and leaves them out
  bool accept(ItemId hit);              // once for each hit. False: a cell was refused
  void add(const StudentActivityRec&);  // refused if the user can only read
  void enableButtons() const;

  const StudentActivities& records() const { return list_.rows; }
  const StudentActivities& stored() const { return stored_; }  // as they were shown first
  bool changed() const { return list_.changed; }

  // Each record with its commendations below it. The comment follows the columns.
  void preview(std::vector<ListColumn<StudentActivityRec>>, ReportDescription) const;

 private:
  void select(int row);
  void showCommendations();
  void toggle(const FixedText<3>& id);
  bool isEarned(const CommendationDef&) const;

  Definitions& definitions_;
  Order order_;
  StudentActivities stored_;
  int commentColumn_;
  EditList<StudentActivityRec> list_;
  ChoiceList<CommendationDef> commendations_;
};

std::string GradeOf(const StudentActivityRec&);
}  // namespace activities
