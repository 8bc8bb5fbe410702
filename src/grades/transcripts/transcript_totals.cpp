#include "grades/transcripts/transcript_totals.h"

#include "grades/gpa/gpa.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "sql/tables/Sql_Students.h"

namespace {
constexpr int FirstHighSchoolGrade = 9;

// Some districts start over in high school.
bool leftOutOfCumulative(const TranscriptLine& line, const StudentSummaryRecord& student) {
  if (student.Grade < FirstHighSchoolGrade || line.GradeLevel >= FirstHighSchoolGrade) return false;
  constexpr int KeptOfGrade8 = 34;  // a course number
  if (District_KeepsCourse34OfGrade8()) return line.GradeLevel < 8 || line.CourseNum != KeptOfGrade8;
  return District_BeginsAnewInHighSchool();
}

bool inSpan(const TranscriptLine& line, const StudentSummaryRecord& student, TranscriptSpan span, GpaRules rules) {
  if (span.kind == TranscriptSpan::OneYear)
    return line.Year == span.year && (span.term == Term::None || line.TermNumber == span.term);
  if (line.Year <= span.year) return rules == GpaRules::None || !leftOutOfCumulative(line, student);
  return span.kind == TranscriptSpan::CarriedIn && line.Year == span.year + 1 && line.IsTransferGrade;
}

TranscriptClass classOf(const TranscriptLine& line, const StudentSummaryRecord& student) {
  return {line.GradeLevel, line.Year - 1, student.ResidentStatus, student.Transported};
}

// The scale that gives the line's grade its value.
int scaleOf(const TranscriptLine& line, const TranscriptCourse& course, const StudentSummaryRecord& student,
            GpaRules rules) {
  if (rules == GpaRules::None) return GradingScale::Regular;
  if (rules == GpaRules::DistrictWeighted && District_HasTwoAverages()) return course.GradingScaleType;
  return District_TranscriptScale(classOf(line, student), course.GradingScaleType);
}

bool isUngraded(int gradeNumber) { return gradeNumber == 0 || gradeNumber % 100 == 1; }
}  // namespace

GpaSums gpaSums(const TranscriptTables& tables, const StudentTranscript& transcript,
                const StudentSummaryRecord& student, TranscriptSpan span, GpaRules rules, int decimals) {
  GpaSums sums;
  if (span.kind != TranscriptSpan::OneYear) {
    sums.attempted = Num_RoundDecimals(transcript.base.CreditsAttempted, 3);
    sums.points = Num_RoundDecimals(transcript.base.GradePoints, 3);
    sums.earned = transcript.base.CreditsEarned;
  }
  for (const TranscriptLine& line : transcript.lines) {
    if (!inSpan(line, student, span, rules)) continue;
    sums.earned += lineCredit(tables, line);
    const TranscriptCourse* course = lineCourse(tables, line);
    if (!line.IsStudentInGPA || !course || !course->IsCourseInGPA || course->Divisor == 0) continue;
    if (isUngraded(line.GradeNumber)) {
      ++sums.ungraded;
      continue;
    }
    const TranscriptGrade* grade = tables.grade(line.Year, line.GradeNumber, scaleOf(line, *course, student, rules));
    if (!grade || !grade->IsGradeInGPA) continue;
    if (course->GradingScaleType == GradingScale::Raised && grade->IsGradeInGCR) ++sums.raised;
    sums.attempted += courseCredit(*course);
    const double bonus =
        rules == GpaRules::None ? 0 : District_TranscriptBonus(classOf(line, student), course->GradingScaleType);
    sums.points += (grade->GradeValue + bonus) * courseCredit(*course);
  }
  if (sums.attempted != 0) sums.gpa = Num_RoundDecimals(sums.points / sums.attempted, decimals);
  if (rules != GpaRules::None) sums.gpa += DistrictRaisedGradeBonus(sums.raised);
  return sums;
}

GpaSums carriedInSums(const TranscriptTables& tables, const StudentTranscript& transcript,
                      const StudentSummaryRecord& student) {
  return gpaSums(tables, transcript, student, {TranscriptSpan::CarriedIn, OpenTranscriptYear() - 1});
}
