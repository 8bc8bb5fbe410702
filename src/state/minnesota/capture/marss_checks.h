#pragma once
// Finds what the state would refuse in the MARSS files. Read the school data first.
#include <span>
#include <string>
#include <vector>

#include "session/school_calendar.h"
#include "state/minnesota/marss_values.h"

namespace marss {
bool HasRaceEthnicity(const RunStudent&), HasValidHomeLanguage(const RunStudent&);

struct GradesInUse {             // according to the students' status lines
  int building = 0;              // index in BuildingTable; 0: in none of its buildings
  std::vector<int> grades = {};  // ascending; only reported grades that have school data
  bool preschool = false;
};
std::vector<GradesInUse> gradesInUse(std::span<const RunStudent>);  // in the order of the buildings

std::vector<std::string> checkSchoolData(const GradesInUse&);
std::vector<std::string> checkDaysInSession(const GradesInUse&);  // for the end of the year; needs the special days
std::vector<std::string> checkNumbersAndBirthDates(std::vector<RunStudent>);
std::vector<std::string> checkStatusLines(const RunStudent&);
// For the fall, when no calculation has ended the lines of students who left before October 1.
std::vector<std::string> checkEnd(const RunStudent&, const SchoolCalendar&);
// For the end of the year; needs the special days. Finds lines whose days are missing or no longer match attendance.
std::vector<std::string> checkDays(const RunStudent&);
bool awaitsCalculation(const RunStudent&);  // some line has no days, and the calculation would give it some
// Finds where other windows contradict the student's MARSS data.
std::vector<std::string> checkOtherWindows(const RunStudent&, const SchoolCalendar&);
}  // namespace marss
