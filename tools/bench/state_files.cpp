// The largest files of Iowa, Nebraska and Wisconsin, from the command to the question of where to save them. Each is
// measured in its own state's sample.
#include "bench.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "sql/names.h"
#include "state/iowa/iowa_commands.h"
#include "state/nebraska/files/nssrs_export.h"
#include "state/wisconsin/wisconsin_commands.h"
#include "user.h"

namespace {
// Presses the first of these buttons that the window has.
void press(std::initializer_list<const char*> buttons) {
  for (const char* text : buttons)
    for (QAbstractButton* button : Dlg_Front()->findChildren<QAbstractButton*>())
      if (button->text().remove('&') == text && !button->isChecked()) return button->click();
  std::abort();
}

std::function<void()> exporting(void (*command)(), const char* choice = "") {
  return [=] {
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    const BenchUser clerk([=] { press({choice, "OK", "Yes", "Continue", "During Year"}); });
    command();
  };
}

// Student summaries and the other columns together make up one reading of the table.
std::function<void()> reading(std::vector<const TableName*> tables) {
  return [=] {
    bareTables({&names::Students});
    for (const TableName* table : tables)
      bareLoop("SELECT * FROM " + SqlName(*table) + (table == &names::Attendance ? " WHERE AttendanceValue<>0" : ""));
  };
}

void addCases(std::vector<BenchCase>& cases) {
  using namespace names;
  if (StateSelector == Iowa)
    cases.push_back(
        {"state files: Iowa, Department of Education", exporting(CreateDeptOfEducationFile_IA),
         reading({&Contacts, &StuContactRef, &StuContactRefOther, &Attendance, &AttCodes, &ScheduleGrades,
                  &EnrollmentHistoryV3, &Removals, &StudentLunch, &Courses, &CourseSections, &TestScores})});
  if (StateSelector == Nebraska) {
    cases.push_back({"state files: Nebraska, snapshot",
                     exporting(RunNSSRSExportCommand_NE, "Student Snapshot Template"),
                     reading({&Contacts, &StuContactRef, &StuContactRefOther, &Attendance, &AttCodes, &StudentLunch})});
    cases.push_back({"state files: Nebraska, grades", exporting(RunNSSRSExportCommand_NE, "Student Grades Template"),
                     reading({&ScheduleGrades, &Courses, &CourseSections})});
  }
  if (StateSelector == Wisconsin) {
    cases.push_back({"state files: Wisconsin, courses and teachers", exporting(ExportCWCSCourseFileCommand_WI),
                     reading({&ScheduleGrades, &Courses, &CourseSections})});
    cases.push_back(
        {"state files: Wisconsin, students' courses", exporting(ExportCWCSStudentFileCommand_WI),
         reading({&Contacts, &StuContactRef, &StuContactRefOther, &ScheduleGrades, &Courses, &CourseSections})});
  }
}
}  // namespace

const BenchCases announced{addCases};
