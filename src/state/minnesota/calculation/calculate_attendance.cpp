#include "state/minnesota/calculation/calculate_attendance.h"

#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "reports/result_list.h"
#include "session/rights.h"
#include "session/school_data.h"
#include "session/session.h"
#include "state/minnesota/calculation/marss_calculation.h"
#include "state/minnesota/marss_values.h"
#include "students/student_values.h"

namespace marss {
namespace {
constexpr const char* title = "MARSS Calculate Attendance and Membership";

std::optional<std::vector<std::string>> calculateLocked() {
  enum Step { Reading, Calculating, Writing, StepCount };
  Progress progress(title, StepCount);
  const auto run = loadCurrentStudents(Rows::General | Rows::Attendance | Rows::Marss);
  if (!run) return {};
  progress.Set(Calculating);
  std::vector<std::string> log;
  ByStuRefNum<MarssStatusLine> changed;
  for (const RunStudent& student : run->students(Who::Building)) {
    const StudentSummaryRecord& summary = *student.summary;
    std::vector<MarssStatusLine> lines(student.lines.begin(), student.lines.end());
    UpdateFirstMarssStatusLine(summary, *student.general, *student.attendance, lines);
    const int building = BuildingIndexOfNumber(summary.DbBuildingNumber);
    if (!summary.IsLeftOutOfStateReports && building >= 0) {
      for (const std::string& finding : calculateLines(lines, *student.attendance, building)) {
        log.push_back(Fmt("Student %d  %s:", summary.StudentID, FormatStudentName_LastFirst(summary).c_str()));
        log.push_back("          " + finding);
      }
    }
    if (!std::ranges::equal(lines, student.lines)) changed.emplace(summary.StuRefNum, std::move(lines));
  }
  progress.Set(Writing);
  SqlErrorList errors;
  if (changed.empty() || SqlSucceeded(SqlWriteStudents_Marss(errors, changed))) return log;
  DisplaySqlError("IO Error. Error writing to MARSS file.", errors, SqlTextAlone);
  return {};
}
}  // namespace

std::optional<std::vector<std::string>> calculateAllStudents() {
  if (!MayChange(Right::StateReporting)) {
    Alert_ReadOnlyRights();
    return {};
  }
  if (!ReadSysInfoSchoolData() || !LoadSpecialAttAllGrades() || !EndOfYearDaysSet("MARSS->DATA->EDIT SCHOOL DATA"))
    return {};
  AllOrNothing calculating;
  auto log = LockAllMarssRecords() ? calculateLocked() : std::nullopt;
  return log && calculating.keep() ? log : std::nullopt;
}
}  // namespace marss

void CalcAttendanceMembershipDialog() {
  if (Alert_Question(Alert::YesNo, {"This option will recalculate marss information based upon student attendance.  "
                                    "Are you sure you want to proceed?"}) != Answer::Yes)
    return;
  auto log = marss::calculateAllStudents();
  if (!log) return;
  Sound_Beep();
  RunResultList({.title = marss::title,
                 .printedTitle = "  MARSS Calculate Attendance and Membership.",
                 .rows = std::move(*log),
                 .none = "All students were completed successfully.",
                 .pageRows = 54});
}
