#pragma once
// What several of the daily attendance reports have in common.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "attendance/attendance_tally.h"
#include "session/school_calendar.h"
#include "students/runs/student_run.h"

namespace attendance {

// Also loads the special days, which every report needs. None: the user has been told.
std::optional<SchoolCalendar> loadCalendar();

std::string dayText(const SchoolCalendar&, int dayNumber);   // "Tue 09/05/17"
std::string dateText(const SchoolCalendar&, int dayNumber);  // "09/05/17"
std::string daysText(const SchoolCalendar&, DayRange);       // "Day # 1  Tue 09/05/17  through day # ..."
std::string codesText(const std::optional<CodeRanges>&);     // empty: all codes
std::string gradeLabel(int gradeRow);                        // "KG", " 1"
std::string gradeLabel(const StudentSummaryRecord&);
inline bool isInAttendance(const StudentSummaryRecord& student) { return !student.IsLeftOutOfAttendance; }

// A member's day with a stored code other than present. A special day may have cleared its marks.
struct ListedDay {
  enum Place { TardyAm, TardyPm, AbsentAm, AbsentPm };
  enum Excuse { None, Excused, Unexcused };
  int number;
  std::array<std::uint8_t, 4> marks;  // an Excuse for each Place
  double daysAbsent;
  int tardies;

  std::string markText(Place) const;  // "Tdy Am Un", or empty
};
std::optional<std::vector<ListedDay>> listedDays(const RunStudent&, DayRange);  // none: the user has been told

}  // namespace attendance
