#pragma once
// Window: what the daily attendance reports ask before they run. None: canceled. Ranges of days and grades come back in
// order.
#include <optional>
#include <string>
#include <string_view>

#include "attendance/attendance_tally.h"
#include "attendance/count_words.h"
#include "session/school_calendar.h"
#include "session/session.h"
#include "session/student_index.h"

// True: attendance reports sort by grade first. Their dialogs share it until the program ends.
extern bool SortByGradeChoice;

namespace attendance {

struct DaysAndGrades : GradeRange {
  int fromDay = 1, toDay = 1;  // day numbers

  DayRange days() const { return {fromDay - 1, toDay - 1}; }
  void putInOrder(const SchoolCalendar&);  // hides GradeRange's, for grades only
  bool operator==(const DaysAndGrades&) const = default;
};

enum class SortBy { Name = 1, Grade, Advisor };

struct AttendanceReportOptions : DaysAndGrades {
  SortBy sort = SortBy::Name;
  bool allCodes = true;
  int fromCounty = 0, toCounty = StateSelector == Nebraska ? 100 : 99;  // in Nebraska, the FTE %
  int fromTransport = 0, toTransport = 9, fromResident = 0, toResident = 9;
  int ethnicChoice = 1;  // as TallyOptions has it

  TallyOptions tally() const;
  bool operator==(const AttendanceReportOptions&) const = default;
};
enum class AlsoAsk { Nothing, GradesAndSort, Ethnicity };  // besides days and codes
std::optional<AttendanceReportOptions> ReportByStudentDialog(std::string_view title, AlsoAsk, const SchoolCalendar&);

struct AbsentTardyOptions : DaysAndGrades {
  enum Comparison { AtMost = 1, AtLeast };
  CountedKind kind = CountedKind::Absences;
  CountedExcuse excuse = CountedExcuse::Excused;
  int comparison = AtLeast;
  double threshold = 0;

  bool operator==(const AbsentTardyOptions&) const = default;
};
std::optional<AbsentTardyOptions> AbsentTardyCheckDialog(const SchoolCalendar&);

std::optional<int> ReportForADayDialog(const SchoolCalendar&);  // the day number

}  // namespace attendance
