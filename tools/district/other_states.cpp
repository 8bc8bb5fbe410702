// What Iowa, South Dakota, Wisconsin and Nebraska ask for. On purpose, a few newcomers have no state ID yet: the
// state's answer is next to District.ini. In Iowa, a few students fail the checks before the state's file.
#include <algorithm>

#include "attendance/attendance_tally.h"
#include "reports/file_layout.h"
#include "sample.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_SysInfo_Grades.h"
#include "sql/tables/student_columns.h"
#include "state/south_dakota/sims_data.h"
#include "students/records/district_defaults.h"
#include "students/student_values.h"

namespace {
constexpr int fallCapture = 20, senior = 12;

bool setSchoolData(Sample& sample) {
  SchoolDataRecord data;
  if (!SqlSucceeded(SqlLoadAll_SysInfo_SchoolData(sample.errors, data))) return false;
  const int state = sample.order.state;
  const auto days = static_cast<std::int16_t>(sample.days.size());
  data.YearCapture = static_cast<std::uint8_t>(days);
  if (state == SouthDakota) {
    sims::fallDay(data) = fallCapture;
    sims::decemberDay(data) = 62;
    sims::kindergartenSchedule(data) = 2;
    sims::kindergartenDays(data) = static_cast<std::int16_t>(days - 2);
    sims::otherDays(data) = days;
    sims::nonInstructionalDays(data) = 5;
  } else {
    for (SchoolDataLine& group :
         std::span(data.Lines).first(7)) {  // all are kindergarten: with FAST, or five full days
      group.SchoolGradeData01 = state == Iowa ? 2 : state == Wisconsin ? 4 : 3;
      group.SchoolGradeData02 = state == Iowa ? 21 : state == Wisconsin ? 7 : 0;
    }
  }
  constexpr int friday = 5;
  const int firstFriday = 1 + (friday - Date_DayOfWeek(9, 1, sample.order.year) + 7) % 7;
  if (state == Wisconsin)
    data.ThirdFridayDate = Date_RecordToSeconds(
        {static_cast<std::int16_t>(sample.order.year), 9, static_cast<std::int16_t>(firstFriday + 14)});
  return SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(sample.errors, data));
}

// The code for "other courses" of the subject area.
std::string scedCodeOf(const NewCoursesStruct& course) {
  constexpr std::pair<const char*, const char*> areas[] = {
      {"ENG", "01"},     {"READ", "01"},  {"LANGUAGE", "01"}, {"MATH", "02"},   {"ALG", "02"},
      {"GEOM", "02"},    {"CALC", "02"},  {"SCI", "03"},      {"BIO", "03"},    {"CHEM", "03"},
      {"PHYSICS", "03"}, {"HIST", "04"},  {"SOCIAL", "04"},   {"GEOG", "04"},   {"MUSIC", "05"},
      {"BAND", "05"},    {"CHOIR", "05"}, {"ART", "05"},      {"PHY ED", "08"}, {"HEALTH", "08"}};
  const auto area =
      std::ranges::find_if(areas, [&](auto& a) { return course.StoredName.view().find(a.first) != std::string::npos; });
  return std::string(area != std::end(areas) ? area->second : "22") + "999";
}

bool setCourseCodes(Sample& sample) {
  std::vector<NewCoursesStruct> courses(CourseCount);
  if (!SqlSucceeded(SqlFetchAll_Courses(sample.errors, courses))) return false;
  for (NewCoursesStruct& course : courses) {
    if (course.StoredName.empty() || !course.ScedCode.empty()) continue;
    const bool inIowa = sample.order.state == Iowa;
    course.ScedCode = scedCodeOf(course) + (inIowa ? Fmt("G%03d11", static_cast<int>(course.Weight * 100)) : "");
    if (inIowa) course.CourseType = 1;
  }
  return SqlSucceeded(SqlWriteAll_Courses(sample.errors, courses));
}

// Wisconsin files a mark that earns no credit as a failure.
bool letElementaryMarksPass(Sample& sample) {
  GradeValueTable grades;
  if (!SqlSucceeded(LoadFileIntoMem_SysInfo_GradeValues(sample.errors, grades))) return false;
  for (GradeValueRow& grade : grades) grade.IsCredit |= grade.Name == "O " || grade.Name == "S ";
  return SqlSucceeded(SqlWriteAll_SysInfo_GradeValues(sample.errors, grades));
}

// Students

void inIowa(Sample& sample, StudentsRow& s) {
  s.IepValue = s.IsSpecialEducation ? 3 : 0;
  if (s.IsSpecialEducation) s.IepDate = sample.days[0];
  s.PreschoolAttendance = s.Grade == 0 && sample.random.percent(70) ? 2 : 0;
  if (s.Grade == senior && s.IsMember) {
    s.IA_DiplomaCategory = s.QELRecordNumber % 8 != 0;  // the others are left for Assign Seniors a Diploma Category
    s.IA_GradFollowupLocation = sample.random.percent(80) ? 1 : 2;
    s.IA_GradFollowupType = static_cast<std::uint8_t>(sample.random.from(1, 6));
  }
  if (s.QELRecordNumber == 17 || s.QELRecordNumber == 41) s.LepPart = 1;  // and their language is not entered
}

void inSouthDakota(Sample& sample, StudentsRow& s) {
  s.SD_StatusStartDate = Date_ToText(sample.days[0]);          // as every new student has it
  s.SocialSecurityNumber = Fmt("000%06d", s.QELRecordNumber);  // no real one begins like this
  if (s.Race == 3 || s.Race == 4) s.Race = 7 - s.Race;         // the state swaps these codes
  if (sample.random.percent(4)) {
    s.ResidentDistrict += 1;
    s.SD_EnrollmentStatus = 3;  // open enrolled
  }
  if (!s.IsSpecialEducation) return;
  const bool speech = sample.random.percent(40);
  s.MN_SpecialEdEvalSetting = speech ? 1 : 2;
  s.PrimaryDisability = speech ? 10 : 5;
  s.SD_InstPgmType = speech ? 3 : 1;
  (speech ? s.SD_SpeechLanguageTherapy : s.SD_OccupationalTherapy) =
      static_cast<std::int16_t>(5 * sample.random.from(1, 4));
}

void inWisconsin(Sample& sample, StudentsRow& s) {
  s.NativeLanguage = "eng";
  s.IA_DiplomaCategory = s.Grade == senior && s.IsMember;
  if (!s.IsSpecialEducation) return;
  const bool speech = sample.random.percent(40);
  s.PrimaryDisability = speech ? 9 : 6;
  s.SD_MultipleDisability1 = !speech && sample.random.percent(25) ? 9 : 0;
  s.EducationEnvironment = s.Grade == 0 ? 27 : 1;
}

void inNebraska(Sample& sample, StudentsRow& s) {
  s.County = 0;  // full time
  s.ResidentDistrict = s.AttendingDistrict = OwnDistrict();
  if (s.Grade <= 5 && sample.random.percent(15)) {
    s.MN_TitleOneParticipation = 'Y';
    s.IsTitle1Math = sample.random.percent(50);
  }
  if (!s.IsSpecialEducation) return;
  s.PrimaryDisability = static_cast<std::uint8_t>(sample.random.from(1, 4));
  s.SpecialEducationDate = sample.days[0];
  s.SpecialEdRelatedServices = 8;
  s.SpecialEdSetting = 10;
  s.IsSpecialEdSchoolAgeIndicator = true;
  s.SpecialEdPercentage = static_cast<std::uint8_t>(5 * sample.random.from(1, 6));
}

bool setDates(Sample& sample, const std::vector<StudentsRow>& students) {
  std::vector<StudentValue> entries, graduations;
  for (const StudentsRow& s : students) {
    entries.push_back({s.StuRefNum, Arg_Date(sample.days[sample.stays[s.QELRecordNumber].first])});
    if (s.Grade == senior && s.IsMember) graduations.push_back({s.StuRefNum, Arg_Date(sample.days.back())});
  }
  return SqlSucceeded(SqlSetColumn(sample.errors, names::StuContactRefOther, "EntryDateSchool", entries)) &&
         SqlSucceeded(SqlSetColumn(sample.errors, names::StuContactRefOther, "GraduationDate", graduations));
}

// Some newcomers have only the old race code, which Initialize Race carries over.
bool withholdRaces(Sample& sample, const std::vector<StudentsRow>& students) {
  constexpr int white = 5;
  std::vector<StudentValue> unset;
  for (const StudentsRow& s : students)
    if (s.Race == white && sample.stays[s.QELRecordNumber].first > 0) unset.push_back({s.StuRefNum, Arg(0)});
  return SqlSucceeded(SqlSetColumn(sample.errors, names::StuContactRefOther, "EthnicityWhite", unset));
}

// As Set-up Student Data and the Fall capture's calculation leave them, except for days without school.
bool addStatuses(Sample& sample, const std::vector<StudentsRow>& students) {
  std::unordered_map<std::uint32_t, AttendanceRec> attendance;
  if (!SqlSucceeded(
          LoadFileIntoMem_Attendance(sample.errors, [&](std::uint32_t student) { return &attendance[student]; })))
    return false;
  sims::Statuses statuses;
  for (const StudentsRow& s : students) {
    const AttendanceTotals totals = AccumulateAttendanceTotals(attendance[s.StuRefNum], {0, fallCapture - 1});
    const double present = (totals[TotalOf::PresentAm] + totals[TotalOf::PresentPm]) / 2;
    statuses[s.StuRefNum] = {.PercentEnrolled = 100,
                             .MembershipDays = static_cast<std::int16_t>(10 * (present + totals[TotalOf::DaysAbsent])),
                             .DaysAttended = static_cast<std::int16_t>(10 * present),
                             .StatusStartDate = static_cast<std::int16_t>(sample.stays[s.QELRecordNumber].first + 1),
                             .Quasigrade = static_cast<std::uint8_t>(GradeLevelIndex(s))};
  }
  return SqlSucceeded(SqlWriteStudents_Sims(sample.errors, statuses));
}

bool addProgramFacts(Sample& sample, const std::vector<StudentsRow>& students) {
  return std::ranges::all_of(students, [&](const StudentsRow& s) {
    std::vector<ProgramFactRecord> facts;
    if (s.Grade >= 10 && sample.random.percent(30))
      facts.push_back({static_cast<std::int16_t>(sample.random.from(101, 117)), 1001, 0, sample.days[0]});
    if (sample.random.percent(1)) facts.push_back({301, 3002, 0, sample.days[sample.random.from(1, 60)]});
    return facts.empty() || SqlSucceeded(SqlWriteStudent_ProgramFacts(sample.errors, s.StuRefNum, facts));
  });
}

bool withholdNewIds(Sample& sample, std::vector<StudentsRow>& students) {
  const bool inIowa = sample.order.state == Iowa;
  const std::string district = Fmt("%04d", sample.place.districtNumber);
  FileWriter answer(inIowa ? Join::Tab : Join::Quoted);
  answer.add({inIowa ? "TH" : "01", Date_ToText(sample.days[0], true), "00001", district});
  for (StudentsRow& s : students) {
    if (sample.stays[s.QELRecordNumber].first == 0 || !s.IsMember || !sample.random.percent(50)) continue;
    const std::string id = std::exchange(s.GeneralStateID, "").str(), last = s.LastName.str(),
                      first = s.FirstName.str(), born = BirthDateText(s), sex(1, s.Gender), number = num(s.StudentID);
    if (inIowa)
      answer.add({"ID", "", district, last, first, "", "", sex, born, "", number, "", "", id, district});
    else
      answer.add({"03", number, "", id, first, s.MiddleName.str(), last, "", born, sex, "", "", "", ""});
  }
  answer.add({inIowa ? "TT" : "04", "EOF"});
  return answer.save(sample.order.settings / (inIowa ? "State IDs.txt" : "State IDs.csv"));
}

bool addStateData(Sample& sample) {
  const int state = sample.order.state;
  if (state == Minnesota) return true;
  RegisterSysInfoTables(0, sample.order.year);
  if (!setSchoolData(sample)) return false;
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    if (!setSchoolData(sample) || (state != SouthDakota && !setCourseCodes(sample)) ||
        (state == Wisconsin && !letElementaryMarksPass(sample)))
      return false;
  }
  std::vector<StudentsRow> students;
  if (!SqlSucceeded(StudentsTable.all(sample.errors, {.order = "QELRecordNumber"}, students))) return false;
  std::erase_if(students, [&](auto& s) { return s.Grade > senior || s.QELRecordNumber >= std::ssize(sample.stays); });
  const std::map<int, void (*)(Sample&, StudentsRow&)> describe = {
      {Iowa, inIowa}, {SouthDakota, inSouthDakota}, {Wisconsin, inWisconsin}, {Nebraska, inNebraska}};
  for (StudentsRow& s : students) describe.at(state)(sample, s);
  if ((state == Iowa || state == Wisconsin) && !withholdNewIds(sample, students)) return false;
  AllOrNothing writing;
  return SqlSucceeded(StudentsTable.update(sample.errors, students)) && setDates(sample, students) &&
         (state != Wisconsin || withholdRaces(sample, students)) &&
         (state != SouthDakota || addStatuses(sample, students)) &&
         (state != Nebraska || addProgramFacts(sample, students)) && SqlSucceeded(writing.commit(sample.errors));
}

// What Iowa's import from the prior year finds.
bool addLastYearsStays(Sample& sample) {
  if (sample.order.state != Iowa) return true;
  const Seconds1904 firstDay = Date_RecordToSeconds({static_cast<std::int16_t>(sample.order.year - 1), 9, 6});
  ByStuRefNum<EnrollmentHistoryRecord> histories;
  for (const StudentsRow& s : sample.students)
    if (s.IsInUse && s.Grade > 0)
      histories[s.StuRefNum] = {{.ResidentDistrict = s.ResidentDistrict,
                                 .ResidentCounty = s.County,
                                 .FTE = s.FTE,
                                 .EntryCode = 1,
                                 .EntryDate = firstDay,
                                 .FosterCare = sample.random.percent(3)}};
  const OtherTables lastYear(sample.order.year - 1, 0);
  return SqlSucceeded(TableOf(names::EnrollmentHistoryV3)->create(sample.errors)) &&
         SqlSucceeded(SqlWriteStudents_EnrollmentHistoryV3(sample.errors, histories));
}
}  // namespace

const SampleStep step{"other states", {"attendance", "transcripts"}, addStateData};
const SampleStep lastYearStep{"last year's stays", {"last year"}, addLastYearsStays};
