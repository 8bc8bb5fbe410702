#include "activities/records/rosters_window.h"

#include <algorithm>

#include "activities/name_picker.h"
#include "activities/records/record_grid.h"
#include "platform/alerts.h"
#include "platform/popups.h"
#include "reports/file_layout.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace activities {
namespace {
constexpr int form = 303, sizeSlot = 29, gradeChoices = 7800;
constexpr ItemId selectButton = 1064, gradeChoice = 2701, activityLabel = 2703, advisorLabel = 2501,
                 physicalLabel = 2502, permissionLabel = 2503;
using Record = StudentActivityRec;

std::string birthOf(const Record& record) {
  const int found = MemList_FindStudent(record.StuRefNum);
  const StudentSummaryRecord& student = MemoryList[found];
  return found ? Fmt("%2d/%02d/%d", student.BirthMonth, student.BirthDate, student.BirthYear) : "";
}

class RostersWindow {
 public:
  RostersWindow(Definitions& definitions, FixedText<4>& activityID)
      : activities_(definitions.activities),
        activityID_(activityID),
        grid_(definitions,
              {Cell_Shown<Record>({"Student", 30, Align::Left, RosterNameOf}),
               Cell_Shown<Record>({"Grade", 6, Align::Right, GradeOf})},
              SortRoster) {}

  void run() {
    listGrade();
    if (load() == Then::Close) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do grid_.enableButtons();
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const std::optional<int> chosen = students_.Chosen(hit);
    if (!grid_.accept(hit)) return Then::Stay;
    if (hit == OK) return leave() ? Then::Close : Then::Stay;
    if (hit == SaveButton && save()) return load();
    if (hit == DeleteButton) DlgItem_SelectText(SourceList);  // otherwise the next name would be a comment
    if (hit == PrintButton) PrintActivityRoster();
    if (chosen)
      grid_.add({StuRefNumOf(*chosen), CurrentSchoolYear, activityID_, std::to_string(MemoryList[*chosen].Grade)});
    if (hit == gradeChoice) {
      StudentGradeChoice = PopupItemToGrade(Popup_Track(gradeChoice, GradeToPopupItem(StudentGradeChoice)));
      listGrade();
    }
    if (hit != selectButton) return Then::Stay;
    const std::optional<ActivityDef> other = SelectActivityDialog(activities_.active());
    if (!other || !leave()) return Then::Stay;
    activityID_ = other->ActivityID;
    return load();
  }

  ActivityYearDef year() const {  // empty if another user has ended the activity
    const ActivityYearDef* found = activities_.inYear(activityID_, CurrentSchoolYear);
    return found ? *found : ActivityYearDef();
  }
  bool save() const {
    StudentActivities records = grid_.records();
    return SaveActivityRoster(activityID_, grid_.stored(), records);
  }
  bool leave() const {
    return AskSaveChanges(grid_.changed(), [this] { return save(); }) != Leaving::Stay;
  }

  void listGrade() {
    students_.Show(StudentsOfGradeChoice());
    Popup_Show(gradeChoice, gradeChoices, GradeToPopupItem(StudentGradeChoice));
    List_SelectRow(students_, -1);
  }

  // Closes the window after a failure: otherwise an empty list could be saved over the roster.
  Then load() {
    DlgItem_SetTextNoFocus(activityLabel, activities_.nameOf(activityID_));
    DlgItem_SetTextNoFocus(advisorLabel, year().Advisor);
    DlgItem_SetTextNoFocus(physicalLabel, Date_ToText(year().PhysicalDate, true));
    DlgItem_SetTextNoFocus(permissionLabel, Date_ToText(year().ParentPermDate, true));
    std::optional<StudentActivities> records = ReadActivityYearRoster(activityID_);
    if (!records) return Then::Close;
    grid_.show(std::move(*records));
    if (std::ranges::count(grid_.records(), "", RosterNameOf))
      WarningBox("Unable to find stuRecNum for a student activity record.");
    DlgItem_SelectText(SourceList);  // where the next name is typed
    return Then::Stay;
  }

  void writeFile() const {
    const std::optional<fs::path> path = AskOutputFile("Student_Rosters", "Save Text file as:");
    if (!path) return;
    FileWriter file(Join::TabAfterEach, "\r");
    file.add({"Activity Name:", "Coach/Advisor:", "Student Name:", "Birth:", "Grade:", "Comment:"});
    for (const Record& record : grid_.records())
      file.add({activities_.nameOf(activityID_), year().Advisor.str(), RosterNameOf(record), birthOf(record),
                GradeOf(record), record.Comment.str()});
    file.save(*path, IoErrorCreatingTextFile);
  }

  void PrintActivityRoster() const {
    constexpr int second = 48, third = 72;
    grid_.preview({{"Student", 42, Align::Left, RosterNameOf}, {"Grade", 6, Align::Center, GradeOf}},
                  {.name = "Activity Roster",
                   .titles = {{{"Activity Name: " + activities_.nameOf(activityID_), 0},
                               {"Coach/Advisor: " + year().Advisor.str(), second}},
                              {{"Physical Date: " + Date_ToText(year().PhysicalDate, true), second},
                               {"Parent Permission Date: " + Date_ToText(year().ParentPermDate, true), third}},
                              ReportRule::Black},
                   .none = "No students",
                   .textFile = [this] { writeFile(); }});
  }

  DlgScope dialog_{form};
  const ActivityDefs& activities_;
  FixedText<4>& activityID_;
  RecordGrid grid_;
  ChoiceList<int> students_{
      SourceList,
      {{"Name", 0, Align::Left, [](int student) { return FormatStudentName_LastFirstM(MemoryList[student]); }},
       {"#", 7, Align::Right, [](int student) { return std::to_string(MemoryList[student].StudentID); }}}};
};
}  // namespace
}  // namespace activities

void EditActivityRosters() {
  static FixedText<4> activityID;  // kept from one opening to the next
  if (!MayOpenActivities()) return;
  auto definitions = activities::Definitions::load();
  if (!definitions || !CheckSomeActivityIsActive(definitions->activities)) return;
  const std::vector<ActivityDef>& active = definitions->activities.active();
  if (!std::ranges::count(active, activityID, &ActivityDef::ActivityID)) activityID = active.front().ActivityID;
  activities::RostersWindow(*definitions, activityID).run();
}
