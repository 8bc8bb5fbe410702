#pragma once
// What the state would refuse in the MARSS files. The school data have been read.
#include <span>
#include <string>
#include <vector>

#include "session/school_calendar.h"
#include "state/minnesota/marss_values.h"

namespace marss {
bool HasRaceEthnicity(const RunStudent&), HasValidHomeLanguage(const RunStudent&);

struct GradesInUse {             // by some student's status line
  int building = 0;              // in BuildingTable; 0: in none of its buildings
  std::vector<int> grades = {};  // ascending, of those that have school data and are reported
  bool preschool = false;
};
std::vector<GradesInUse> gradesInUse(std::span<const RunStudent>);  // in the order of the buildings

std::vector<std::string> checkSchoolData(const GradesInUse&);
std::vector<std::string> checkDaysInSession(const GradesInUse&);  // at the end of the year, with the special days
std::vector<std::string> checkNumbersAndBirthDates(std::vector<RunStudent>);
std::vector<std::string> checkStatusLines(const RunStudent&);
// In the fall, when no calculation has ended the lines of students who left before October 1.
std::vector<std::string> checkEnd(const RunStudent&, const SchoolCalendar&);
// At the end of the year, with the special days: lines without days, or with others than attendance has by now.
std::vector<std::string> checkDays(const RunStudent&);
bool awaitsCalculation(const RunStudent&);  // likewise: some line has no days yet
// What another window says of the student, and his file does not.
std::vector<std::string> checkOtherWindows(const RunStudent&, const SchoolCalendar&);
}  // namespace marss
