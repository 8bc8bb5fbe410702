#include "grades/transcripts/electronic/student_record.h"

#include <algorithm>

#include "grades/transcripts/electronic/optional_fields.h"
#include "grades/transcripts/transcript_courses.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/language_codes.h"
#include "session/codes/state_course_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/test_codes.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "state/iowa/district_directory.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace transcripts {
namespace {
using Values = std::vector<std::string>;  // none: the element is left out
using Record = const ExchangeRecord&;
using Contact = const ContactRecord&;
using enum ETranscriptOptionalField;
constexpr int WorkPhone = 20, PrimaryContact = 1;

Values always(std::string_view text) { return {std::string(text)}; }
Values when(bool condition, std::string_view text) { return condition ? always(text) : Values(); }
Values unlessEmpty(std::string_view text) { return when(!text.empty(), text); }
const char* yesNo(bool yes) { return yes ? "Yes" : "No"; }
Values answer(bool yes) { return always(yesNo(yes)); }
bool chosen(Record r, ETranscriptOptionalField field) {
  return r.school.data.IsOptionalChecked[static_cast<std::size_t>(field)];
}
Values optional(Record r, ETranscriptOptionalField field, std::string_view text) {
  return when(chosen(r, field), text);
}

Values withoutAmpersands(std::string_view text) {
  std::string plain;
  for (const char c : text) plain += c == '&' ? "and" : std::string(1, c);
  return {plain};
}

std::string dateText(Seconds1904 date) {
  const DateTimeFields day = Date_SecondsToRecord(date);
  return date ? Fmt("%04d-%02d-%02d", day.year, day.month, day.day) : "";
}
Values today(Record) { return always(dateText(Date_Now())); }
std::string twoDecimals(double value) { return Fmt("%0.2f", Num_RoundDecimals(value, 2)); }

int ownDistrict() { return Num_FromText(StateDistrictNumberText); }
Values ownSchoolCode(Record) { return always(Fmt("%04d%04d", ownDistrict(), Num_FromText(StateSchoolNumberText))); }

// If the state's directory is missing, a district knows at least its own names.
Values districtName(int district) {
  const std::string listed = IowaDirectory_DistrictName(StateSelector, district);
  return withoutAmpersands(listed.empty() && district == ownDistrict() ? DistrictNameText : listed);
}
Values ownSchoolName(Record) {
  const std::string listed =
      IowaDirectory_BuildingName(StateSelector, ownDistrict(), Num_FromText(StateSchoolNumberText));
  return withoutAmpersands(listed.empty() ? BuildingNameText : listed);
}

EnrollmentHistoryRecord lastStay(Record r) {
  if (!r.enrollment.empty()) return r.enrollment.back();
  return {.ResidentDistrict = ownDistrict(), .FosterCare = static_cast<std::uint8_t>(FosterCare_IA().standardCode())};
}

Values gradeLevel(Record r) {
  constexpr int preschool = 1;
  if (r.summary->Grade != 0) return always(GradeCodeText2Digit(r.summary->Grade));
  return always(GetKGGroupCode_Student(*r.summary, r.school.data) == preschool ? "PK" : "KG");
}

Values birthDate(Record r) {
  const StudentSummaryRecord& s = *r.summary;
  return always(BirthDateText(s).empty() ? "" : Fmt("%04d-%02d-%02d", s.BirthYear, s.BirthMonth, s.BirthDate));
}

// The demographic record

// clang-format off
constexpr XmlLine<ExchangeRecord> identity[] = {
    {"StudentDemographicRecord"},
    {"ReportingDate", today},
    {"StudentPersonalData"},
    {"LocalId", [](Record r) { return optional(r, LocalId, num(r.summary->StudentID)); }},
    {"StateProvinceId", [](Record r) { return always(r.summary->GeneralStateID); }},
    {"SSN", [](Record r) { return chosen(r, SocialSecurityNumber) ? unlessEmpty(r.summary->SocialSecurityNumber) : Values(); }},
    {"Name Type=\"04\""},
    {"LastName", [](Record r) { return always(r.summary->LastName); }},
    {"FirstName", [](Record r) { return always(r.summary->FirstName); }},
    {"MiddleName", [](Record r) { return unlessEmpty(r.summary->MiddleName); }},
    {"Suffix", [](Record r) { return chosen(r, Suffix) ? unlessEmpty(r.summary->SuffixName) : Values(); }},
    {"/Name"},
    {"DemographicsData"},
    {"RaceList"}};

struct Race {
  std::uint8_t StudentContactRef::*answer;
  const char* code;
};
constexpr Race races[] = {{&StudentContactRef::EthnicityIndian, "0998"}, {&StudentContactRef::EthnicityAsian, "0999"},
                          {&StudentContactRef::EthnicityBlack, "1000"}, {&StudentContactRef::EthnicityPacificIslander, "1001"},
                          {&StudentContactRef::EthnicityWhite, "1002"}};
constexpr XmlLine<Race> race[] = {{"Race"}, {"Code", [](const Race& each) { return always(each.code); }}, {"/Race"}};

constexpr XmlLine<ExchangeRecord> demographics[] = {
    {"/RaceList"},
    {"Gender", [](Record r) { return always(r.summary->Gender == 'M' ? "M" : "F"); }},
    {"BirthDate", birthDate},
    {"LanguageList"}, {"Language"},
    {"Code", [](Record r) { return always(LanguageIsoCodeOfStudent(*r.summary).value_or("")); }},
    {"/Language"}, {"/LanguageList"},
    {"/DemographicsData"}};

constexpr XmlLine<ContactRecord> addressStart[] = {{"AddressList"}, {"Address Type=\"0123\""}};
constexpr XmlLine<ContactRecord> street[] = {{"Street"}, {"Line1", [](Contact c) { return always(c.Address); }}, {"/Street"}};
constexpr XmlLine<ContactRecord> addressEnd[] = {
    {"City", [](Contact c) { return unlessEmpty(c.City); }},
    {"StateProvince", [](Contact c) { return unlessEmpty(c.State); }},
    {"Country", [](Contact) { return always("US"); }},
    {"PostalCode", [](Contact c) { return unlessEmpty(c.Zip); }},
    {"/Address"}, {"/AddressList"}};
constexpr XmlLine<std::string> phone[] = {
    {"PhoneNumberList"}, {"PhoneNumber Type=\"0096\""},
    {"Number", [](const std::string& number) { return always(number); }},
    {"/PhoneNumber"}, {"/PhoneNumberList"}};

constexpr XmlLine<ExchangeRecord> programs[] = {
    {"IDEA", [](Record r) { return optional(r, EarlyInterveningServices, yesNo(r.general->EarlyIntServCheck)); }},
    {"Migrant", [](Record r) { return optional(r, Migrant, yesNo(r.contacts->Migrant)); }},
    {"GiftedTalented", [](Record r) { return optional(r, Gifted, yesNo(r.summary->IsGifted)); }},
    {"ELL", [](Record r) { return answer(IsEnglishLearner_ELLStatus(r.summary->LepPart)); }},
    {"Homeless", [](Record r) { return optional(r, Homeless, yesNo(r.general->Homeless)); }},
    {"Section504", [](Record r) { return answer(r.general->IsHas504Plan); }},
    {"Immigrant", [](Record r) { return optional(r, Immigrant, yesNo(r.contacts->IsImmigrant)); }},
    {"/StudentPersonalData"},
    {"StudentContactsSummary"}};

constexpr XmlLine<ContactRecord> parentName[] = {
    {"Name Type=\"04\""},
    {"LastName", [](Contact c) { return withoutAmpersands(c.LastName); }},
    {"FirstName", [](Contact c) { return withoutAmpersands(c.FirstName); }},
    {"/Name"}};

constexpr XmlLine<ExchangeRecord> demographicExtensions[] = {
    {"/StudentContactsSummary"},
    {"SIF_ExtendedElements"},
    {"SIF_ExtendedElement Name=\"StudentDemographicRecordExtensions\""},
    {"itc:StudentDemographicRecordExtensions"},
    {"itc:HispanicLatino", [](Record r) { return answer(IsYesCode(r.contacts->EthnicityHispanic)); }},
    {"itc:FosterCareIndicator", [](Record r) { return optional(r, FosterCare, FosterCare_IA().label(lastStay(r).FosterCare)); }},
    {"itc:FreeLunch", [](Record r) { return answer(r.lunch->LunchStatus == 'F'); }},
    {"itc:ReducedPriceLunch", [](Record r) { return answer(r.lunch->LunchStatus == 'R'); }},
    {"itc:HealthInformation"},
    {"itc:Status", [](Record r) { return answer(r.hasHealthAlert); }},
    {"/itc:HealthInformation"},
    {"itc:ResidentDistrictCode", [](Record r) { return optional(r, ResidentDistrictCode, Fmt("%04d", lastStay(r).ResidentDistrict)); }}};
constexpr XmlLine<ExchangeRecord> residentDistrictName[] = {
    {"itc:ResidentDistrictName"},
    {"", [](Record r) { return districtName(lastStay(r).ResidentDistrict); }},
    {"/itc:ResidentDistrictName"}};
constexpr XmlLine<ExchangeRecord> demographicEnd[] = {
    {"itc:Title1TargetedAssistanceReading", [](Record r) { return answer(r.general->MN_TitleOneParticipation == 'Y'); }},
    {"itc:Title1TargetedAssistanceMathematics", [](Record r) { return answer(r.general->IsTitle1Math); }},
    {"itc:IEPIndicator", [](Record r) { return answer(r.general->IepValue); }},
    {"/itc:StudentDemographicRecordExtensions"}, {"/SIF_ExtendedElement"}, {"/SIF_ExtendedElements"},
    {"/StudentDemographicRecord"}};
// clang-format on

void writeAddress(XmlFile& file, Contact contact) {
  if (!contact.Address.empty() || !contact.City.empty() || !contact.State.empty() || !contact.Zip.empty()) {
    file.write(addressStart, contact);
    if (!contact.Address.empty()) file.write(street, contact);
    file.write(addressEnd, contact);
  }
  if (!contact.Phones[0].Number.empty()) file.write(phone, contact.Phones[0].Number.str());
}

void writeDemographicRecord(XmlFile& file, Record r) {
  const auto parents = contactsOf(r.run.rows.contacts(), r.summary->StuRefNum, {.type = PrimaryContact});
  file.write(identity, r);
  for (const Race& each : races)
    if (IsYesCode(r.contacts->*each.answer)) file.write(race, each);
  file.write(demographics, r);
  if (!parents.empty()) writeAddress(file, parents.front().contact);
  file.write(programs, r);
  for (int n = 0; const FoundContact& parent : parents) {
    const std::string tag = Fmt("ParentGuardian%d", ++n);
    file.tag(tag);
    file.write(parentName, parent.contact);
    file.tag("/" + tag);
  }
  file.write(demographicExtensions, r);
  if (chosen(r, ResidentDistrictName)) file.write(residentDistrictName, r);
  file.write(demographicEnd, r);
}

// The course history

struct CourseTaken {
  const ExchangeRecord& record;
  const TranscriptLine& line;
  TranscriptCourse course;  // blank if its year has none
};
using Taken = const CourseTaken&;

Values termSpanCode(const TranscriptLine& line) {
  constexpr struct {
    TermType last;
    const char* code;
  } spans[] = {{Term::None, "9999"}, {Term::Year, "0827"}, {Term::Sem2, "0828"},
               {Term::Qtr4, "0830"}, {Term::Tri3, "0829"}, {Term::Hex6, "0832"}};
  const auto span = std::ranges::find_if(spans, [&](const auto& each) { return line.TermNumber <= each.last; });
  return always(span == std::end(spans) ? "9999" : span->code);
}

// Since 2011-12 each section in the course table names its own institution.
Values institutionCode(Taken t) {
  const bool bySection = t.line.CourseNum < CourseCount && t.line.Year >= 2012;
  return always(FormatStateInstitutionCode(bySection
                                               ? DefaultToStateDistrictNumber(Num_FromText(t.line.InstitutionProviding))
                                               : GetInstitutionNumber(t.course)));
}

Values nationalCourseCode(Taken t) {
  const TranscriptCourse& c = t.course;
  double credit = c.Divisor ? courseCredit(c) : c.CourseWeight;
  if (t.record.school.carnegieDivisor > 0) credit /= t.record.school.carnegieDivisor;
  const auto hundredths = static_cast<int>(Num_RoundDecimals(credit * 100, 6));  // 0.29 must not become 28
  return when(c.CourseArea != 0, Fmt("%02d%02d%d%03d%d%d%d%d%d", c.CourseArea, c.CourseTitle, c.NcesCourseLevel,
                                     hundredths, c.SequenceTerm, c.SequenceYear, c.Subject1, c.Subject2, c.Subject3));
}

// clang-format off
constexpr XmlLine<TranscriptLine> termStart[] = {
    {"Term"}, {"TermInfoData"},
    {"SchoolYear", [](const TranscriptLine& line) { return always(num(line.Year)); }},
    {"TermSpan"}, {"Code", termSpanCode}, {"/TermSpan"},
    {"/TermInfoData"}, {"Courses"}};
constexpr XmlLine<TranscriptLine> termEnd[] = {{"/Courses"}, {"/Term"}};

constexpr XmlLine<CourseTaken> schoolAttended[] = {
    {"SchoolAttended"}, {"SchoolInfoData"},
    {"LocalId", institutionCode},
    {"SchoolName", institutionCode},
    {"/SchoolInfoData"}, {"/SchoolAttended"}};
constexpr XmlLine<CourseTaken> courseAndMark[] = {
    {"SchoolCourseInfoData"},
    {"CourseCode", [](Taken t) { return always(num(t.line.CourseNum)); }},
    {"NationalCourseCode", nationalCourseCode},
    {"CourseTitle", [](Taken t) { return withoutAmpersands(t.course.CourseName); }},
    {"/SchoolCourseInfoData"},
    {"MarkingPeriods"}, {"MarkingPeriod"},
    {"GradeLevelWhenTaken"},
    {"Code", [](Taken t) { return always(t.line.GradeLevel ? Fmt("%02d", t.line.GradeLevel) : "KG"); }},
    {"/GradeLevelWhenTaken"},
    {"MarkData"},
    {"Letter", [](Taken t) { return unlessEmpty(Str_Trim(lineGradeText(t.record.run.tables, t.line))); }},
    {"/MarkData"},
    {"CourseCreditsAttempted", [](Taken t) { return always(CreditText(courseCredit(t.course))); }},
    {"CourseCreditsEarned", [](Taken t) { return always(CreditText(lineCredit(t.record.run.tables, t.line))); }},
    {"/MarkingPeriod"}, {"/MarkingPeriods"},
    {"SIF_ExtendedElements"}, {"SIF_ExtendedElement Name=\"CourseExtensions\""}, {"itc:CourseExtensions"},
    {"itc:SCEDCourseCode", [](Taken t) { return unlessEmpty(FormatStateCourseId(t.course)); }},
    {"itc:CourseOrigination", [](Taken t) { return always(CourseOrigination_IA().second(ClampCourseOriginationIndex(t.course.CourseSite))); }},
    {"/itc:CourseExtensions"}, {"/SIF_ExtendedElement"}, {"/SIF_ExtendedElements"}};
// clang-format on

void writeCourseHistory(XmlFile& file, Record r) {
  const std::vector<TranscriptLine> lines = r.run.linesOf(r);
  file.tag("CourseHistory");
  for (const auto term :
       Groups_Of(lines, [](const TranscriptLine& line) { return std::pair(line.Year, line.TermNumber); })) {
    file.write(termStart, term.front());
    for (const TranscriptLine& line : term) {
      const TranscriptCourse* course = lineCourse(r.run.tables, line);
      const CourseTaken taken{r, line, course ? *course : TranscriptCourse{}};
      file.tag("Course");
      if (!line.IsTransferGrade) file.write(schoolAttended, taken);
      file.write(courseAndMark, taken);
      file.tag("/Course");
    }
    file.write(termEnd, term.front());
  }
  file.tag("/CourseHistory");
}

// The academic record

Values adjustedGpa(Record r) {
  const double best = r.school.data.MaxGpa;
  return always(twoDecimals(best > 0 ? r.academic.weightedGpa / best * 4 : 0));
}
std::string wholeDays(double days) { return num(static_cast<int>(days + 0.5)); }
using Score = const TestScoreRec&;

// clang-format off
constexpr XmlLine<ExchangeRecord> enrollment[] = {
    {"StudentAcademicRecord"},
    {"ReportingDate", today},
    {"StudentSchoolEnrollmentData"},
    {"GradeLevel"}, {"Code", gradeLevel}, {"/GradeLevel"},
    {"SchoolAttended"},
    {"LEAInfoData"},
    {"StateProvinceId", [](Record) { return always(Fmt("%04d", ownDistrict())); }},
    {"LEAName", [](Record) { return districtName(ownDistrict()); }},
    {"/LEAInfoData"},
    {"SchoolInfoData"},
    {"LocalId", ownSchoolCode},
    {"StateProvinceId", ownSchoolCode},
    {"SchoolName", ownSchoolName},
    {"SchoolContactList"}, {"SchoolContact"}, {"ContactInfo"},
    {"Name Type=\"04\""},
    {"LastName", [](Record r) { return always(r.school.contact.LastName); }},
    {"FirstName", [](Record r) { return withoutAmpersands(r.school.contact.FirstName); }},
    {"/Name"},
    {"PositionTitle", [](Record r) { return withoutAmpersands(GetContactPhoneDescriptionOfKind(r.school.contact, WorkPhone)); }}};
constexpr XmlLine<ExchangeRecord> enrollmentEnd[] = {
    {"/ContactInfo"}, {"/SchoolContact"}, {"/SchoolContactList"},
    {"/SchoolInfoData"}, {"/SchoolAttended"}, {"/StudentSchoolEnrollmentData"},
    {"DistrictEntryDate", [](Record r) { return optional(r, EntryDate, dateText(r.contacts->EntryDateDistrict)); }}};

constexpr XmlLine<ExchangeRecord> performance[] = {
    {"AcademicPerformanceSummary"},
    {"CumulativeGPA", [](Record r) { return when(!District_OmitsCumulativeGpa(), Fmt("%0.2f", r.academic.gpa)); }},
    {"ClassRank", [](Record r) { return when(r.academic.rank > 0, num(r.academic.rank)); }},
    {"ClassTotalNumber", [](Record r) { return always(num(r.academic.classSize)); }},
    {"GraduationDate", [](Record r) { return unlessEmpty(dateText(r.contacts->GraduationDate)); }},
    {"SIF_ExtendedElements"},
    {"SIF_ExtendedElement Name=\"AcademicPerformanceSummaryExtensions\""},
    {"itc:AcademicPerformanceSummaryExtensions"},
    {"itc:CumulativeSummary", [](Record r) { return answer(r.academic.complete); }},
    {"itc:MaximumGPA", [](Record r) { return always(twoDecimals(r.school.data.MaxGpa)); }},
    {"itc:MinimumGPA", [](Record r) { return always(twoDecimals(r.school.data.MinGpa)); }},
    {"itc:ExcessiveGPA", [](Record r) { return optional(r, ExcessiveGpa, yesNo(r.school.data.IsExcessiveGpa)); }},
    {"itc:CumulativeWeightedGPA", [](Record r) { return always(Fmt("%0.2f", r.academic.weightedGpa)); }},
    {"itc:WeightedClassRank", [](Record r) { return when(r.academic.weightedRank > 0, num(r.academic.weightedRank)); }},
    {"itc:RAIAdjustedGPA", adjustedGpa},
    {"/itc:AcademicPerformanceSummaryExtensions"}, {"/SIF_ExtendedElement"}, {"/SIF_ExtendedElements"},
    {"/AcademicPerformanceSummary"}};

constexpr XmlLine<TestScoreRec> assessment[] = {
    {"Assessment"},
    {"Name", [](Score s) { return withoutAmpersands(TestFamilies[static_cast<std::size_t>(GetFamilyOfTestCode(s.Test))].name); }},
    {"AdministrationDate", [](Score s) { return always(dateText(s.Date)); }},
    {"SubtestCategory", [](Score s) { return withoutAmpersands(FindTestCode(s.Test) ? FindTestCode(s.Test)->name : ""); }},
    {"TestScore", [](Score s) { return always(s.Score); }},
    {"/Assessment"}};

constexpr XmlLine<ExchangeRecord> academicEnd[] = {
    {"ActivityAwardHistory"}, {"ActivityAward"},
    {"Name", [](Record) { return always("Cardiopulmonary Resuscitation Course Completion"); }},
    {"InvolvementAmount", [](Record r) { return always(CPRCourseCompletion_IA().desc(r.contacts->CprCourseCompletion)); }},
    {"/ActivityAward"}, {"/ActivityAwardHistory"},
    {"SIF_ExtendedElements"},
    {"SIF_ExtendedElement Name=\"StudentAcademicRecordExtensions\""},
    {"itc:StudentAcademicRecordExtensions"},
    {"itc:DistrictExitDate", [](Record r) { return chosen(r, ExitDate) ? unlessEmpty(dateText(lastStay(r).ExitDate)) : Values(); }},
    {"itc:ExitCode", [](Record r) { return when(lastStay(r).ExitDate, WithdrawalCode().second(lastStay(r).ExitCode)); }},
    {"itc:DaysEnrolled", [](Record r) { return optional(r, DaysEnrolled, wholeDays(r.days.member)); }},
    {"itc:DaysPresent", [](Record r) { return optional(r, DaysPresent, wholeDays(r.days.present)); }},
    {"itc:GraduationStatus", [](Record r) { return answer(r.general->IA_DiplomaCategory && r.contacts->GraduationDate); }},
    {"/itc:StudentAcademicRecordExtensions"}, {"/SIF_ExtendedElement"}, {"/SIF_ExtendedElements"},
    {"/StudentAcademicRecord"}};
// clang-format on

void writeAcademicRecord(XmlFile& file, Record r) {
  file.write(enrollment, r);
  file.write(phone, GetContactPhoneOfKind(r.school.contact, WorkPhone));
  file.write(enrollmentEnd, r);
  writeCourseHistory(file, r);
  file.write(performance, r);
  if (const auto scores = r.run.scoresOf(r); chosen(r, Assessments) && !scores.empty()) {
    file.tag("AssessmentPerformanceHistory");
    for (const TestScoreRec& score : scores) file.write(assessment, score);
    file.tag("/AssessmentPerformanceHistory");
  }
  file.write(academicEnd, r);
}
}  // namespace

void writeStudentRecord(XmlFile& file, const ExchangeRecord& record) {
  writeDemographicRecord(file, record);
  writeAcademicRecord(file, record);
}
}  // namespace transcripts
