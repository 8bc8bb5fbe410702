#include "grades/transcripts/transcript_lines.h"

#include <algorithm>

#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "sql/connection.h"
#include "sql/errors.h"

namespace {
ScheduleLine scheduleLineOf(const TranscriptLine& line) {
  const bool wholeYear = IsWholeYear(line.TermNumber);
  return {.Term = line.TermNumber, .Course = line.CourseNum, .Period = wholeYear};  // they follow the parts of the year
}

}  // namespace

void SortTranscriptLines(std::vector<TranscriptLine>& lines, LineOrder order) {
  const bool transfersFirst = order == LineOrder::Shown && District_ListsTransfersFirst();
  std::ranges::stable_sort(lines, [&](const TranscriptLine& a, const TranscriptLine& b) {
    if (a.Year != b.Year) return a.Year < b.Year;
    if (transfersFirst && a.IsTransferGrade != b.IsTransferGrade) return a.IsTransferGrade;
    if (a.TermNumber == b.TermNumber && a.CourseNum && b.CourseNum) return a.CourseNum < b.CourseNum;
    return ScheduleLineBefore(scheduleLineOf(a), scheduleLineOf(b));
  });
}

std::optional<StudentTranscript> loadStudentTranscript(const TranscriptTables& tables, std::uint32_t stuRefNum,
                                                       LineOrder order) {
  const auto loaded = StudentTranscripts::load(tables, std::span(&stuRefNum, 1), order);
  if (!loaded) return {};
  StudentTranscript transcript = loaded->of(stuRefNum);
  transcript.base.StuRefNum = stuRefNum;
  return transcript;
}

std::optional<StudentTranscripts> StudentTranscripts::load(const TranscriptTables& tables,
                                                           std::span<const std::uint32_t> students, LineOrder order) {
  StudentTranscripts all;
  SqlErrorList errors;
  Rc rc = 0;
  {
    const OneMoment together;
    rc = SqlFetchStudents_Transcript(
        errors, students, [&](const TranscriptLine& line) { all.byStudent_[line.StuRefNum].lines.push_back(line); },
        [&](const TranscriptBase& base) { all.byStudent_[base.StuRefNum].base = base; });
  }
  if (!SqlSucceededOrTold(rc, errors, "There was a problem reading a Student Transcript record.")) return {};
  for (auto& [student, transcript] : all.byStudent_) {
    transcript.base.StuRefNum = student;
    SortTranscriptLines(transcript.lines, order);
    tables.warnOfMissingYears(transcript.lines);
  }
  return all;
}

std::optional<StudentTranscripts> StudentTranscripts::loadRecords(const TranscriptTables& tables,
                                                                  std::span<const int> recordNumbers, LineOrder order) {
  std::vector<std::uint32_t> students;
  for (const int number : recordNumbers) students.push_back(MemoryList[static_cast<std::size_t>(number)].StuRefNum);
  return load(tables, students, order);
}

const StudentTranscript& StudentTranscripts::of(std::uint32_t stuRefNum) const {
  static const StudentTranscript none;
  const auto found = byStudent_.find(stuRefNum);
  return found == byStudent_.end() ? none : found->second;
}

const TranscriptCourse* lineCourse(const TranscriptTables& tables, const TranscriptLine& line) {
  return tables.course(line.Year, line.CourseNum);
}

const TranscriptGrade* lineGrade(const TranscriptTables& tables, const TranscriptLine& line) {
  const TranscriptCourse* course = lineCourse(tables, line);
  return course && line.GradeNumber ? tables.grade(line.Year, line.GradeNumber, course->GradingScaleType) : nullptr;
}

std::string lineGradeText(const TranscriptTables& tables, const TranscriptLine& line) {
  if (const TranscriptGrade* grade = lineGrade(tables, line)) return Fmt("%-2s", grade->GradeName.c_str());
  return lineCourse(tables, line) && line.GradeNumber ? "??" : "  ";
}

double courseCredit(const TranscriptCourse& course) {
  return course.Divisor ? course.CourseWeight / course.Divisor : 0;
}

double lineCredit(const TranscriptTables& tables, const TranscriptLine& line) {
  const TranscriptGrade* grade = lineGrade(tables, line);
  if (!line.IsStudentInGCR || !grade || !grade->IsGradeInGCR) return 0;
  const TranscriptCourse& course = *lineCourse(tables, line);
  return course.IsCourseInGCR ? courseCredit(course) : 0;
}

bool WriteTranscriptBase(const TranscriptBase& base) {
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlSave_Transcript_Base(errors, base), errors,
                            "There was a problem writing a Transcript Base record.");
}

bool WriteTranscriptLines(std::uint32_t stuRefNum, std::span<const TranscriptLine> lines) {
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlWriteStudent_Transcript_Students(errors, stuRefNum, lines), errors,
                            "There was a problem writing a Student Transcript record.");
}
