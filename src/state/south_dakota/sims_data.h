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

// Calculates the status up to the capture day from the attendance; call LoadSpecialAttAllGrades first. Students who
// left and came back have one status: from the first entry on, with all member days. None: no status yet, or no
// building.
std::optional<SimsRow> calculate(const SimsStudent&, Capture);

// Returns the typed date if it is after the first day of school. An earlier one is only the default for new students
// (that day may have moved): then the status's own start counts.
std::string startDateOf(const General&, const std::optional<SimsRow>&, const SchoolCalendar&);

// As files and lists write them.
std::string raceOf(const SimsStudent&), transportationOf(const SimsStudent&);
std::string SIMSLanguageCode_SD(const SimsStudent&);  // "N ": none
}  // namespace sims
