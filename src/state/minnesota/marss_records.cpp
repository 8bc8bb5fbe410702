#include "state/minnesota/marss_records.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/district_rules.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "state/minnesota/marss_values.h"
#include "students/records/attendance_record.h"
#include "students/runs/student_run.h"

namespace {
MarssStatusLine newLine(const StudentSummaryRecord& s, const GeneralStudentRow& g) {
  const MarssLineRule rule = District_NewMarssLine();
  const int district = rule.resident.value_or(Num_FromText(StateDistrictNumberText));
  const int type = rule.districtType.value_or(Num_FromText(DistrictTypeText));
  const bool isDisabled = s.PrimaryDisability != 0 && s.PrimaryDisability != '6';

  MarssStatusLine line;
  line.StatusStartDate = static_cast<std::int16_t>(District_FirstMarssDay());
  line.Grade = static_cast<std::uint8_t>(GradeLevelIndex(s));
  line.ResidentDistrictNumber = static_cast<std::int16_t>(g.ResidentDistrict ? g.ResidentDistrict : district);
  line.DistrictType = static_cast<std::uint8_t>(type);
  line.PercentEnrolled = static_cast<std::int16_t>(rule.percent.value_or(100));
  line.StateAidCategory = static_cast<std::uint8_t>(rule.aidCategory.value_or(0));
  line.SpecialEdEvalStatus = isDisabled ? 4 : 1;
  line.PrimaryDisability = static_cast<std::int8_t>(s.PrimaryDisability);
  line.TransportationCode = static_cast<std::int8_t>(g.MN_Transportation);
  const int transporting = g.TransportationDistrictNumber ? g.TransportationDistrictNumber : district;
  const int transportingType = g.TransportationDistrictType ? g.TransportationDistrictType : type;
  const bool nobodyDrives = District_TransportsNobody();
  line.TransportingDistNum = static_cast<std::int16_t>(nobodyDrives ? 0 : transporting);
  line.TransportingDistType = static_cast<std::uint8_t>(nobodyDrives ? 1 : transportingType);
  return line;
}

bool keepsItsStart(const MarssStatusLine& line) {
  return line.PercentEnrolled == 999 || line.PercentEnrolled == 998 || line.StatusStartDate >= 200 ||
         IsStateAidCategory41To45(line.StateAidCategory) || IsStateAidCategory46(line.StateAidCategory);
}

// Starts the line on the student's first day as a member, and sets where the student was before.
void followAttendance(const AttendanceRec& attendance, MarssStatusLine& line) {
  const int start = District_FirstMarssDay();
  int member = start;
  const bool isOver = line.StatusEndDate > 0 && line.StatusEndDate < start;
  if (!isOver) {
    while (member <= SchoolDayCount && !isMemberDay(attendance.AttendanceValue[static_cast<std::size_t>(member - 1)]))
      ++member;
    if (member <= SchoolDayCount && !keepsItsStart(line)) line.StatusStartDate = static_cast<std::int16_t>(member);
  }
  if (!District_EditsLastLocation())
    line.LastLocationOfAttendance = member > start ? attendance.AttCodes[0] % 100 : attendance.LastLocation;
}
}  // namespace

Access ReadMarssRecord(int recordNumber, bool lock, std::vector<MarssStatusLine>& lines) {
  SqlErrorList e;
  const Access access = ReadRows(
      e, lock, [&](bool locked) { return SqlFetchByStuRefNum_Marss(e, lines, StuRefNumOf(recordNumber), locked); });
  if (access == Access::Failed) DisplaySqlError("Error reading MARSS record.", e);
  return access;
}

bool LockAllMarssRecords(bool wait) {
  static constexpr const char* failure = "Unable to lock Marss records.";
  if (wait) return SqlWaitForAllRows(names::Marss, "Waiting to lock the MARSS records for all students.", failure);
  const NoLockWait atOnce;
  SqlErrorList e;
  if (SqlSucceeded(SqlLockAllRows(e, names::Marss))) return true;
  if (SqlStateToErrorCode(e) != SqlCode::Held) DisplaySqlError(failure, e);
  return false;
}

bool UpdateLockedMarssStatusLines() {
  const auto run = StudentRun::load(Rows::General | Rows::Attendance | Rows::Marss);
  if (!run) return false;
  ByStuRefNum<MarssStatusLine> changed;
  for (const RunStudent& student : run->students(Who::Building)) {
    std::vector<MarssStatusLine> lines(student.lines.begin(), student.lines.end());
    if (UpdateFirstMarssStatusLine(*student.summary, *student.general, *student.attendance, lines))
      changed.emplace(student.summary->StuRefNum, std::move(lines));
  }
  if (changed.empty()) return true;
  if (!MayChange(Right::StateReporting)) {
    WarningBox("Write access to MARSS is needed to complete this operation.");
    return false;
  }
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteStudents_Marss(e, changed), e, "IO Error. Error writing to MARSS file.",
                            SqlTextAlone);
}

bool UpdateAllMarssStatusLines(bool wait) {
  AllOrNothing updating;
  return LockAllMarssRecords(wait) && UpdateLockedMarssStatusLines() && updating.keep();
}

bool UpdateFirstMarssStatusLine(const StudentSummaryRecord& s, const GeneralStudentRow& g,
                                const AttendanceRec& attendance, std::vector<MarssStatusLine>& lines) {
  const std::vector<MarssStatusLine> before = lines;
  if (lines.empty()) lines.push_back(newLine(s, g));
  MarssStatusLine& first = lines[0];
  if (!first.IsPSEOParticipation) first.PSEOHours = 0;
  followAttendance(attendance, first);
  if (lines.size() == 1) {
    if (!IsStateAidCategory41To45(first.StateAidCategory)) {  // the grade, and the end code that follows from it
      const int grade = GradeLevelIndex(s);
      if (first.StatusEndCode == marss::endCodeOfYear(first.Grade))
        first.StatusEndCode = static_cast<std::uint8_t>(marss::endCodeOfYear(grade));
      first.Grade = static_cast<std::uint8_t>(grade);
    }
    if (first.TransportationCode == 0) first.TransportationCode = static_cast<std::int8_t>(g.MN_Transportation);
  }
  return lines != before;
}

std::string marssNumber(const StudentSummaryRecord& s) {
  std::string number = Str_TrimTrailing(s.MarssAlternateID);
  if (number.size() == 14) number.pop_back();
  return number.size() == 13 ? number : std::string(13, '0');
}
