#include "session/title_one.h"

#include "session/admin_info.h"
#include "session/student_index.h"

namespace {
const char* ofGrade(const StudentSummaryRecord& student) {  // null: the building is not open
  const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(student.DbBuildingNumber));
  return building ? &building->SchoolData.Lines[static_cast<std::size_t>(GradeLevelIndex(student))].TitleOne : nullptr;
}
}  // namespace

TitleOneFlags Stu_StateReportingFlags(const StudentSummaryRecord& student, const GeneralStudentRow& general,
                                      int state) {
  const char* grade = ofGrade(student);
  const bool reading = general.MN_TitleOneParticipation == 'Y';
  if (state != Minnesota || !grade) return {grade && *grade == 'Y', reading, general.IsTitle1Math};
  if (*grade == 'A') return {};
  return *grade == 'C' ? TitleOneFlags{true, true, false} : TitleOneFlags{false, reading, false};
}

bool IsTitleOneSettled(const StudentSummaryRecord& student) {
  const char* grade = ofGrade(student);
  return !grade || *grade == 'A' || *grade == 'C';
}
