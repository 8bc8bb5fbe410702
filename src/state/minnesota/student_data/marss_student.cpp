#include "state/minnesota/student_data/marss_student.h"

#include "platform/alerts.h"
#include "session/district_rules.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/join_students.h"
#include "state/minnesota/marss_values.h"
#include "students/records/attendance_record.h"
#include "students/records/student_change.h"
#include "students/records/student_records.h"
#include "students/state_values.h"

namespace marss {
namespace {
bool read(EditedStudent& student) {
  const int number = student.recordNumber;
  StudentData& data = student.stored;
  const Access row = ReadStudentRecord_Whole(number, MayChange(Right::StateReporting), data, data);
  if (row == Access::Failed) return false;
  if (const std::string why = WhyGone(data); !why.empty()) {
    WarningBox(why);
    return false;
  }
  data.Race = static_cast<std::uint8_t>(RaceOrWhite(data));
  const Access lines = ReadMarssRecord(number, row == Access::Locked, data.lines);
  if (lines == Access::Failed) return false;
  student.held = lines == Access::Locked;
  SqlErrorList errors;
  if (!SqlSucceeded(SqlFetchOneStudentAttendance(errors, student.attendance, false, data.StuRefNum))) {
    DisplaySqlError("There was a problem accessing some student data (Attendance).", errors, SqlTextAlone);
    return false;
  }
  student.now = data;
  UpdateFirstMarssStatusLine(data, data, student.attendance, student.now.lines);
  if (!student.held) student.stored = student.now;
  return true;
}

// The connection may have ended since the student was read, and the lock with it. What others have changed by now is
// joined with `student`.
bool stillHeld(EditedStudent& student) {
  if (RowsStillLocked()) return true;
  ReleaseRows();
  const auto again = loadStudent(student.recordNumber);
  if (again && again->held) {
    const StudentData &latest = again->stored, &stored = student.stored, &now = student.now;
    const auto join = [&](Overlap& both) {
      StudentData joined = JoinStudents(latest, stored, now, both);
      joined.lines = JoinValue(latest.lines, stored.lines, now.lines, both);
      return joined;
    };
    student.now = JoinOrAsk(join, "this student's data");
    student.stored = latest;
  } else if (again) {
    WarningBox(HeldText({names::Students, student.recordNumber, "this student"}) +
               ". Your changes have not been saved. Try again later.");
  }
  return again && again->held;
}

bool write(int recordNumber, const StudentData& data) {
  SqlErrorList errors;
  StudentChange change(errors, recordNumber);
  if (!WriteStudentRecord_Summary(recordNumber, data) || !WriteStudentRecord_GeneralData(recordNumber, data))
    return false;
  if (SqlSucceeded(SqlWriteStudent_Marss(errors, data.StuRefNum, data.lines)) && change.keep()) return true;
  DisplaySqlError("IO Error. Error writing to MARSS file.", errors, SqlTextAlone);
  return false;
}
}  // namespace

std::optional<EditedStudent> loadStudent(int recordNumber) {
  EditedStudent student{recordNumber};
  const bool isRead = read(student);
  if (!isRead || !student.held) ReleaseRows();
  return isRead ? std::optional(student) : std::nullopt;
}

bool saveStudent(const EditedStudent& student) {
  EditedStudent latest = student;
  if (!student.held || !stillHeld(latest)) return false;
  if (write(latest.recordNumber, latest.now) && CommitEdits()) return true;
  MemList_Put(latest.recordNumber, latest.stored);
  if (latest.stored != student.stored) ReleaseRows();  // what is still shown is joined again by the next save
  return false;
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

MarssStatusLine firstLineReadAgain(const EditedStudent& student, std::vector<MarssStatusLine> lines) {
  StudentData data = student.now;
  data.lines.swap(lines);
  if (data.lines.size() == lines.size()) followLastLine(lines.back(), data);
  UpdateFirstMarssStatusLine(data, data, student.attendance, data.lines);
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
