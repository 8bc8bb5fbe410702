#pragma once
// Who lacks an exam or a permission, what the eligibility list states, and school years as they are typed.
#include "activities/activity_data.h"
#include "health/health_history.h"
#include "sql/tables/Sql_Attendance.h"

namespace activities {
constexpr int FirstSchoolYear = 1996;

std::string SchoolYearText(int year);                      // "17-18"
std::optional<int> ParseSchoolYearText(std::string_view);  // "17", "17-18"; none: no year up to the open one

struct Compliance {
  enum Mark { NotAsked, Has, Lacks };
  Mark physical, permission;
  bool lacksOne() const { return physical == Lacks || permission == Lacks; }
};
// A cutoff of 0 requires nothing.
Compliance ComplianceOf(const HealthHistory&, std::uint32_t stuRefNum, Seconds1904 physicalCutoff,
                        Seconds1904 permissionCutoff);

int HighSchoolSemesters(int grade, int semester);  // including the current one
int FirstMemberDay(const AttendanceRec&);          // 0: none
}  // namespace activities
