#include "activities/activity_rules.h"

#include <algorithm>

#include "session/session.h"
#include "session/student_index.h"
#include "session/typed_school_year.h"
#include "students/records/attendance_record.h"

namespace activities {
std::string SchoolYearText(int year) { return Fmt("%02d-%02d", year % 100, (year + 1) % 100); }

std::optional<int> ParseSchoolYearText(std::string_view text) {
  const std::optional<int> typed = SchoolYear_FromTyped(text);
  if (!typed) return {};
  const int year = Date_FullYear(*typed);
  if (year < FirstSchoolYear || year > CurrentSchoolYear) return {};
  return year;
}

Compliance ComplianceOf(const HealthHistory& health, std::uint32_t stuRefNum, Seconds1904 physicalCutoff,
                        Seconds1904 permissionCutoff) {
  const auto mark = [&](HealthType type, Seconds1904 cutoff) {
    if (cutoff == 0) return Compliance::NotAsked;
    const auto latestFirst = health.of(stuRefNum, type);
    return !latestFirst.empty() && latestFirst.front().Date >= cutoff ? Compliance::Has : Compliance::Lacks;
  };
  return {mark(HealthType::PhysicalExam, physicalCutoff), mark(HealthType::ParentPermission, permissionCutoff)};
}

int HighSchoolSemesters(int grade, int semester) { return std::max((GradeCodeK12Value(grade) - 9) * 2 + semester, 0); }

int FirstMemberDay(const AttendanceRec& record) {
  const auto day = std::ranges::find_if(record.AttendanceValue, isMemberDay);
  return day == record.AttendanceValue.end() ? 0 : static_cast<int>(day - record.AttendanceValue.begin()) + 1;
}
}  // namespace activities
