#include "activities/records/student_activities_window.h"

#include <set>

#include "activities/activity_rules.h"
#include "activities/records/record_grid.h"
#include "platform/alerts.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace activities {
namespace {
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

class StudentActivitiesWindow : public StudentFrame {
 public:
  explicit StudentActivitiesWindow(Definitions& definitions)
      : StudentFrame({.id = 305, .sizeSlot = 28}),
        activities_(definitions.activities),
        grid_(definitions,
              {Cell_Shown<Record>(activityColumn(30)),
               Cell_Text<Record>({"Grade", 6, Align::Right, GradeOf}, 2, storeGrade),
               Cell_Text<Record>({"Year", 7, Align::Left, yearOf}, 5, storeYear)},
              [this](StudentActivities& records) { SortStudentActivities(records, activities_); }) {
    available_.Show(activities_.all());
  }

 private:
  bool accept(ItemId hit) override {
    chosen_ = available_.Chosen(hit);
    return grid_.accept(hit);
  }

  Then handle(ItemId hit) override {
    if (hit == PrintButton) PrintStudentActivities();
    if (chosen_)
      grid_.add({student().StuRefNum, CurrentSchoolYear, chosen_->ActivityID, GradeCodeText(student().Grade)});
    if (chosen_ || hit == DeleteButton) DlgItem_SelectText(find);  // for the next student, also by Page Down
    return Then::Stay;
  }

  void showMore() override { grid_.enableButtons(); }

  ListColumn<Record> activityColumn(int width) const {
    return {"Activity", width, Align::Left,
            [this](const Record& record) { return activities_.nameOf(record.ActivityID); }};
  }

  bool show() override {
    std::optional<StudentActivities> records = ReadStudentActivities(student().StuRefNum);
    if (records) grid_.show(std::move(*records));
    if (available_.Rows() != activities_.all()) available_.Show(activities_.all());
    return records.has_value();
  }

  bool changed() const override { return grid_.changed(); }
  bool save() override {
    std::set<std::pair<FixedText<4>, int>> years;
    for (const Record& record : grid_.records()) {
      const bool isTwice = !years.emplace(record.ActivityID, record.Year).second;
      if (!isTwice && activities_.inYear(record.ActivityID, record.Year)) continue;
      WarningBox(Fmt(isTwice ? "%s is listed twice for school year %s.  Change the year of one, or delete one."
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

  const ActivityDefs& activities_;
  RecordGrid grid_;
  ChoiceList<ActivityDef> available_{
      SourceList, {{"Name", 0, Align::Left, [](const ActivityDef& row) { return row.ActivityName.str(); }}}};
  std::optional<ActivityDef> chosen_;  // by the last hit
};
}  // namespace
}  // namespace activities

void EditStudentActivities() {
  if (!MayOpenActivities()) return;
  if (auto definitions = activities::Definitions::load()) activities::StudentActivitiesWindow(*definitions).run();
}
