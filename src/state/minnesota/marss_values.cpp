#include "state/minnesota/marss_values.h"

#include "session/admin_info.h"
#include "session/session.h"
#include "session/student_index.h"
#include "session/title_one.h"
#include "students/records/attendance_record.h"

namespace marss {
std::optional<StudentRun> loadCurrentStudents(unsigned rows) {
  return RefreshMemoryList() ? StudentRun::load(rows) : std::nullopt;
}

bool wasMemberOnFirstOf(int month, const RunStudent& student, const SchoolCalendar& calendar) {
  const int year = month == October ? CurrentSchoolYear : CurrentSchoolYear + 1;
  const int day =
      calendar.onOrBefore(Date_RecordToSeconds({static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), 1}));
  // A future day has today's membership. So does the last day, which is used if the calendar ends before the date.
  const auto& days = student.attendance->AttendanceValue;
  return isMemberDay(days[(day ? day : SchoolDayCount) - 1]) &&
         (student.summary->IsMember || !isMemberDay(days.back()));
}

std::string gradeText(int index) {
  if (index < 0 || index > Grade21) return "??";
  return index == Grade21 ? "21" : Fmt("%2s", GradeLevels[index].text);
}

std::string gradeText(const MarssStatusLine& line) { return isPreschool(line) ? "PS" : gradeText(line.Grade); }

const SchoolDataRecord& schoolOf(const StudentSummaryRecord& student) {
  return schoolOf(BuildingIndexOfNumber(student.DbBuildingNumber));
}

const SchoolDataRecord& schoolOf(int buildingIndex) {
  const AdminInfoRecord* building = AdminInfoOfBuilding(buildingIndex);
  return (building ? building : CurrentAdminInfo)->SchoolData;
}

const SchoolDataLine& schoolDataOf(const SchoolDataRecord& school, int index) {
  static constexpr SchoolDataLine none;
  return index >= 0 && index < std::ssize(school.Lines) ? school.Lines[index] : none;
}

bool hasUncountedAid(const MarssStatusLine& line) {
  constexpr int notCalculated = 98;
  return isPreschool(line) || IsStateAidCategory46(line.StateAidCategory) || line.StateAidCategory == notCalculated;
}

bool isOfKind(const MarssStatusLine& line, LineKind kind) {
  constexpr int receivesServices = 4;  // the lowest such evaluation status
  switch (kind) {
    case LineKind::Any: break;
    case LineKind::Nonresident: return line.ResidentDistrictNumber != ownDistrict();
    case LineKind::SpecialEducation: return line.SpecialEdEvalStatus >= receivesServices;
    case LineKind::PostSecondary: return line.IsPSEOParticipation;
    case LineKind::AidCategoryNotZero: return line.StateAidCategory != 0;
    case LineKind::PercentNot100: return line.PercentEnrolled != 100;
  }
  return true;
}

int ownDistrict() { return Num_FromText(StateDistrictNumberText); }

std::string schoolNumber() { return StateSchoolNumberText.empty() ? "000" : Fmt("%3s", StateSchoolNumberText.c_str()); }

std::string reportingUnit() {
  return Fmt("%4s%2s", StateDistrictNumberText.c_str(), DistrictTypeText.c_str()) + schoolNumber();
}

int springYear() { return (CurrentSchoolYear + 1) % 100; }

bool isMigrant(const GeneralStudentRow& general) {
  return general.MN_MigrantIndicator == 'Y' || general.MN_MigrantIndicator == 'y';
}

bool MarssLine_TitleI(const RunStudent& student, const MarssStatusLine& line) {
  return !isPreschool(line) && Stu_StateReportingFlags(*student.summary, *student.general).reading;
}
}  // namespace marss
