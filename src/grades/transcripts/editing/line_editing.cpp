#include "grades/transcripts/editing/line_editing.h"

#include <algorithm>
#include <cctype>

#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_rows.h"
#include "session/rights.h"
#include "session/typed_school_year.h"
#include "sql/connection.h"
#include "students/records/student_records.h"

namespace transcripts {
namespace {
constexpr int GradeNumbers = 100;

// The first of these numbers with exactly the typed name, otherwise with that name in any case.
template <class NameOf>
std::optional<int> findNamed(const std::vector<int>& numbers, std::string_view typed, const NameOf& nameOf) {
  const std::string wanted = Str_Trim(typed);
  for (const bool exactly : {true, false})
    for (const int number : numbers)
      if (const std::string name = Str_Trim(nameOf(number));
          exactly ? name == wanted : !Str_CompareNoCase(name, wanted))
        return number;
  return {};
}

std::vector<int> numbersFrom(int first, int last) {
  std::vector<int> numbers;
  for (int number = first; number <= last; ++number) numbers.push_back(number);
  return numbers;
}

std::optional<int> FindCourseForLine(const TranscriptTables& tables, const TranscriptLine& line,
                                     std::string_view typed) {
  if (Str_Trim(typed).empty()) return 0;
  std::vector<int> numbers = TranscriptCourseNumbers(line.Year);
  std::erase_if(numbers, [&](int number) {  // every number below 600 has a row
    const TranscriptCourse* course = tables.course(line.Year, number);
    return !course || Str_Trim(course->CourseName).empty();
  });
  // In those years the second semester had its own courses.
  if (line.TermNumber == Term::Sem2 && line.Year >= 1981 && line.Year <= 1996)
    std::ranges::stable_partition(numbers, [](int number) { return InRanges({&SecondSemesterCourses, 1}, number); });
  if (const auto named = findNamed(numbers, typed, [&](int n) { return tables.course(line.Year, n)->CourseName; }))
    return named;
  if (Str_IsDigits(typed) && std::ranges::count(numbers, Num_FromText(typed))) return Num_FromText(typed);
  return {};
}

std::optional<int> FindTranscriptGrade(const TranscriptTables& tables, const TranscriptLine& line,
                                       std::string_view typed) {
  if (Str_Trim(typed).empty()) return 0;
  const TranscriptCourse* course = lineCourse(tables, line);
  if (!course) return {};
  return findNamed(numbersFrom(1, GradeNumbers - 1), typed, [&](int number) {
    const TranscriptGrade* grade = tables.grade(line.Year, number, course->GradingScaleType);
    return grade ? grade->GradeName.str() : "";
  });
}

std::string gradeNamesOf(const TranscriptTables& tables, int year) {  // "I, F, D, C"
  std::string names;
  for (int number = 1; number < GradeNumbers; ++number)
    if (const TranscriptGrade* grade = tables.grade(year, number))
      Str_AppendTo(names, ", ", Str_Trim(grade->GradeName));
  return names;
}

std::string gradesExpected(const TranscriptTables& tables, int year) {
  const std::string names = gradeNamesOf(tables, year), text = TranscriptYearText(year);
  return names.empty() ? text + " has no transcript grades yet." : "The grades of " + text + " are " + names + ".";
}

// Changes the line to `moved` with this course. `moved` may be in another year.
std::string moveTo(const TranscriptTables& tables, TranscriptLine& line, TranscriptLine moved, int course) {
  const std::string grade = lineGradeText(tables, line);
  moved.CourseNum = static_cast<std::int16_t>(course);
  const std::optional<int> number = course == 0 ? 0 : FindTranscriptGrade(tables, moved, grade);
  if (!number)
    return Fmt("This would delete the line's grade \"%s\".  %s", Str_Trim(grade).c_str(),
               gradesExpected(tables, moved.Year).c_str());
  moved.GradeNumber = static_cast<std::int16_t>(*number);
  line = moved;
  return "";
}

std::string lineText(const TranscriptTables& tables, const TranscriptLine& line) {  // "16-17 ALGEBRA B"
  return Str_Trim(TranscriptYearText(line.Year) + " " + LineCourseName(tables, line) + " " +
                  lineGradeText(tables, line));
}

// A line moved to another year, term or course is still the same one. Otherwise it could count twice.
const SameRow<TranscriptLine> sameLine{
    .byKey =
        [](const TranscriptLine& a, const TranscriptLine& b) {
          return a.Year == b.Year && a.TermNumber == b.TermNumber && a.CourseNum == b.CourseNum;
        },
    .byRest =
        [](TranscriptLine a, const TranscriptLine& b) {
          const int moves = (a.Year != b.Year) + (a.TermNumber != b.TermNumber) + (a.CourseNum != b.CourseNum);
          a.Year = b.Year;
          a.GradeLevel = b.GradeLevel;
          a.TermNumber = b.TermNumber;
          a.CourseNum = b.CourseNum;
          return moves == 1 && a == b;
        }};
}  // namespace

int GradeLevelForYear(int year, int gradeNow) { return std::clamp(gradeNow - (OpenTranscriptYear() - year), 0, 12); }

std::string typeYear(const TranscriptTables& tables, TranscriptLine& line, std::string_view typed, int gradeNow) {
  const int first = SchoolYear_FromTyped(typed).value_or(-1);
  if (first < 0 || (first > 40 && first < 80))
    return "Type a school year such as " + TranscriptYearText(OpenTranscriptYear()) + ".";
  TranscriptLine moved = line;
  moved.Year = static_cast<std::int16_t>((first < 80 ? 2000 : 1900) + first + 1);
  moved.GradeLevel = static_cast<std::int16_t>(GradeLevelForYear(moved.Year, gradeNow));
  if (line.CourseNum == 0) {
    tables.warnOfMissingYears({&moved, 1});
    line = moved;
    return "";
  }
  const std::string name = LineCourseName(tables, line), year = TranscriptYearText(moved.Year);
  const int course = FindCourseForLine(tables, moved, name).value_or(0);
  if (course == 0)
    return Fmt("This would delete the course and its grade: the transcript courses of %s have no %s.", year.c_str(),
               name.empty() ? Fmt("course %d", line.CourseNum).c_str() : name.c_str());
  return moveTo(tables, line, moved, course);
}

std::string typeTerm(TranscriptLine& line, std::string_view typed) {
  const auto term = findNamed(numbersFrom(Term::None, Term::YrTri), typed,
                              [](int number) { return TermShortNames[static_cast<std::size_t>(number)]; });
  if (!term) return "The terms are Yr, S1, S2, Q1 to Q4, T1 to T3 and H1 to H6.";
  line.TermNumber = static_cast<TermType>(*term);
  return "";
}

std::string typeCourse(const TranscriptTables& tables, TranscriptLine& line, std::string_view nameOrNumber) {
  const std::string grade = Str_Trim(lineGradeText(tables, line));
  if (Str_Trim(nameOrNumber).empty() && !grade.empty())
    return Fmt("This would delete the line's grade \"%s\".  To remove the whole line, use Delete.", grade.c_str());
  if (const auto course = FindCourseForLine(tables, line, nameOrNumber)) return moveTo(tables, line, line, *course);
  return "Type the name or the number of a course of " + TranscriptYearText(line.Year) + ".";
}

std::string typeGrade(const TranscriptTables& tables, TranscriptLine& line, std::string_view name) {
  const auto grade = FindTranscriptGrade(tables, line, name);
  if (!grade) return line.CourseNum == 0 ? "Type the course first." : gradesExpected(tables, line.Year);
  line.GradeNumber = static_cast<std::int16_t>(*grade);
  return "";
}

std::string CompleteCourseName(const TranscriptTables& tables, int year, std::string_view typed) {
  if (typed.empty() || !std::isalpha(static_cast<unsigned char>(typed[0]))) return "";
  for (const int number : tables.coursesByName(year))
    if (const auto& name = tables.course(year, number)->CourseName; !Str_CompareNoCase(name, typed, typed.size()))
      return name.str();
  return "";
}

StudentTranscript withoutEmptyLines(StudentTranscript transcript) {
  std::erase_if(transcript.lines, [](const TranscriptLine& line) { return line.CourseNum == 0; });
  SortTranscriptLines(transcript.lines);
  return transcript;
}

std::string TypedLinesRenamed(const TranscriptTables& before, const TranscriptTables& now,
                              std::span<const TranscriptLine> typed, std::span<const TranscriptLine> stored) {
  std::string renamed;
  for (const TranscriptLine& line : typed)
    if (const std::string was = lineText(before, line), is = lineText(now, line);
        was != is && !std::ranges::count(stored, line))
      renamed += Fmt("\n%s is now %s", was.c_str(), is.c_str());
  return renamed;
}

StudentTranscript JoinedWith(const StudentTranscript& latest, const StudentTranscript& before,
                             const StudentTranscript& typed, Overlap& both) {
  return withoutEmptyLines({JoinValue(latest.base, before.base, typed.base, both),
                            JoinRows(latest.lines, before.lines, withoutEmptyLines(typed).lines, sameLine, both)});
}

bool SaveTranscript(const StudentTranscript& transcript) {
  if (!MayChange(Right::Grades)) return false;
  SqlErrorList errors;
  AllOrNothing writing;
  if (!SqlSucceededOrTold(RefuseGoneStudent(errors, transcript.base.StuRefNum), errors, "") ||
      !WriteTranscriptLines(transcript.base.StuRefNum, transcript.lines) || !WriteTranscriptBase(transcript.base))
    return false;
  return SqlSucceededOrTold(writing.commit(errors), errors, "There was a problem writing a Student Transcript record.");
}
}  // namespace transcripts
