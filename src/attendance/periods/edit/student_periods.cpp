#include "attendance/periods/edit/student_periods.h"

#include "attendance/daily/code_lists.h"
#include "platform/alerts.h"
#include "session/student_index.h"
#include "students/records/student_records.h"
#include "students/student_values.h"

namespace periods {
namespace {
// All students share the day's lock. The students' attendance is locked before it.
Rc lock(SqlErrorList& e, StudentDay which) {
  std::map<std::uint32_t, std::uint8_t> codes{{StuRefNumOf(which.recordNumber), 0}};
  const Rc rc = SqlLockDay_Attendance(e, static_cast<std::int16_t>(which.day), codes);
  return SqlSucceeded(rc) ? PeriodDay().fetch(e, which.day, true) : rc;
}

std::optional<StudentPeriods> read(StudentDay which, PeriodDay& marks, bool lock) {
  const std::uint32_t student = StuRefNumOf(which.recordNumber);
  std::map<std::uint32_t, std::uint8_t> codes;
  SqlErrorList e;
  Rc rc = SqlFetchDay_Attendance(e, static_cast<std::int16_t>(which.day), std::array{std::int64_t{student}}, codes);
  if (SqlSucceeded(rc)) rc = marks.fetch(e, which.day, lock);
  if (!SqlSucceededOrTold(rc, e, "")) return {};
  return StudentPeriods{PeriodEdit(marks.rowOf(student)), codes[student]};
}

bool write(const StudentPeriods& now, const StudentPeriods& latest, PeriodDay& marks, const SchoolCalendar& calendar) {
  const PeriodAttendanceRow row = now.marks.row();
  marks.put(row, now.code == latest.code ? PeriodDay::From::Teacher : PeriodDay::From::Office, latest.code, calendar);
  SqlErrorList e;
  Rc rc = RefuseGoneStudent(e, row.StuRefNum);
  if (SqlSucceeded(rc)) rc = marks.write(e);
  return SqlSucceededOrTold(rc, e, "");
}

StudentPeriods join(const StudentPeriods& latest, const StudentPeriods& stored, const StudentPeriods& now,
                    Overlap& both) {
  const PeriodAttendanceRow theirs = latest.marks.row(), former = stored.marks.row(), mine = now.marks.row();
  const auto period = [](auto& of, std::size_t n) { return std::tie(of.Attend[n], of.Reason[n]); };
  PeriodAttendanceRow joined = theirs;
  for (std::size_t n = 0; n < joined.Attend.size(); ++n)
    period(joined, n) = JoinValue(period(theirs, n), period(former, n), period(mine, n), both);
  return {PeriodEdit(joined), JoinValue(latest.code, stored.code, now.code, both)};
}
}  // namespace

Draft<StudentPeriods>::Kind kindOf(StudentDay which, PeriodDay& marks, const SchoolCalendar& calendar) {
  return {.what = "this student",
          .right = Right::PeriodAttendance,
          .tables = {&names::PeriodAttendance},
          .key = which.recordNumber,
          .row = [=](SqlErrorList& e) { return lock(e, which); },
          .read = [=, &marks](bool locked) { return read(which, marks, locked); },
          .write = [&marks, &calendar](auto& now, auto& latest) { return write(now, latest, marks, calendar); },
          .join = join};
}

// Correcting one period does not by itself end an absence that the office has entered: the user is asked.
std::uint8_t chosenCode(StudentDay which, const StudentPeriods& stored, const PeriodEdit& now, PeriodDay marks,
                        const SchoolCalendar& calendar) {
  const PeriodAttendanceRow row = now.row();
  marks.put(row, PeriodDay::From::Teacher, stored.code, calendar);
  if (!marks.leftAlone().contains(row.StuRefNum) || !MayChange(Right::Attendance)) return stored.code;
  const Halves made = marks.madeOf(row.StuRefNum);
  const std::string question =
      Fmt("The office has entered \"%s\" for %s on day # %d.  The class periods add up to \"%s\".",
          attendance::halvesText(halvesOf(stored.code)).c_str(),
          FormatStudentName_LastFirstM(MemoryList[which.recordNumber]).c_str(), which.day,
          attendance::halvesText(made).c_str());
  return Alert_Question(Alert::ReplaceOfficeCode, {question}) == Answer::Yes ? ComposeAttDayCode(made, stored.code)
                                                                             : stored.code;
}
}  // namespace periods
