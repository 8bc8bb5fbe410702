#include "attendance/periods/posting/mass_assign.h"

#include "attendance/day_fields.h"
#include "attendance/kept_dates.h"
#include "attendance/periods/period_day.h"
#include "attendance/periods/posting/period_posting.h"
#include "attendance/periods/reason_texts.h"
#include "attendance/reasons_cutoffs.h"
#include "attendance/whole_year.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "students/named_students.h"

namespace periods {
namespace {
constexpr int EveryGrade = -1, LastGrade = 12;

struct Assignment {
  int day, grade = EveryGrade;
  Mark mark = Pres;
  std::uint8_t reason = 0;
  bool operator==(const Assignment&) const = default;
};

std::optional<Assignment> MassAssignAttendanceDialog(const SchoolCalendar& calendar) {
  const DlgScope dialog(417);
  std::vector<std::string> grades{"All"};
  for (int grade = 0; grade <= LastGrade; ++grade) grades.push_back(std::to_string(grade));
  Assignment assignment{.day = calendar.today()};
  Fields<Assignment> fields(
      {Field_Choice(2701, &Assignment::grade, grades, EveryGrade),
       Field_Day(1101, 2501, &Assignment::day, calendar, assignment.day, Weekday::Whole),
       Field_Choice(2702, &Assignment::mark,
                    {"Present", "Absent Excused", "Absent Unexcused", "Tardy Excused", "Tardy Unexcused"}, Pres),
       Field_Choice(2703, &Assignment::reason, reasonChoices(), 0)});
  fields.Show(assignment);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (fields.Accept(hit, assignment) && hit == OK) return assignment;
  }
}

// The students for whom the day had no room. None: it failed, and the user knows.
std::optional<std::vector<int>> MassAssignAttendance(const Assignment& a, const SchoolCalendar& calendar) {
  constexpr int steps = 3;
  Progress progress("Making a backup of the attendance...", steps);
  BackupAttendanceTable();
  BackupPeriodAttendanceTable();
  progress.Set(steps - 1, "Assigning the attendance...");
  AllOrNothing assigning;
  std::vector<AttendanceRec> daily;
  PeriodDay marks;
  const auto lock = [&](SqlErrorList& e) {
    const Rc rc = SqlLockAllRows(e, names::Attendance);
    return SqlSucceeded(rc) ? marks.fetch(e, a.day, true) : rc;
  };
  if (!SqlWaitForStudents(names::Attendance, "", lock, Fmt("Waiting to lock the Attendance for day #%d.", a.day),
                          "Error reading period attendance record.") ||
      !RefreshMemoryList() || !InMem_InitAttendanceMem(daily))
    return {};
  std::vector<int> leftOut;
  for (int recordNumber = 1; recordNumber < std::ssize(MemoryList); ++recordNumber) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    if (!IsActiveGradeStudentInBuilding(student) || !student.IsMember ||
        (a.grade != EveryGrade && student.Grade != a.grade) ||
        !isMemberDay(daily[recordNumber].AttendanceValue[a.day - 1]))
      continue;
    if (!leftOut.empty() || (a.mark != Pres && !marks.hasRoomFor(student.StuRefNum))) {
      leftOut.push_back(recordNumber);
      continue;
    }
    PeriodAttendanceRow row = marks.rowOf(student.StuRefNum);
    std::fill_n(row.Attend.begin(), LastPeriodNumber + 1, attendByteOf(a.mark));
    std::fill_n(row.Reason.begin(), LastPeriodNumber + 1, a.reason);
    marks.put(row, PeriodDay::From::Office, daily[recordNumber].AttendanceValue[a.day - 1], calendar);
  }
  SqlErrorList e;
  if (SqlSucceeded(marks.write(e)) && SqlSucceeded(assigning.commit(e))) return leftOut;
  DisplaySqlError("There was a problem updating the period attendance information.", e);
  return {};
}
}  // namespace
}  // namespace periods

void MassAssignAttendanceCommand() {
  using namespace periods;
  if (!MayChange(Right::PeriodAttendance)) return Alert_ReadOnlyRights();
  const auto calendar = ReadReasonsAndCutoffs() ? SchoolCalendar::load() : std::nullopt;
  const auto assignment = calendar ? MassAssignAttendanceDialog(*calendar) : std::nullopt;
  if (!assignment || !KeepsDates(*calendar, {assignment->day})) return;
  const std::optional<std::vector<int>> leftOut = MassAssignAttendance(*assignment, *calendar);
  if (!leftOut) return;
  if (!leftOut->empty())
    WarningBox(Fmt("%s  Students left as they were:\n\n", NoMoreRoomText) + NamesOfStudents(*leftOut));
  WarningBox("Period Attendance was successfully updated.");
}
