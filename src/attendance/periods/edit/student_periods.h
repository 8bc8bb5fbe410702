#pragma once
// Window: one student's periods of a day, as a window edits them.
#include "attendance/periods/edit/period_edit.h"
#include "attendance/periods/period_day.h"
#include "session/draft.h"
#include "session/school_calendar.h"

namespace periods {
struct StudentDay {
  int recordNumber, day;
  bool operator==(const StudentDay&) const = default;
};

struct StudentPeriods {
  PeriodEdit marks{};
  std::uint8_t code = 0;  // the day's, which follows from them
  bool operator==(const StudentPeriods&) const = default;
};

// `marks`: all students' marks of the day, as they were read last.
Draft<StudentPeriods>::Kind kindOf(StudentDay, PeriodDay& marks, const SchoolCalendar&);
// Asks before a save, if the office has entered the day. `marks` are those of Draft::open.
std::uint8_t chosenCode(StudentDay, const StudentPeriods& stored, const PeriodEdit& now, PeriodDay marks,
                        const SchoolCalendar&);
}  // namespace periods
