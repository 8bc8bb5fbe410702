#include "activities/records/student_activities_window.h"

#include <set>

#include "activities/activity_rules.h"
#include "activities/records/record_grid.h"
#include "platform/alerts.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace activities {
namespace {
constexpr int form = 305, sizeSlot = 28, gradesWithoutAdults = 7800;
constexpr ItemId findField = 1101, gradeChoice = 2701, scrollBar = 2800;
constexpr ItemId nameLabel = 2501, gradeLabel = 2502, birthLabel = 2503, numberLabel = 2504;
using Record = StudentActivityRec;

std::string yearOf(const Record& record) { return SchoolYearText(record.Year); }

std::string storeGrade(Record& record, const std::string& typed) {
  if (!Str_IsDigits(Str_Trim(typed)) || Num_FromText(typed) > 12)
    return "Grade must be number between 0 and 12, inclusive.";
  record.Grade = typed;
  return "";
}

std::string storeYear(Record& record, const std::string& typed) {
  const std::optional<int> year = ParseSchoolYearText(typed);
  if (!year) return "Year must be entered in XX-YY format.  Must be within the last 5 years.";
  record.Year = static_cast<std::int16_t>(*year);
  return "";
}

class StudentActivitiesWindow {
 public:
  explicit StudentActivitiesWindow(Definitions& definitions)
      : activities_(definitions.activities),
        grid_(definitions,
              {Cell_Shown<Record>(activityColumn(30)),
               Cell_Text<Record>({"Grade", 6, Align::Right, GradeOf}, 2, storeGrade),
               Cell_Text<Record>({"Year", 7, Align::Left, yearOf}, 5, storeYear)},
              [this](StudentActivities& records) { SortStudentActivities(records, activities_); }),
        students_({.leave = [this] { return leave(); },
                   .preview = [](int student) { showHead(MemoryList[student]); },
                   .show = [this](int student) { return show(student); }},
                  gradeChoice, gradesWithoutAdults, findField, scrollBar) {
    available_.Show(activities_.all());
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(findField);
    do grid_.enableButtons();
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const std::optional<ActivityDef> chosen = available_.Chosen(hit);
    if (!grid_.accept(hit)) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (hit == OK) return leave() ? Then::Close : Then::Stay;
    if (hit == PrintButton) PrintStudentActivities();
    if (chosen) grid_.add({student().StuRefNum, CurrentSchoolYear, chosen->ActivityID, GradeCodeText(student().Grade)});
    if (hit == SaveButton && save()) {
      DlgItem_SelectText(findField);
      if (!show(shown_)) return Then::Close;
    }
    return Then::Stay;
  }

  ListColumn<Record> activityColumn(int width) const {
    return {"Activity", width, Align::Left,
            [this](const Record& record) { return activities_.nameOf(record.ActivityID); }};
  }
  const StudentSummaryRecord& student() const { return MemoryList[shown_]; }

  static void showHead(const StudentSummaryRecord& student) {
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(student));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(student.Grade));
    DlgItem_SetTextNoFocus(birthLabel, BirthDateAndAgeText(student));
  }

  bool show(int recordNumber) {
    shown_ = recordNumber;
    showHead(student());
    std::optional<StudentActivities> records = ReadStudentActivities(student().StuRefNum);
    if (records) grid_.show(std::move(*records));
    if (available_.Rows() != activities_.all()) available_.Show(activities_.all());
    return records.has_value();
  }

  bool leave() {
    const std::string name = FormatStudentName_LastFirst(student());
    return grid_.accept(scrollBar) &&
           AskSaveChanges(grid_.changed(), [this] { return save(); }, {.whose = name}) != Leaving::Stay;
  }

  bool save() {
    std::set<std::pair<FixedText<4>, int>> years;
    for (const Record& record : grid_.records()) {
      const bool isTwice = !years.emplace(record.ActivityID, record.Year).second;
      if (!isTwice && activities_.inYear(record.ActivityID, record.Year)) continue;
      WarningBox(Fmt(isTwice ? "%s is there twice for school year %s.  Change the year of one, or delete it."
                             : "Activity %s is not active for school year %s.",
                     activities_.nameOf(record.ActivityID).c_str(), yearOf(record).c_str()));
      return false;
    }
    StudentActivities records = grid_.records();
    return SaveStudentActivities(student().StuRefNum, grid_.stored(), records);
  }

  void PrintStudentActivities() const {
    const ReportLine who{{Fmt("Student #: %d", student().StudentID)},
                         {"Name: " + FormatStudentName_LastFirst(student()), 20},
                         {"Grade: " + GradeCodeText(student().Grade), 62},
                         {"Birth Date (Age): " + BirthDateAndAgeText(student()), 74}};
    grid_.preview({activityColumn(35), {"Grade", 6, Align::Right, GradeOf}, {"Year", 7, Align::Center, yearOf}},
                  {.name = "Student Activities", .titles = {who, ReportRule::Black}, .none = "No activities"});
  }

  DlgScope dialog_{form};
  const ActivityDefs& activities_;
  RecordGrid grid_;
  ChoiceList<ActivityDef> available_{
      SourceList, {{"Name", 0, Align::Left, [](const ActivityDef& row) { return row.ActivityName.str(); }}}};
  StudentNavigator students_;
  int shown_ = 0;
};
}  // namespace
}  // namespace activities

void EditStudentActivities() {
  if (!MayOpenActivities()) return;
  if (auto definitions = activities::Definitions::load()) activities::StudentActivitiesWindow(*definitions).run();
}
