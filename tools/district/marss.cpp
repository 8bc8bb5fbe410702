// Minnesota: the students' status lines, as they are before Calculate Attendance. Two of them are wrong, for the
// validity check to find. Also last year's lines, and the districts' contacts.
#include "sample.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/student_data/marss_student.h"
#include "students/records/attendance_record.h"

namespace {
constexpr int openEnrollment = 1;  // the state aid category of a student from another district
constexpr int endOfYear = 40;      // a status end code

std::vector<MarssStatusLine> linesOf(Sample& sample, const StudentsRow& student, const AttendanceRec& attendance) {
  std::vector<MarssStatusLine> lines;
  UpdateFirstMarssStatusLine(student, student, attendance, lines);
  MarssStatusLine& first = lines[0];
  if (student.IsSpecialEducation) {
    first.SpecialEdEvalStatus = 4;
    first.SpecialEdInstrSetting = 1;
    first.PrimaryDisability = 7;
  }
  if (sample.random.percent(6)) {
    ++first.ResidentDistrictNumber;
    first.StateAidCategory = openEnrollment;
  }
  if (student.Grade >= 11 && sample.random.percent(8)) {
    first.IsPSEOParticipation = true;
    first.PSEOHours = 450;
  }
  const std::vector<EnrollmentStatusChange> changes = statusChanges(attendance);
  for (std::size_t n = 1; n < changes.size(); ++n) {  // a student who left and came back has another line
    if (!changes[n].entry) continue;
    lines.back().StatusEndDate = static_cast<std::int16_t>(changes[n - 1].dayNumber);
    lines.back().StatusEndCode = changes[n - 1].code % 100;
    lines.push_back(marss::lineAfter(lines.back()));
    lines.back().StatusStartDate = static_cast<std::int16_t>(changes[n].dayNumber);
    lines.back().LastLocationOfAttendance = changes[n].code % 100;
  }
  return lines;
}

bool addMarss(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  std::unordered_map<std::uint32_t, AttendanceRec> attendance;
  if (!SqlSucceeded(
          LoadFileIntoMem_Attendance(sample.errors, [&](std::uint32_t student) { return &attendance[student]; })))
    return false;
  ByStuRefNum<MarssStatusLine> all;
  std::vector<std::uint32_t> freshmen;
  for (const StudentsRow& student : sample.students) {
    if (!student.IsInUse || student.Grade == AdultGrade) continue;
    all[student.StuRefNum] = linesOf(sample, student, attendance[student.StuRefNum]);
    if (student.Grade == 9) freshmen.push_back(student.StuRefNum);
  }
  if (freshmen.size() >= 2) {
    all[freshmen[0]][0].IsPSEOParticipation = true;
    all[freshmen[1]][0].StateAidCategory = 0;
    ++all[freshmen[1]][0].ResidentDistrictNumber;
  }
  return SqlSucceeded(SqlWriteStudents_Marss(sample.errors, all));
}

// Last year ended as this one begins, except that some students in special education had another setting.
bool addLastYear(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  ByStuRefNum<MarssStatusLine> now, then;
  if (!SqlSucceeded(LoadFileIntoMem_Marss(sample.errors, now))) return false;
  for (const auto& [student, lines] : now) {
    MarssStatusLine line = lines[0];
    if (line.Grade <= marss::GradeKG) continue;
    --line.Grade;
    line.StatusStartDate = 1;
    line.StatusEndDate = line.MembershipDays = static_cast<std::int16_t>(sample.days.size());
    line.DaysAttended = static_cast<std::int16_t>(10 * line.MembershipDays);
    line.StatusEndCode = endOfYear;
    if (line.SpecialEdInstrSetting && student % 3 == 0) ++line.SpecialEdInstrSetting;
    then[student] = {line};
  }
  const OtherTables lastYear(sample.order.year - 1, 0);
  return SqlSucceeded(TableOf(names::Marss)->create(sample.errors)) &&
         SqlSucceeded(SqlWriteStudents_Marss(sample.errors, then));
}

// For the Notification of Change: the district itself, and its neighbor, which has the next number.
bool addContacts(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  const StateText& place = sample.place;
  const auto add = [&](int offset, const char* town, const char* name) {
    return SqlSucceeded(SqlInsert_MarssContacts(
        sample.errors, {.ContactName = name,
                        .DistrictName = Fmt("%s Public Schools", town),
                        .DistrictNumber = Fmt("%04d", Num_FromText(place.stateDistrictNumber) + offset),
                        .Type = place.districtType,
                        .Phone = Fmt("%s-555-01%d0", place.areaCode, offset),
                        .Fax = Fmt("%s-555-01%d1", place.areaCode, offset),
                        .Address = "400 School St",
                        .City = town,
                        .State = place.code,
                        .Zip = place.zip,
                        .Email = Fmt("marss%d@example.com", offset + 1)}));
  };
  return add(0, place.town, "Carol Lindgren") && add(1, place.otherTown, "Diane Foss");
}
}  // namespace

const SampleStep step{"marss", {"attendance"}, addMarss};
const SampleStep lastYearStep{"last year's marss", {"last year", "marss"}, addLastYear};
const SampleStep contactsStep{"marss contacts", {}, addContacts};
