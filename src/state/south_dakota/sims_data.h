#pragma once
// Window: what South Dakota's commands share: its use of the school data, and students with their status.
#include <optional>

#include "sql/tables/Sql_Sims.h"
#include "state/south_dakota/south_dakota_commands.h"
#include "state/student_columns.h"

namespace sims {
using namespace states;

// South Dakota keeps these in cells that mean something else in other states.
auto& fallDay(auto& school) { return school.Lines[20].SchoolGradeData01; }
auto& decemberDay(auto& school) { return school.Lines[20].SchoolGradeData02; }
auto& kindergartenSchedule(auto& school) { return school.Lines[0].KindergartenIndicator; }  // a number, 1 to 4
auto& kindergartenDays(auto& school) { return school.Lines[0].SchoolGradeData03; }
auto& nonInstructionalDays(auto& school) { return school.Lines[0].SchoolGradeData04; }
auto& otherDays(auto& school) { return school.Lines[1].SchoolGradeData03; }
constexpr char halfDayEveryDay = 1;

int CaptureDayOfPeriod_SD(const SchoolDataRecord&, Capture);  // 0: none
void askForCaptureDay(Capture);

using Statuses = std::unordered_map<std::uint32_t, SimsRow>;  // by StuRefNum
std::optional<Statuses> loadStatuses();                       // none: the user has been told

struct SimsStudent : Student {
  std::optional<SimsRow> status;
};
std::vector<SimsStudent> reportedStudents(const StudentRun&, const Statuses&);

// The status up to the period's capture day, as the attendance has it; LoadSpecialAttAllGrades first. Who left and came
// back has one: from the first entry on, with all days as a member. None: the student has no status yet, or no
// building.
std::optional<SimsRow> calculate(const SimsStudent&, Capture);

// What was typed, if it lies after the first day of school. Every student begins with that day, which may have been
// moved since: until then the status's own start counts.
std::string startDateOf(const General&, const std::optional<SimsRow>&, const SchoolCalendar&);

// As files and lists write them.
std::string raceOf(const SimsStudent&), transportationOf(const SimsStudent&);
std::string SIMSLanguageCode_SD(const SimsStudent&);  // "N ": none
}  // namespace sims
