#include "grades/transcripts/open_year.h"

#include "grades/gpa/gpa.h"
#include "grades/transcripts/transcript_courses.h"
#include "session/admin_info.h"
#include "session/codes/state_course_codes.h"
#include "session/course_table.h"
#include "session/session.h"
#include "session/student_index.h"

namespace {
constexpr int NeverCounts = 13;  // as a course's start grade
constexpr TermType EndOfYear = Term::Sem2;

const NewCoursesStruct& courseAt(int number) { return allCourses[static_cast<std::size_t>(number)]; }

int divisorOf(const NewCoursesStruct& course) {
  const TermType family = course.CourseTermType;
  if (family == Term::None) return 1;
  // A grade for the whole year is in the year's last section: the first has none, and the divisor is 1.
  const TermType section = family == Term::Year ? Term::Sem1 : family == Term::YrTri ? Term::Tri1 : family;
  return countedColumns(Counting::Credit, EndOfYear, section, course).divisor;
}

// Prefers the same number, otherwise the first of that name.
const TranscriptCourse* lastYearsCourse(const TranscriptTables& stored, const TranscriptCourse& course) {
  const std::string name = Str_TrimTrailing(course.CourseName);
  const auto named = [&](int number) {
    const TranscriptCourse* other = stored.course(course.Year - 1, number);
    return other && Str_CompareNoCase(Str_TrimTrailing(other->CourseName), name) == 0 ? other : nullptr;
  };
  const TranscriptCourse* found = named(course.CourseNum);
  for (int number = 1; !found && number < CourseCount; ++number) found = named(number);
  return found;
}

void carryCodes(const TranscriptTables& stored, TranscriptCourse& course) {
  const TranscriptCourse* from = stored.course(course.Year, course.CourseNum);
  if (!from || from->CourseArea == 0)
    if (const TranscriptCourse* earlier = lastYearsCourse(stored, course); earlier && earlier->CourseArea != 0)
      from = earlier;
  if (!from) return;
  using Course = TranscriptCourse;
  for (const auto code : {&Course::CourseArea, &Course::CourseTitle, &Course::NcesCourseLevel, &Course::SequenceTerm,
                          &Course::SequenceYear, &Course::Subject1, &Course::Subject2, &Course::Subject3})
    course.*code = from->*code;
}

void takeIdentifier(TranscriptCourse& course, std::string_view code) {
  const bool valid =
      code.size() > 5 && IsValidScedCourseLevel(code[5]) && IsValidScedSubjectArea(ScedSubjectArea(code));
  SetScedFieldsFromCode(course, valid || StateSelector != Iowa ? code : "");
}
}  // namespace

std::vector<TranscriptCourse> TranscriptCoursesOfOpenYear(const TranscriptTables& stored) {
  std::vector<TranscriptCourse> courses;
  for (int number = 1; number < CourseCount; ++number) {
    const NewCoursesStruct& offered = courseAt(number);
    TranscriptCourse course = NewTranscriptCourse(number, OpenTranscriptYear());
    course.CourseName = offered.CourseName;
    course.CourseWeight = Num_RoundDecimals(offered.Weight, 3);
    course.Divisor = static_cast<std::uint8_t>(divisorOf(offered));
    course.IsCourseInGPA = GpaStartGrade(offered) != NeverCounts;
    course.IsCourseInGCR = CreditStartGrade(offered) != NeverCounts;
    course.IsCourseOnReportCard = offered.IsReportCard;
    course.GradingScaleType = offered.GradingScale;
    if (course.Year < FirstScedYear)
      carryCodes(stored, course);
    else
      takeIdentifier(course, offered.ScedCode);
    course.CourseSite = offered.CourseType;
    course.AccredProgArea = offered.AccredProgramArea;
    SetInstitutionNumber(course, offered.CourseSite.view().size() <= 6 ? Num_FromText(offered.CourseSite) : 0);
    courses.push_back(course);
  }
  return courses;
}

std::vector<TranscriptGrade> TranscriptGradesOfOpenYear(const TranscriptTables& stored) {
  std::vector<TranscriptGrade> grades = TranscriptGradesOf(OpenTranscriptYear(), CurrentAdminInfo->GradeValues);
  for (TranscriptGrade& grade : grades) {
    const TranscriptGrade* known = stored.grade(grade.Year, grade.GradeNumber);
    if (known && Str_Trim(grade.GradeName).empty()) grade = *known;
  }
  return grades;
}

std::vector<TranscriptLine> TranscriptLinesOfSchedule(const StudentSummaryRecord& student,
                                                      const StuSchedGradesRec& schedule) {
  const int level = student.Grade <= 12 ? student.Grade : 0;
  std::vector<TranscriptLine> lines;
  for (const ScheduleSlot& slot : schedule.slots) {
    if (!IsCourseNumber(slot.course)) continue;
    const NewCoursesStruct& course = courseAt(slot.course);
    const std::optional<int> term = GetSectionTerm(slot.course, slot.section);
    if (!course.IsReportCard || !term) continue;
    const CountedColumns counted =
        countedColumns(Counting::ThroughTerm, EndOfYear, static_cast<TermType>(*term), course);
    for (std::size_t n = 0; n < static_cast<std::size_t>(counted.count); ++n)
      lines.push_back({.StuRefNum = student.StuRefNum,
                       .CourseNum = slot.course,
                       .Year = static_cast<std::int16_t>(OpenTranscriptYear()),
                       .TermNumber = counted.term[n],
                       .GradeNumber = gradeIn(slot.first, counted.column[n]),
                       .IsStudentInGPA = level >= GpaStartGrade(course),
                       .IsStudentInGCR = level >= CreditStartGrade(course),
                       .GradeLevel = static_cast<std::int16_t>(level),
                       .InstitutionProviding = SectionInUse(slot.course, slot.section)->InstitutionProviding});
  }
  return lines;
}
