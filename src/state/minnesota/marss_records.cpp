#include "state/minnesota/marss_records.h"

#include <algorithm>
#include <initializer_list>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/attendance_record.h"
#include "students/student_run.h"

namespace {
constexpr int Own = -1;  // what every other district has

// New lines in districts that are no ordinary ones.
struct NewLineRule {
  int resident, aidCategory, districtType, percent;
  std::initializer_list<int> districts;
};
// clang-format off
constexpr NewLineRule newLineRules[] = {
    {625, 8, 1, Own, {1007, 1009, 1071, 1091, 1096, 1102, 1104, 1107, 1301, 1391, 1401, 1626, 1683, 1796, 1915, 1953,
     1984, 2023, 2063, 2067, 20231}},
    {Own, 8, 1, Own, {1010, 1056, 1062, 1116, 1118, 1135, 1374, 1380, 1384, 1422, 1434, 1568, 1575, 1576, 1771, 1920,
     2005, 2061, 2062, 2070, 2190, 2230, 2237, 2334, 2339, 2440, 2449, 2680}},
    {1, 8, 3, Own, {1012, 1082, 1375, 1376, 1423, 1724, 1770, 1956, 1997, 2059, 2060, 2071, 2072, 2095, 2096, 2121,
     2597, 2617}},
    {861, 8, 1, Own, {1070, 1409, 2069}},
    {833, 8, 1, Own, {1352}},
    {300, 8, 1, Own, {1377}},
    {535, 8, 1, Own, {1416, 2004}},
    {77, 8, 1, Own, {1708}},
    {31, 8, 1, Own, {1734}},
    {197, 8, 1, Own, {2332}},
    {281, 8, 1, Own, {2660}},
    {1, Own, Own, Own, {2674}},
    {Own, 8, 1, 999, {1134}},
    {Own, 3, 1, 999, {1115, 2302, 2349, 2500}},
    {Own, 3, Own, 999, {2088, 2115, 2116, 2198}},
    {0, 3, 1, 999, {2520, 2521, 2522, 2523, 2524, 2529, 2530, 2531, 2532, 2533, 2534, 2535, 2536, 2537, 2538, 2539,
     2540, 2541, 2542, 2543, 2544, 2545, 2546, 2547, 2548, 2549, 2550}},
    {0, 19, 1, 999, {2525, 2526, 2527, 2528}},
    {Own, 19, 1, 999, {1436}},
    {Own, 46, 1, 999, {2555}},
    {Own, 46, Own, Own, {2565}},
    {Own, Own, 1, 999, {2622, 2623, 2624}},
    {Own, Own, Own, 999, {1514, 1890, 1919}},
    {Own, Own, 1, Own, {1324, 1452, 2038, 2403}},
    {Own, 1, 1, Own, {1721}},
    {Own, 27, Own, Own, {1651}},
    {Own, 8, Own, Own, {2142, 2706}}};
// clang-format on

MarssStatusLine newLine(const StudentSummaryRecord& s, const GeneralStudentRow& g) {
  static constexpr NewLineRule ordinary{Own, Own, Own, Own, {}};
  const auto found = std::ranges::find_if(newLineRules, [](auto& rule) { return District_IsOneOf(rule.districts); });
  const NewLineRule& rule = found == std::end(newLineRules) ? ordinary : *found;
  const auto ruled = [](int value, int own) { return value == Own ? own : value; };
  const int district = ruled(rule.resident, Num_FromText(StateDistrictNumberText));
  const int type = ruled(rule.districtType, Num_FromText(DistrictTypeText));
  const bool isDisabled = s.PrimaryDisability != 0 && s.PrimaryDisability != '6';

  MarssStatusLine line;
  line.StatusStartDate = static_cast<std::int16_t>(District_MarssDayRule());
  line.Grade = static_cast<std::uint8_t>(GradeLevelIndex(s));
  line.ResidentDistrictNumber = static_cast<std::int16_t>(g.ResidentDistrict ? g.ResidentDistrict : district);
  line.DistrictType = static_cast<std::uint8_t>(type);
  line.PercentEnrolled = static_cast<std::int16_t>(ruled(rule.percent, 100));
  line.StateAidCategory = static_cast<std::uint8_t>(ruled(rule.aidCategory, 0));
  line.SpecialEdEvalStatus = isDisabled ? 4 : 1;
  line.PrimaryDisability = static_cast<std::int8_t>(s.PrimaryDisability);
  line.TransportationCode = static_cast<std::int8_t>(g.MN_Transportation);
  const int transporting = g.TransportationDistrictNumber ? g.TransportationDistrictNumber : district;
  const int transportingType = g.TransportationDistrictType ? g.TransportationDistrictType : type;
  const bool nobodyDrives = District_IsOneOf({2525, 2526, 2527, 2528, 2622, 2623, 2624});
  line.TransportingDistNum = static_cast<std::int16_t>(nobodyDrives ? 0 : transporting);
  line.TransportingDistType = static_cast<std::uint8_t>(nobodyDrives ? 1 : transportingType);
  return line;
}

bool keepsItsStart(const MarssStatusLine& line) {
  return line.PercentEnrolled == 999 || line.PercentEnrolled == 998 || line.StatusStartDate >= 200 ||
         IsStateAidCategory41To45(line.StateAidCategory) || IsStateAidCategory46(line.StateAidCategory);
}

// The line starts with the student's first day as a member, and says where a student who came later was before.
void followAttendance(const AttendanceRec& attendance, MarssStatusLine& line) {
  const int start = District_MarssDayRule();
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

bool updateAll() {
  const WaitCursor wait;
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
  if (SqlSucceeded(SqlWriteStudents_Marss(e, changed))) return true;
  DisplaySqlError("IO Error. Error writing to MARSS file.", e, SqlTextAlone);
  return false;
}
}  // namespace

Access ReadMarssRecord(int recordNumber, bool lock, std::vector<MarssStatusLine>& lines) {
  SqlErrorList e;
  const Access access = ReadRows(
      e, lock, [&](bool locked) { return SqlFetchByStuRefNum_Marss(e, lines, StuRefNumOf(recordNumber), locked); });
  if (access == Access::Failed) DisplaySqlError("Error reading MARSS record.", e);
  return access;
}

bool WriteMarssRecord(int recordNumber, const std::vector<MarssStatusLine>& lines) {
  SqlErrorList e;
  return SqlSucceeded(SqlWriteStudent_Marss(e, StuRefNumOf(recordNumber), lines));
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

bool UnlockAllMarssRecords() {
  SqlErrorList e;
  if (SqlSucceeded(SqlCommit(e))) return true;
  DisplaySqlError("Error unlocking student marss records.", e);
  return false;
}

bool UpdateAllMarssStatusLines(bool wait) { return LockAllMarssRecords(wait) && UpdateLockedMarssStatusLines(); }

bool UpdateLockedMarssStatusLines() {
  if (updateAll()) return UnlockAllMarssRecords();
  SqlErrorList ignored;
  SqlRollback(ignored);
  return false;
}

bool UpdateFirstMarssStatusLine(const StudentSummaryRecord& s, const GeneralStudentRow& g,
                                const AttendanceRec& attendance, std::vector<MarssStatusLine>& lines) {
  const std::vector<MarssStatusLine> before = lines;
  if (lines.empty()) lines.push_back(newLine(s, g));
  MarssStatusLine& first = lines[0];
  if (!first.IsPSEOParticipation) first.PSEOHours = 0;
  followAttendance(attendance, first);
  if (lines.size() == 1) {
    if (!IsStateAidCategory41To45(first.StateAidCategory)) first.Grade = static_cast<std::uint8_t>(GradeLevelIndex(s));
    if (first.TransportationCode == 0) first.TransportationCode = static_cast<std::int8_t>(g.MN_Transportation);
  }
  return lines != before;
}

bool District_EditsLastLocation() { return District_IsOneOf({204, 2749, 2750, 2751, 2752}); }

std::string marssNumber(const StudentSummaryRecord& s) {
  std::string number = Str_TrimTrailing(s.MarssAlternateID);
  if (number.size() == 14) number.pop_back();
  return number.size() == 13 ? number : std::string(13, '0');
}
