#include "state/minnesota/capture/marss_files.h"

#include <algorithm>

#include "session/codes/student_codes.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace marss {
namespace {
using enum Pad;
using namespace std::string_literals;

std::string districtAndType(int grade) {
  if (District_ReportsGrades6To8ForAnother() && grade >= 6 && grade <= 8) return "404207";
  return Fmt("%4s%2s", StateDistrictNumberText.c_str(), DistrictTypeText.c_str());
}

const SchoolDataLine& preschoolData(const SchoolDataRecord& school) {
  return schoolDataOf(school, District_ReportsPreschoolAsEC() ? GradeEC : GradeKG);
}

std::string withZero(std::string grade) {
  std::ranges::replace(grade, ' ', '0');
  return grade;
}

std::string seasonAndYear(MarssSeason season) { return Fmt("%c%02d", static_cast<char>(season), springYear()); }

struct Grade {
  MarssSeason season;
  std::string district, code;
  SchoolDataLine data;
};

constexpr FileField<Grade> gradeFields[] = {
    {1, 1, Left, [](auto&) { return "A"s; }},
    {2, 3, Left, [](auto& r) { return seasonAndYear(r.season); }},
    {5, 6, Left, [](auto& r) { return r.district; }},
    {11, 3, Zeros, [](auto& r) { return num(r.data.BuildingNumber); }, "school number"},
    {14, 2, Left, [](auto& r) { return r.code; }},
    {16, 1, Left, [](auto& r) { return letter(r.data.TitleOne, ' '); }},
    {17, 7, Zeros, [](auto&) { return num(0); }},
    {24, 1, Left, [](auto& r) { return letter(r.data.KindergartenIndicator, ' '); }},
    {25, 3, Zeros, [](auto& r) { return num(r.data.SchoolGradeData03); }, "instructional days"},
    {28, 3, Zeros, [](auto& r) { return num(r.data.SchoolGradeData04); }, "noninstructional days"},
    {31, 3, Zeros, [](auto& r) { return num(r.data.SchoolGradeData05); }, "length of day"}};
constexpr FileLayout<Grade> GradeRecord{33, gradeFields};
static_assert(sound(GradeRecord));

struct Status {
  MarssSeason season;
  const SchoolCalendar& calendar;
  const RunStudent& student;
  const StudentSummaryRecord& summary;
  const GeneralStudentRow& general;
  const MarssStatusLine& line;
};

std::string filedDate(Seconds1904 date) {
  if (date == 0) return "0";
  const DateTimeFields fields = Date_SecondsToRecord(date);
  return Fmt("%04d%02d%02d", fields.year, fields.month, fields.day);
}

int schoolNumber(const Status& r) {
  const SchoolDataRecord& school = schoolOf(r.summary);
  return (isPreschool(r.line) ? preschoolData(school) : schoolDataOf(school, r.line.Grade)).BuildingNumber;
}

int accountableSchool(const Status& r) {
  const int school = isOfKind(r.line, LineKind::Nonresident) ? r.general.AccountableBuilding : schoolNumber(r);
  return school > 999 ? 0 : school;
}

int transportingDistrict(const Status& r) {
  return r.line.TransportingDistNum ? r.line.TransportingDistNum : ownDistrict();
}
int transportingType(const Status& r) {
  return r.line.TransportingDistNum ? r.line.TransportingDistType : Num_FromText(DistrictTypeText);
}

std::string raceLetters(const Status& r) {
  std::string letters;
  for (const auto answer : RaceAnswers) letters += yOrN(IsYesCode(r.student.contacts->*answer));
  return letters;
}

bool IsMarssNameChar(char c) {
  constexpr std::string_view others = " -'\x8A\x8C\x8E\x9A\x9C\x9E\x9F";  // with the accented letters below 0xC0
  const bool isAccented = static_cast<unsigned char>(c) >= 0xC0 && c != '\xD7' && c != '\xF7';
  return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || isAccented || others.find(c) != others.npos;
}

std::string cleanName(std::string_view stored) {
  std::string name(stored);
  std::ranges::replace_if(name, std::not_fn(IsMarssNameChar), ' ');
  return Str_TrimLeading(name);
}

constexpr FileField<Status> statusFields[] = {
    {1, 1, Left, [](auto&) { return "B"s; }},
    {2, 3, Left, [](auto& r) { return seasonAndYear(r.season); }},
    {5, 13, Left, [](auto& r) { return marssNumber(r.summary); }},
    {18, 9, Zeros, [](auto&) { return num(0); }},
    {27, 6, Left, [](auto& r) { return districtAndType(r.summary.Grade); }},
    {33, 3, Zeros, [](auto& r) { return num(schoolNumber(r)); }, "school number"},
    {36, 2, Left, [](auto& r) { return withZero(gradeText(r.line)); }},
    {38, 4, Zeros, [](auto& r) { return num(r.line.ResidentDistrictNumber); }, "resident district"},
    {42, 2, Zeros, [](auto& r) { return num(r.line.DistrictType); }, "district type"},
    {44, 3, Zeros, [](auto& r) { return num(accountableSchool(r)); }, "accountable school"},
    {47, 2, Zeros, [](auto& r) { return num(r.line.StateAidCategory); }, "state aid category"},
    {49, 8, Zeros, [](auto& r) { return filedDate(r.calendar.date(r.line.StatusStartDate)); }},
    {57, 2, Zeros, [](auto& r) { return num(r.line.LastLocationOfAttendance); }, "last location"},
    {59, 2, Zeros, [](auto& r) { return num(r.line.StatusEndCode); }, "status end code"},
    {61, 8, Zeros, [](auto& r) { return filedDate(r.calendar.date(r.line.StatusEndDate)); }},
    {69, 3, Zeros, [](auto& r) { return num(r.line.PercentEnrolled); }, "percent enrolled"},
    {72, 5, Zeros, [](auto& r) { return num(r.line.IsHomeBound ? 0 : r.line.DaysAttended); }, "days attended"},
    {77, 4, Zeros, [](auto& r) { return num(r.line.MembershipDays); }, "membership days"},
    {81, 1, Left, [](auto& r) { return yOrN(r.line.IsPSEOParticipation); }},
    {82, 4, Zeros, [](auto& r) { return num(r.line.PSEOHours); }, "PSEO hours"},
    {86, 1, Left, [](auto& r) { return yOrN(r.line.IsHomeBound); }},
    {87, 1, Zeros, [](auto& r) { return num(r.line.SpecialEdEvalStatus); }, "evaluation status"},
    {88, 2, Zeros, [](auto& r) { return num(r.line.SpecialEdInstrSetting); }, "instructional setting"},
    {90, 1, Left, [](auto& r) { return yOrN(r.summary.LepPart); }},
    {91, 8, Zeros, [](auto& r) { return filedDate(r.summary.LepPart ? r.summary.EllPlacementDate : 0); }},
    {99, 1, Left, [](auto& r) { return yOrN(r.summary.IsGifted); }},
    {100, 1, Left, [](auto& r) { return letter(r.summary.Gender, ' '); }},
    {101, 1, Zeros, [](auto& r) { return num(RaceOrWhite(r.summary)); }, "race"},
    {102, 4, Zeros, [](auto& r) { return num(r.summary.BirthYear); }, "birth year"},
    {106, 2, Zeros, [](auto& r) { return num(r.summary.BirthMonth); }, "birth month"},
    {108, 2, Zeros, [](auto& r) { return num(r.summary.BirthDate); }, "birth day"},
    {110, 3, Zeros, [](auto& r) { return num(Num_FromText(r.general.NativeLanguage)); }},
    {113, 2, Zeros, [](auto& r) { return num(r.line.PrimaryDisability); }, "primary disability"},
    {115, 2, Zeros, [](auto& r) { return num(r.line.TransportationCode); }, "transportation category"},
    {117, 1, Zeros, [](auto& r) { return num(r.general.MN_EconomicIndicator); }, "economic indicator"},
    {118, 1, Left, [](auto& r) { return yOrN(isMigrant(r.general)); }},
    {119, 1, Left, [](auto& r) { return yOrN(MarssLine_TitleI(r.student, r.line)); }},
    {120, 1, Left, [](auto& r) { return yOrN(r.general.Homeless); }},
    {121, 4, Zeros, [](auto& r) { return num(transportingDistrict(r)); }, "transporting district"},
    {125, 2, Zeros, [](auto& r) { return num(transportingType(r)); }, "transporting district type"},
    {127, 1, Left, [](auto& r) { return yOrN(r.general.MN_WardOfState); }},
    {128, 1, Left, [](auto& r) { return yOrN(r.general.MN_IndependentStudy); }},
    {133, 5, Zeros, [](auto& r) { return num(r.line.SpecialEdServHours); }, "service hours"},
    {138, 1, Left, [](auto& r) { return yOrN(r.general.OptOutMinnesotaCare); }},
    {151, 6, Left, raceLetters},
    {157, 1, Left, [](auto& r) { return yOrN(r.summary.IsPseoConcurrent); }},
    {158, 10, Right, [](auto& r) { return num(r.summary.StudentID); }},
    {168, 40, Left, [](auto& r) { return cleanName(r.summary.LastName); }},
    {208, 40, Left, [](auto& r) { return cleanName(r.summary.FirstName); }},
    {248, 40, Left, [](auto& r) { return cleanName(r.summary.MiddleName); }},
    {288, 5, Left, [](auto& r) { return r.summary.SuffixName.str(); }}};
constexpr FileLayout<Status> StatusRecord{292, statusFields};
static_assert(sound(StatusRecord));
}  // namespace

std::string fileName(char kind, MarssSeason season) { return kind + reportingUnit() + "." + seasonAndYear(season); }

FileWriter schoolFile(MarssSeason season, std::span<const GradesInUse> schools) {
  FileWriter file(Join::Fixed);
  for (const GradesInUse& inUse : schools) {
    const SchoolDataRecord& school = schoolOf(inUse.building);
    for (const int grade : inUse.grades) {
      SchoolDataLine data = schoolDataOf(school, grade);
      if (!isKindergarten(grade)) data.KindergartenIndicator = ' ';
      file.add(GradeRecord, {season, districtAndType(grade - GradeKG), withZero(gradeText(grade)), data},
               "Grade " + gradeText(grade));
    }
    if (!inUse.preschool) continue;
    const SchoolDataLine& preschool = preschoolData(school);
    file.add(GradeRecord,
             {season,
              districtAndType(0),
              "PS",
              {.BuildingNumber = preschool.BuildingNumber, .TitleOne = preschool.TitleOne}},
             "Grade PS");
  }
  return file;
}

bool isReported(const MarssStatusLine& line) { return !District_ReportsPreschoolOnly() || isPreschool(line); }

FileWriter studentFile(MarssSeason season, std::span<const RunStudent> students, const SchoolCalendar& calendar) {
  FileWriter file(Join::Fixed);
  for (const RunStudent& student : students)
    for (const MarssStatusLine& line : student.lines)
      if (isReported(line))
        file.add(StatusRecord, {season, calendar, student, *student.summary, *student.general, line},
                 FormatStudentName_LastFirst(*student.summary));
  return file;
}
}  // namespace marss
