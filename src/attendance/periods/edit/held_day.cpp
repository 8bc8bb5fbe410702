#include "attendance/periods/edit/held_day.h"

#include "attendance/daily/code_lists.h"
#include "attendance/kept_dates.h"
#include "platform/alerts.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "students/records/student_records.h"
#include "students/student_values.h"

namespace periods {
namespace {
PeriodAttendanceRow joinedRow(const PeriodAttendanceRow& latest, const PeriodAttendanceRow& shown,
                              const PeriodAttendanceRow& typed, Overlap& both) {
  const auto period = [](auto& of, std::size_t n) { return std::tie(of.Attend[n], of.Reason[n]); };
  PeriodAttendanceRow joined = typed;
  for (std::size_t n = 0; n < joined.Attend.size(); ++n)
    period(joined, n) = JoinValue(period(latest, n), period(shown, n), period(typed, n), both);
  return joined;
}
}  // namespace

bool mayChangePeriods() { return MayChange(Right::PeriodAttendance); }

HeldDay::~HeldDay() { ReleaseRows(); }

HeldDay::State HeldDay::read(StudentDay which) {
  which_ = which;
  hold();
  shown_ = row();
  return state_;
}

HeldDay::State HeldDay::look(StudentDay which) {
  read(which);
  release();
  return state_;
}

void HeldDay::release() {
  if (state_ != Locked) return;
  ReleaseRows();
  state_ = Free;
}

bool HeldDay::save(const PeriodAttendanceRow& row, const SchoolCalendar& calendar) {
  if ((state_ != Locked || !RowsStillLocked()) && hold() != Locked) {
    if (state_ != Failed) WarningBox(whyBusy("Cannot edit attendance."));
    return false;
  }
  if (!KeepsDates(calendar, {which_.day})) return false;
  if (store(row, whoSetsTheDay(row, calendar), calendar)) return true;
  hold();  // without the day
  return false;
}

std::string HeldDay::whyBusy(const char* what) const {
  return "Student's attendance record is busy or locked. " + std::string(what) + "\n\n" +
         HeldText({names::Attendance, which_.recordNumber, "this student"}) + ".";
}

PeriodAttendanceRow HeldDay::row() const { return marks_.rowOf(StuRefNumOf(which_.recordNumber)); }

// A parent has called, the office has entered the day, and one period is corrected here: that alone ends no absence.
PeriodDay::From HeldDay::whoSetsTheDay(const PeriodAttendanceRow& row, const SchoolCalendar& calendar) const {
  const std::uint8_t stored = daily_.AttendanceValue[which_.day - 1];
  PeriodDay marks = marks_;
  marks.put(row, PeriodDay::From::Teacher, stored, calendar);
  if (!marks.leftAlone().contains(row.StuRefNum)) return PeriodDay::From::Office;
  if (!MayChange(Right::Attendance)) return PeriodDay::From::Teacher;
  const std::string question =
      Fmt("The office has entered \"%s\" for %s on day # %d.  By the class periods it would be \"%s\".\n\nReplace it?",
          attendance::halvesText(halvesOf(stored)).c_str(),
          FormatStudentName_LastFirstM(MemoryList[which_.recordNumber]).c_str(), which_.day,
          attendance::halvesText(marks.madeOf(row.StuRefNum)).c_str());
  const bool replaces = Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
  return replaces ? PeriodDay::From::Office : PeriodDay::From::Teacher;
}

bool HeldDay::store(const PeriodAttendanceRow& typed, PeriodDay::From from, const SchoolCalendar& calendar) const {
  PeriodDay latest;
  const Access day = latest.read(which_.day, true);
  if (day == Access::ReadOnly)
    TellHeld("The Attendance record for this day is busy or locked. Cannot edit attendance.",
             {names::PeriodAttendance, AllRecords, "the period attendance"});
  if (day != Access::Locked) return false;
  const PeriodAttendanceRow stored = latest.rowOf(typed.StuRefNum);
  const auto join = [&](Overlap& both) { return joinedRow(stored, shown_, typed, both); };
  const PeriodAttendanceRow row = JoinOrAsk(join, "this student's periods");
  if (row != stored)  // a student who was only looked up keeps the day that the office has set
    latest.put(row, from, daily_.AttendanceValue[which_.day - 1], calendar);
  SqlErrorList e;
  if (SqlSucceeded(RefuseGoneStudent(e, row.StuRefNum)) && SqlSucceeded(latest.write(e))) return CommitEdits();
  DisplaySqlError("There was a problem updating the period attendance information.", e);
  return false;
}

HeldDay::State HeldDay::hold() {
  ReleaseRows();
  const NoLockWait whetherOthersHoldHim;
  const Access student = ReadAttendanceRecord(which_.recordNumber, mayChangePeriods(), daily_);
  const Access day = student == Access::Failed ? student : marks_.read(which_.day, false);
  if (day == Access::Failed) ReleaseRows();
  state_ = day == Access::Failed       ? Failed
           : student == Access::Locked ? Locked
           : mayChangePeriods()        ? StudentBusy
                                       : NoRight;
  return state_;
}
}  // namespace periods
