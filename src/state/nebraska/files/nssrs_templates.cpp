#include "state/nebraska/files/nssrs_templates.h"

#include "session/codes/ell_homeless_codes.h"
#include "session/codes/language_codes.h"
#include "session/codes/nebraska_codes.h"
#include "session/codes/student_codes.h"
#include "students/student_values.h"

namespace nssrs {
namespace {
using enum Pad;

std::string isoDate(Seconds1904 date) {
  const DateTimeFields fields = Date_SecondsToRecord(date);
  return date ? Fmt("%04d-%02d-%02d", fields.year, fields.month, fields.day) : "";
}
std::string flag(bool yes) { return yes ? "1" : "2"; }

template <auto Member, class Row>
std::string flagOf(const Row& row) {
  return flag(valueOf(row, Member));
}
template <auto Member, class Row>
std::string districtOf(const Row& row) {  // "65-2005"
  constexpr std::size_t length = 6;
  std::string digits = num(valueOf(row, Member));
  return digits.insert(0, length - std::min(length, digits.size()), '0').insert(2, "-");
}
template <class Row>
std::string schoolYear(const Row&) {
  return num(springYear()) + "-06-30";
}
template <class Row>
std::string percentOfFullTime(const Row& row) {  // Nebraska keeps it in County
  constexpr int fullTime = 100;
  return num(row.summary->County ? row.summary->County : fullTime);
}
template <class Row>
std::string dateOfRow(const Row& row) {
  return isoDate(row.date);
}
template <int N>
std::string race(const Snapshot& s) {
  return GetNebraskaRaceCode(*s.contacts, N);
}

std::string birthDate(const Snapshot& s) {
  const Summary& born = *s.summary;
  return BirthDateText(born).empty() ? "" : Fmt("%04d-%02d-%02d", born.BirthYear, born.BirthMonth, born.BirthDate);
}
std::string language(const Snapshot& s) {
  const std::optional<int> code = LanguageCodeOfStudent(*s.summary);
  return code ? Fmt("%04d", *code) : "";
}
std::string lunch(const Snapshot& s) {
  return s.lunch->LunchStatus == 'F' ? "1" : s.lunch->LunchStatus == 'R' ? "2" : "0";
}
std::string honors(const Snapshot& s) {
  return flag(s.summary->Grade >= 9 && s.general->IsHonorsOrAdvancedPlacementCheck);
}

constexpr FileField<Snapshot> studentFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {4, 0, Cut, textOf<&Summary::GeneralStateID>},
    {9, 1, Cut, textOf<&Summary::MiddleName>},
    {10, 0, Cut, gradeOrGroupOf},
    {14, 0, Cut, birthDate},
    {15, 0, Cut, sexOf},
    {27, 0, Cut, race<1>},
    {41, 0, Cut, flagOf<&Summary::LepPart>},
    {42, 0, Cut, codeOf<&General::LepDuration, LEPDuration>},
    {44, 0, Cut, flagOf<&General::EarlyIntServCheck>},
    {53, 0, Cut, numberOf<&Personal::GradYear>},
    {70, 0, Cut, flagOf<&General::IsHas504Plan>},
    {73, 0, Cut, flagOf<&General::HomelessStuServCheck>},
    {79, 0, Cut, honors},
    {80, 0, Cut, flagOf<&General::IsHighAbilityLearnerCheck>},
    {83, 0, Cut, dateOfRow},
    {89, 0, Cut, [](auto& s) { return num(s.contacts->IsImmigrant ? 2 : 0); }},
    {93, 0, Cut, numberOf<&Summary::StudentID>},
    {95, 0, Cut, flagOf<&General::IsLepEligible>},
    {113, 0, Cut, codeOf<&General::RedesignatedEnglishFluent, RedesignatedEnglishFluent>},
    {117, 0, Cut, districtOf<&General::ResidentDistrict>},
    {120, 0, Cut, flagOf<&General::IsTeenParent>},
    {123, 0, Cut, language},
    {126, 0, Cut, textOf<&Summary::SuffixName>},
    {129, 0, Cut, flagOf<&Summary::IsGifted>},
    {131, 0, Cut, lunch},
    {133, 0, Cut, textOf<&Summary::LastName>},
    {134, 0, Cut, textOf<&Summary::FirstName>},
    {137, 0, Cut, percentOfFullTime},
    {144, 0, Cut, [](auto& s) { return GetNebraskaHispanicIndicator(*s.contacts); }},
    {146, 0, Cut, race<2>},
    {147, 0, Cut, race<3>},
    {148, 0, Cut, race<4>},
    {149, 0, Cut, race<5>},
};

std::string enrollmentCode(const EnrollmentChange& change) {  // codes unknown to the state become 100
  constexpr IntRange known[] = {{100, 103}, {200, 206}};
  return InRanges(known, Num_FromText(change.code)) ? change.code : "100";
}

constexpr FileField<EnrollmentChange> enrollmentFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {4, 0, Cut, textOf<&Summary::GeneralStateID>},
    {6, 0, Cut, dateOfRow},
    {7, 0, Cut, enrollmentCode},
    {9, 0, Cut, gradeOrGroupOf},
    {10, 0, Cut, numberOf<&Summary::ResidentStatus>},
};

constexpr FileField<AttendanceSummary> attendanceFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {4, 0, Cut, textOf<&Summary::GeneralStateID>},
    {5, 0, Cut, [](auto& s) { return isoDate(s.firstDate); }},
    {6, 0, Cut, [](auto& s) { return isoDate(s.lastDate); }},
    {7, 0, Cut, [](auto& s) { return Fmt("%.1f", s.present); }},
    {8, 0, Cut, [](auto& s) { return Fmt("%.1f", s.absent); }},
    {11, 0, Cut, percentOfFullTime},
    {13, 0, Cut, gradeOrGroupOf},
};

constexpr FileField<CourseGrade> gradeFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {7, 0, Cut, [](auto& grade) { return grade.section.teacher; }},
    {8, 0, Cut, textOf<&Summary::GeneralStateID>},
    {9, 0, Cut, [](auto&) { return num(0); }},
    {11, 0, Cut, [](auto& grade) { return grade.letter; }},
    {22, 0, Cut, [](auto& grade) { return num(grade.half); }},
    {26, 0, Cut, [](auto& grade) { return grade.section.sced; }},
    {27, 0, Cut, [](auto& grade) { return grade.section.number; }},
    {32, 0, Cut, [](auto& grade) { return grade.section.dualCredit; }},
    {33, 0, Cut, [](auto& grade) { return grade.section.institution; }},
};

constexpr FileField<Snapshot> specialEducationFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {5, 0, Cut, textOf<&Summary::GeneralStateID>},
    {6, 0, Cut, textOf<&Summary::LastName>},
    {7, 0, Cut, textOf<&Summary::FirstName>},
    {8, 1, Cut, textOf<&Summary::MiddleName>},
    {11, 2, Cut, codeOf<&Summary::PrimaryDisability, DisabilityCode>},
    {16, 0, Cut, codeOf<&General::SpecialEdRelatedServices, RelatedServices_NE>},
    {23, 0, Cut, flagOf<&General::IsAlternativeAssessment>},
    {32, 0, Cut, codeOf<&General::SpecialEdPlacementType, PlacementType_NE>},
    {33, 0, Cut, [](auto& s) { return isoDate(s.general->SpecialEducationDate); }},
    {34, 0, Cut, [](auto& s) { return isoDate(s.general->SpecialEdExitDate); }},
    {35, 0, Cut, dateOfRow},
    {44, 0, Cut, numberOf<&General::SpecialEdSetting>},
    {47, 0, Cut, yOrNOf<&General::IsSpecialEdSchoolAgeIndicator>},
    {48, 0, Cut, flagOf<&General::IsSpecialEdSurrogateAppointed>},
    {50, 0, Cut, numberOf<&General::SpecialEdPercentage>},
    {51, 0, Cut, codeOf<&General::SpecialEdPlacementReason, PlacementReason_NE>},
    {52, 0, Cut, codeOf<&General::SpecialEdExitReason, SpEdExitReason_NE>},
};

constexpr FileField<Snapshot> titleOneFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 0, Cut, schoolYear},
    {3, 0, Cut, textOf<&Summary::GeneralStateID>},
    {4, 0, Cut, schoolYear},
    {5, 0, Cut, [](auto& s) { return flag(s.general->MN_TitleOneParticipation == 'Y'); }},
    {6, 0, Cut, flagOf<&General::IsTitle1Math>},
    {7, 0, Cut, flagOf<&Summary::IsTitle1Science>},
    {8, 0, Cut, flagOf<&Summary::IsTitle1SocialStudy>},
    {12, 0, Cut, flagOf<&Summary::IsTitle1SocialWork>},
    {13, 0, Cut, flagOf<&Summary::IsTitle1Dental>},
    {20, 0, Cut, flagOf<&Summary::IsTitle1EarlyChildEducation>},
    {21, 0, Cut, flagOf<&Summary::IsTitle1VocCar>},
    {22, 0, Cut, flagOf<&Summary::IsTitle1Other>},
};

std::string participation(const ProgramFact& row) {
  const ProgramFactRecord& fact = row.fact;
  const bool mayHaveNone = fact.Type == ProgramFactType::Homeless || fact.Type == ProgramFactType::Rule18;
  return fact.Participation == 0 && mayHaveNone ? "0" : ProgramFactParticipation_NE().text(fact.Participation);
}

constexpr FileField<ProgramFact> programFactFields[] = {
    {1, 0, Cut, districtOf<&General::AttendingDistrict>},
    {2, 3, Zeros, numberOf<&General::BuildingNumber>},
    {3, 0, Cut, schoolYear},
    {4, 0, Cut, textOf<&Summary::GeneralStateID>},
    {5, 0, Cut, [](auto& row) { return ProgramFactType_NE().text(row.fact.Type); }},
    {6, 0, Cut, [](auto& row) { return isoDate(row.fact.BeginningDate); }},
    {7, 0, Cut, [](auto& row) { return isoDate(row.fact.EndingDate); }},
    {8, 0, Cut, [](auto& row) { return row.fact.SchoolCode.str(); }},
    {15, 0, Cut, [](auto& row) { return TechnicalSkills_NE().text(row.fact.TechnicalSkills); }},
    {18, 0, Cut, participation},
};
}  // namespace

constexpr FileLayout<Snapshot> studentTemplate{171, studentFields},
    specialEducationTemplate{52, specialEducationFields}, titleOneTemplate{24, titleOneFields};
constexpr FileLayout<EnrollmentChange> enrollmentTemplate{11, enrollmentFields};
constexpr FileLayout<AttendanceSummary> attendanceTemplate{13, attendanceFields};
constexpr FileLayout<CourseGrade> gradesTemplate{33, gradeFields};
constexpr FileLayout<ProgramFact> programFactsTemplate{22, programFactFields};
static_assert(sound(studentTemplate, Join::Tab) && sound(specialEducationTemplate, Join::Tab) &&
              sound(titleOneTemplate, Join::Tab) && sound(enrollmentTemplate, Join::Tab) &&
              sound(attendanceTemplate, Join::Tab) && sound(gradesTemplate, Join::Tab) &&
              sound(programFactsTemplate, Join::Tab));
}  // namespace nssrs
