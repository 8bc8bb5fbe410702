#include "session/title_one.h"

#include "session/admin_info.h"
#include "session/student_index.h"

TitleOneFlags Stu_StateReportingFlags(const StudentSummaryRecord& student, const GeneralStudentRow& general,
                                      int state) {
  const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(student.DbBuildingNumber));
  const char ofGrade =
      building ? building->SchoolData.Lines[static_cast<std::size_t>(GradeLevelIndex(student))].TitleOne : ' ';
  const bool reading = general.MN_TitleOneParticipation == 'Y';
  if (state != 1 || !building) return {ofGrade == 'Y', reading, general.IsTitle1Math};
  if (ofGrade == 'A') return {};
  return ofGrade == 'C' ? TitleOneFlags{true, true, false} : TitleOneFlags{false, reading, false};
}
