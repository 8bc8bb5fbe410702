#pragma once
// The school days on which the open building's grading periods end. Periods that end at the same point of the year,
// such as Qtr 2 and Sem 1, share one of the eight numbers.
#include <optional>
#include <string>
#include <vector>

#include "session/terms.h"
#include "sql/tables/Sql_SysInfo.h"
#include "students/records/attendance_record.h"

bool ReadEndingDays(EndingDayNumbers&);  // false: the user has been told
// Merges in what others have changed since `stored`. If it fails, the user is told, and may still print.
void SaveEndingDays(EndingDayNumbers&, const EndingDayNumbers& stored);

std::uint8_t& EndingDayOfTerm(EndingDayNumbers&, TermType period);
int EndingDayOfTerm(const EndingDayNumbers&, TermType period);

std::vector<TermType> GradingPeriodsThrough(TermType period);  // for Qtr 3: Qtr 1, Qtr 2 and Qtr 3
bool EndingDaysArePlausible(const EndingDayNumbers&, TermType through);

struct AttendanceSpan {
  std::string heading;           // "Q2"
  std::optional<DayRange> days;  // none: its ending day, or one before it, was never entered
};
std::vector<AttendanceSpan> BuildAttendanceSpans(const EndingDayNumbers&, TermType through);
