#include "state/minnesota/mccc/mccc_records.h"

#include <algorithm>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/progress.h"
#include "reports/file_layout.h"
#include "session/codes/minnesota_codes.h"

namespace minnesota {
namespace {
constexpr int schemaVersion = 2;

Values truth(bool is) { return one(is ? "true" : "false"); }
std::string printable(std::string_view text) { return filtered(text, TextClass::Printable); }

// A course; one of its sections; a term for which the section gives a grade; a student's grade.
struct Record {
  int number = 0, sectionNumber = 0;
  const McccFileOptions* options = nullptr;
  TermType term = Term::None;
  int divisor = 1;  // of the course's credits
  const StudentSummaryRecord* student = nullptr;
  int mark = 0;

  const NewCoursesStruct& course() const { return allCourses[number]; }
  const CourseSectionRec& section() const { return course().Sections[sectionNumber - 1]; }
  int teacher() const { return GetSectionTeacher(number, sectionNumber).value_or(0); }
  int room() const { return GetSectionRoom(number, sectionNumber).value_or(0); }
  int site() const { return CurrentAdminInfo->RoomSites[room()]; }
  std::string place() const {
    return Fmt("Course:%03d Section:%02d Term:%s", number, sectionNumber, TermShortNames[term]);
  }
};
using R = const Record&;
using Lines = XmlLine<Record>;

std::string_view fileFolderOf(int teacher) { return CurrentAdminInfo->TeacherDemographics[teacher].FileFolder; }
Values localCourseCode(R r) { return one(num(r.number)); }
Values siteNumber(R r) { return one(Fmt("%03d", r.site())); }
Values zeroFilled(std::string_view code, std::size_t width) {
  return onlyIf(!code.empty(), std::string(width - std::min(width, code.size()), '0') + std::string(code));
}

// Courses

Values courseLevels(R r) {
  Values levels;
  for (const char level : CourseLevel().text(r.course().CourseLevel)) levels.push_back({level});
  return levels;
}

// clang-format off
constexpr Lines courseHead[] = {
    {"CourseRecord"},
    {"LocalCourseCode", localCourseCode},
    {"LocalTitle", [](R r) { return one(printable(r.course().CourseName)); }},
    {"SiteNumber", [](R) { return one(Fmt("%3s", StateSchoolNumberText.c_str())); }},
    {"StateCourseCode", [](R r) { return one(printable(r.course().ScedCode)); }}};
constexpr Lines levelLines[] = {{"CourseLevels"}, {"CourseLevel", courseLevels}, {"/CourseLevels"}};
constexpr Lines courseBody[] = {
    {"SequenceNumber", [](R r) { return one(num(ClampCourseSequence(r.course().SequenceNumber))); }},
    {"SequenceLimit", [](R r) { return one(num(ClampCourseSequence(r.course().SequenceLimit))); }},
    {"StandardAddressed", [](R r) { return one(StandardAddressed().text(r.course().StandardAddressed)); }},
    {"GradRequirementIndicator", [](R r) { return truth(r.course().IsGradRequirement); }},
    {"EndOfCourseIndicator", [](R r) { return truth(r.course().IsEndOfCourse); }}};
constexpr Lines collegeLines[] = {
    {"Colleges"}, {"College"},
    {"CollegeCourseLevel", [](R r) { return one({CourseLevel_CollegeLetter(r.course().CourseLevel)}); }},
    {"CollegeCode", [](R r) { return zeroFilled(r.course().CollegeCode, 6); }},
    {"CollegeCourseCode", [](R r) { return zeroFilled(r.course().CollegeCourseCode, 20); }},
    {"CollegeCourseCredits", [](R r) {
       return onlyIf(r.course().CollegeCreditEarned > 0, Num_DecimalText(r.course().CollegeCreditEarned, 3)); }},
    {"/College"}, {"/Colleges"}};
// clang-format on

bool hasStateCode(int course) { return !allCourses[course].ScedCode.empty(); }

// Sections

// Makes one record for each grade that the section gives in the year.
void eachGradedTerm(Record section, const std::function<void(Record, GradeColumn)>& take) {
  const CountedColumns graded = countedColumns(
      Counting::ThroughTerm, Term::Sem2, GetSectionTermCode(section.number, section.sectionNumber), section.course());
  section.divisor = graded.divisor;
  for (int n = 0; n < graded.count; ++n) {
    section.term = graded.term[n];
    take(section, graded.column[n]);
  }
}

// For all sections that have students, sorted by course name.
std::vector<Record> gradedTerms(const SectionTally& tally, const McccFileOptions& options) {
  std::vector<Record> records;
  for (const int course : BuildCourseSortIndex(CourseOrder::Name))
    for (const int section : ListActiveSectionsSorted(course))
      if (SectionTally_Get(course, section, tally) > 0)
        eachGradedTerm({course, section, &options}, [&](R record, GradeColumn) { records.push_back(record); });
  return records;
}

// Includes the sites of courses that are not reported.
void finishHeader(XmlFile& file, const std::vector<Record>& records) {
  Values sites;
  for (R record : records)
    if (record.site() && !std::ranges::count(sites, siteNumber(record)[0])) sites.push_back(siteNumber(record)[0]);
  static constexpr XmlLine<Values> lines[] = {{"Sites"},
                                              {"SiteNumber", [](const Values& all) { return all; }},
                                              {"/Sites"},
                                              {"VendorName", [](const Values&) { return one("QEL"); }},
                                              {"/Header"}};
  file.write(lines, sites);
}

Values periods(R r) {
  Values numbers;
  for (int n = 0; n <= r.course().BlockLength; ++n) numbers.push_back(num(r.section().Period + n));
  return numbers;
}
Values ownOr(int own, int usual) { return one(num(own ? own : usual)); }

// clang-format off
constexpr Lines sectionLines[] = {
    {"SiteNumber", siteNumber},
    {"Term"},
    {"AcademicYearNumber", [](R r) { return ownOr(r.course().AcademicYear, r.options->AcademicYear); }},
    {"CalendarNumber", [](R r) { return ownOr(r.course().Calendar, r.options->Calendar); }},
    {"TermType", [](R r) { return one(McccTermTypeText(r.term)); }},
    {"TermNumber", [](R r) { return one(num(McccTermNumber(r.term))); }},
    {"/Term"},
    {"LocalCourseCode", localCourseCode},
    {"SectionCode", [](R r) { return one(Fmt("%03d.%02d.%s", r.number, r.sectionNumber, TermShortNames[r.term])); }}};
constexpr Lines instructionLines[] = {
    {"Periods"}, {"PeriodNumber", periods}, {"/Periods"},
    {"MarkingIndicator", [](R r) { return truth(r.section().IsMarkingIndicator); }},
    {"InstructionMethodType", [](R r) { return one(InstructionMethod().text(r.section().DeliveryMethod)); }},
    {"InstructionLanguageType", [](R r) {
       return onlyIf(IsInstructionLanguageCourseCode(r.course().ScedCode), Fmt("%03d", r.section().InstructionLanguage)); }},
    {"InstructionMinutesPerTerm", [](R r) { return one(num(r.section().InstructionMinutesPerTerm)); }},
    {"FixedPeriodIndicator", [](R r) { return truth(r.options->FixedPeriod); }}};

struct Staff {
  int teacher;
  bool ofRecord;
};
constexpr XmlLine<Staff> staffLines[] = {
    {"StaffRecord"},
    {"FileFolderNumber", [](const Staff& s) { return one(std::string(fileFolderOf(s.teacher))); }},
    {"TeacherOfRecordIndicator", [](const Staff& s) { return truth(s.ofRecord); }},
    {"/StaffRecord"}};
// clang-format on

void writeStaff(XmlFile& file, R record) {
  const CourseSectionRec& section = record.section();
  file.tag("StaffRecords");
  file.write(staffLines, {record.teacher(), section.IsTeacherOfRecord_Primary});
  for (const Staff further : {Staff{section.AdditionalTeacher1, section.IsTeacherOfRecord_AddTeach1},
                              Staff{section.AdditionalTeacher2, section.IsTeacherOfRecord_AddTeach2},
                              Staff{section.AdditionalTeacher3, section.IsTeacherOfRecord_AddTeach3}})
    if (further.teacher > 0 && further.teacher < std::ssize(CurrentAdminInfo->TeacherDemographics))
      file.write(staffLines, further);
  file.close();
}

constexpr const char *noTeacher = " - no teacher assigned", *noRoom = " - no room assigned",
                     *noFileFolder = " - no teacher file folder number assigned to the teacher",
                     *noSite = " - no site number assigned to room";

// Students

enum RecordType { Scheduled, Project, IndependentStudy };  // all others: direct pay

bool earnsCredit(R r) { return r.student->Grade >= CreditStartGrade(r.course()) && GradeValueOf(r.mark).IsCredit; }
Values localCredits(R r) {
  const double share = earnsCredit(r) ? r.course().Weight / static_cast<double>(r.divisor) : 0;
  return one(share < 1 ? Fmt("0.%03d", static_cast<int>((share + 0.000001) * 1000))
                       : Fmt("%.3f", share));  // two thirds: 0.666
}
std::string collegeCredits(R r) { return Num_DecimalText(earnsCredit(r) ? r.course().CollegeCreditEarned : 0, 3); }
std::string markText(R r) { return Str_TrimTrailing(printable(GradeValueOf(r.mark).Name)); }
std::string name(std::string_view text) { return filtered(text, TextClass::Name); }
std::string who(const StudentSummaryRecord& s) {
  return Fmt("Student:%s, %s %s", s.LastName.c_str(), s.FirstName.c_str(), s.MiddleName.c_str());
}

// clang-format off
constexpr Lines studentLines[] = {
    {"Student"},
    {"StateStudentId", [](R r) { return one(stateStudentId(*r.student)); }},
    {"LastName", [](R r) { return one(name(r.student->LastName)); }},
    {"FirstName", [](R r) { return one(name(r.student->FirstName)); }},
    {"MiddleName", [](R r) { return unlessEmpty(name(r.student->MiddleName)); }},
    {"Suffix", [](R r) { return unlessEmpty(filtered(r.student->SuffixName, TextClass::LettersAndDigits)); }},
    {"Gender", [](R r) { return one(r.student->Gender == 'M' ? "M" : "F"); }},
    {"BirthDate", [](R r) { return isoBirthDate(*r.student); }},
    {"/Student"}};
constexpr Lines projectLines[] = {
    {"SiteNumber", siteNumber},
    {"StateCourseCode", [](R r) { return one(r.course().ScedCode.str()); }}};
constexpr Lines independentLines[] = {{"SiteNumber", siteNumber}, {"LocalCourseCode", localCourseCode}};
constexpr Lines markLines[] = {
    {"FileFolderNumber", [](R r) { return unlessEmpty(filtered(fileFolderOf(r.teacher()), TextClass::Digits)); }},
    {"LocalMarkEarned", [](R r) { return one(markText(r)); }},
    {"LocalCreditsEarned", localCredits},
    {"CollegeCreditsEarned", [](R r) {
       const bool dualEnrollment = CourseLevel().text(r.course().CourseLevel) == "D";
       return onlyIf(r.course().RecordType == Scheduled && dualEnrollment, collegeCredits(r)); }}};
constexpr Lines collegeMarkLines[] = {
    {"CollegeCode", [](R r) { return unlessEmpty(r.course().CollegeCode); }},
    {"CollegeCreditsEarned", [](R r) { return one(collegeCredits(r)); }},
    {"CollegeCourseCode", [](R r) { return unlessEmpty(r.course().CollegeCourseCode); }},
    {"CollegeCourseTitle", [](R r) { return unlessEmpty(r.course().LongCourseName); }}};

struct StudentRecordKind {
  const char *element, *markElement;
  std::span<const Lines> head, mark;
  bool needsMark;
};
constexpr StudentRecordKind studentRecordKinds[] = {
    {"ScheduledStudentRecord", "ScheduledStudentMark", sectionLines, markLines, false},
    {"ProjectStudentRecord", "UnscheduledStudentMark", projectLines, markLines, true},
    {"IndStudyStudentRecord", "UnscheduledStudentMark", independentLines, markLines, true},
    {"DirectPayStudentRecord", "CollegeMark", {}, collegeMarkLines, false}};
// clang-format on

void writeStudent(XmlFile& file, R record, IssueList& issues) {
  const std::size_t type = std::min<std::size_t>(record.course().RecordType, std::size(studentRecordKinds) - 1);
  const StudentRecordKind& kind = studentRecordKinds[type];
  const bool marked = record.section().IsMarkingIndicator;
  if (kind.needsMark && !record.mark) return;
  if (type == Scheduled && !record.site()) issues.add(record.place() + noSite);
  if (type == Scheduled && marked && markText(record).empty())
    issues.add(who(*record.student) + "  " + record.place() + " - no mark (grade) assigned");
  file.tag(kind.element);
  file.write(kind.head, record);
  file.write(studentLines, record);
  if (marked) {
    file.tag("StudentMarks");
    file.tag(kind.markElement);
    file.write(kind.mark, record);
    file.close(2);
  }
  file.close();
}
}  // namespace

XmlFile mcccCourseFile(const SectionTally& tally) {
  XmlFile file = beginSubmission("SERVSCourseSubmission", "DistrictCourseCatalogue_schema.xsd", schemaVersion);
  file.close();
  file.tag("CourseRecords");
  for (const int course : BuildCourseSortIndex(CourseOrder::Name)) {
    if (!hasStateCode(course) || !SectionTally_CourseHasSectioned(course, tally)) continue;
    const Record record{course};
    file.write(courseHead, record);
    if (CourseLevel_LetterCount(record.course().CourseLevel) > 0) file.write(levelLines, record);
    file.write(courseBody, record);
    if (CourseLevel_CollegeLetter(record.course().CourseLevel) != ' ') file.write(collegeLines, record);
    file.close();
  }
  return file;
}

XmlFile mcccStaffFile(const SectionTally& tally, const McccFileOptions& options, IssueList& issues) {
  const std::vector<Record> records = gradedTerms(tally, options);
  XmlFile file = beginSubmission("MCCCStaffSubmission", "DistrictStaffSection_schema.xsd", schemaVersion);
  finishHeader(file, records);
  file.tag("CourseSectionRecords");
  Progress progress(ExportingText, static_cast<int>(records.size()));
  for (int done = 0; R record : records) {
    progress.Set(done++);
    if (!hasStateCode(record.number)) continue;
    if (!record.teacher() || fileFolderOf(record.teacher()).empty())
      issues.add(record.place() + (record.teacher() ? noFileFolder : noTeacher));
    if (!record.room() || !record.site()) issues.add(record.place() + (record.room() ? noSite : noRoom));
    file.tag("CourseSectionRecord");
    file.write(sectionLines, record);
    file.write(instructionLines, record);
    writeStaff(file, record);
    file.close();
  }
  return file;
}

XmlFile mcccStudentFile(const StudentRun& run, const McccFileOptions& options, IssueList& issues) {
  XmlFile file = beginSubmission("MCCCStudentSubmission", "DistrictStudent_schema.xsd", schemaVersion);
  finishHeader(file, gradedTerms(BuildSectionTally(run), options));
  file.tag("StudentSectionRecords");
  const std::vector<RunStudent> students = run.students(Who::Marss);
  Progress progress(ExportingText, static_cast<int>(students.size()));
  for (int done = 0; const RunStudent& student : students) {
    progress.Set(done++);
    if (!IsValidMarssAlternateID(*student.summary)) issues.add(who(*student.summary) + " - invalid MARSS ID");
    for (const ScheduleSlot& slot : student.grades->slots) {
      if (!IsSectionActive(slot.course, slot.section)) continue;
      const Record taken{slot.course, slot.section,   &options, GetSectionTermCode(slot.course, slot.section),
                         1,           student.summary};
      if (Str_Trim(printable(taken.course().ScedCode)).empty()) continue;
      if (fileFolderOf(taken.teacher()).empty()) issues.add(taken.place() + noFileFolder);
      eachGradedTerm(taken, [&](Record graded, GradeColumn column) {
        graded.mark = gradeIn(slot.first, column);
        writeStudent(file, graded, issues);
      });
    }
  }
  return file;
}
}  // namespace minnesota
