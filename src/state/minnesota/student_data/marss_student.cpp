#include "state/minnesota/student_data/marss_student.h"

#include "platform/alerts.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "sql/tables/join_students.h"
#include "state/minnesota/marss_values.h"
#include "students/records/student_records.h"
#include "students/state_values.h"

namespace marss {
namespace {
std::optional<StudentData> read(int recordNumber, bool lock, AttendanceRec& attendance) {
  StudentData data;
  if (ReadStudentRecord_Whole(recordNumber, lock, data, data) == Access::Failed) return {};
  if (const std::string why = WhyGone(data); !why.empty()) {
    WarningBox(why);
    return {};
  }
  data.Race = static_cast<std::uint8_t>(RaceOrWhite(data));
  SqlErrorList e;
  if (!SqlSucceededOrTold(SqlFetchByStuRefNum_Marss(e, data.lines, data.StuRefNum, lock), e,
                          "Error reading MARSS record."))
    return {};
  if (!SqlSucceededOrTold(SqlFetchOneStudentAttendance(e, attendance, false, data.StuRefNum), e,
                          "There was a problem accessing some student data (Attendance).", SqlTextAlone))
    return {};
  UpdateFirstMarssStatusLine(data, data, attendance, data.lines);
  return data;
}

bool write(int recordNumber, const StudentData& data) {
  if (!WriteStudentRecord_Summary(recordNumber, data) || !WriteStudentRecord_GeneralData(recordNumber, data))
    return false;
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteStudent_Marss(e, data.StuRefNum, data.lines), e,
                            "IO Error. Error writing to MARSS file.", SqlTextAlone);
}

StudentData join(const StudentData& latest, const StudentData& stored, const StudentData& now, Overlap& both) {
  StudentData joined = JoinStudents(latest, stored, now, both);
  joined.lines = JoinMarssLines(latest.lines, stored.lines, now.lines, both);
  return joined;
}
}  // namespace

Draft<StudentData>::Kind kindOf(int recordNumber, AttendanceRec& attendance) {
  return {.what = "this student",
          .right = Right::StateReporting,
          .tables = {&names::Students},
          .key = recordNumber,
          .row = StudentRow(recordNumber),
          .read = [=, &attendance](bool lock) { return read(recordNumber, lock, attendance); },
          .write = [=](auto& now, auto&) { return write(recordNumber, now); },
          .join = join};
}

void followLastLine(const MarssStatusLine& before, StudentData& student) {
  const MarssStatusLine& last = student.lines.back();
  const auto follow = [&]<class Value>(auto member, Value& ofStudent) {
    if (last.*member != before.*member) ofStudent = static_cast<Value>(last.*member);
  };
  follow(&MarssStatusLine::ResidentDistrictNumber, student.ResidentDistrict);
  follow(&MarssStatusLine::TransportingDistNum, student.TransportationDistrictNumber);
  follow(&MarssStatusLine::TransportingDistType, student.TransportationDistrictType);
  follow(&MarssStatusLine::TransportationCode, student.MN_Transportation);
  follow(&MarssStatusLine::PrimaryDisability, student.PrimaryDisability);
}

MarssStatusLine firstLineReadAgain(StudentData data, const AttendanceRec& attendance,
                                   std::vector<MarssStatusLine> lines) {
  data.lines.swap(lines);
  if (data.lines.size() == lines.size()) followLastLine(lines.back(), data);
  UpdateFirstMarssStatusLine(data, data, attendance, data.lines);
  return data.lines[0];
}

bool MarssLineCanBeFollowed(const MarssStatusLine& line) {
  return District_AddsMarssLinesFreely() ||
         (line.StatusEndDate >= line.StatusStartDate && line.StatusEndDate < SchoolDayCount);
}

MarssStatusLine lineAfter(const MarssStatusLine& last) {
  MarssStatusLine line = last;
  line.StatusStartDate = static_cast<std::int16_t>(last.StatusEndDate + 1);
  line.StatusEndCode = 0;
  line.StatusEndDate = line.DaysAttended = line.MembershipDays = line.SpecialEdServHours = line.PSEOHours = 0;
  return line;
}
}  // namespace marss
