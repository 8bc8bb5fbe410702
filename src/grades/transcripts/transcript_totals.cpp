#include "grades/transcripts/transcript_totals.h"

#include <algorithm>

#include "grades/gpa/district_rules.h"
#include "grades/gpa/gpa.h"
#include "session/course_table.h"
#include "session/session.h"
#include "sql/tables/Sql_Students.h"

namespace {
constexpr int FirstHighSchoolGrade = 9;

// Some districts begin anew with the high school.
bool leftOutOfCumulative(const TranscriptLine& line, const StudentSummaryRecord& student) {
  if (student.Grade < FirstHighSchoolGrade || line.GradeLevel >= FirstHighSchoolGrade) return false;
  constexpr int KeptOfGrade8 = 34;  // a course
  if (DistrictNumber == 1212) return line.GradeLevel < 8 || line.CourseNum != KeptOfGrade8;
  return District_IsOneOf({1016, 1421, 2169});
}

bool inSpan(const TranscriptLine& line, const StudentSummaryRecord& student, TranscriptSpan span, GpaRules rules) {
  if (span.kind == TranscriptSpan::OneYear)
    return line.Year == span.year && (span.term == Term::None || line.TermNumber == span.term);
  if (line.Year <= span.year) return rules == GpaRules::None || !leftOutOfCumulative(line, student);
  return span.kind == TranscriptSpan::CarriedIn && line.Year == span.year + 1 && line.IsTransferGrade;
}

// The scale on which the line's grade is valued.
int scaleOf(const TranscriptLine& line, const TranscriptCourse& course, const StudentSummaryRecord& student,
            GpaRules rules) {
  if (rules == GpaRules::None) return GradingScale::Regular;
  const int fall = line.Year - 1, level = line.GradeLevel, resident = student.ResidentStatus;
  const int own = course.GradingScaleType;
  const auto raisedIf = [](bool holds, int otherwise) { return holds ? GradingScale::Raised : otherwise; };
  switch (DistrictNumber) {
    case 1109: return raisedIf(CohortRule_Dist1109(level, fall), own);
    case 1460: return raisedIf(CohortRule_Dist1460(resident, fall), own);
    case 1495: return raisedIf(CohortRule_Dist1495(level, fall), own);
    case 1594: return rules == GpaRules::DistrictWeighted ? own : GradingScale::Regular;
    case 1674: return CohortRule_Dist1674(level, fall) ? GradingScale::Lowered : own;
    case 1773: return raisedIf(CohortRule_Dist1773(resident, fall), own);
    case 1784: return raisedIf(CohortRule_Dist1784(level, fall), own);
    case 1789: return raisedIf(CohortRule_Dist1789(level, fall), own);
    case 1928: return raisedIf(CohortRule_Dist1928(level, fall) || CohortRule_Dist1928b(resident, fall), own);
    case 2046: return raisedIf(CohortRule_Dist2046(level, fall), GradingScale::Regular);
    case 2141: return raisedIf(CohortRule_Dist2141(student.Transported, fall), GradingScale::Regular);
    case 2474: return raisedIf(CohortRule_Dist2474(resident, fall), own);
    case 2692: return GradingScale::Regular;
    default: return own;
  }
}

// What the district adds to the grade's value.
double bonusOf(const TranscriptLine& line, const TranscriptCourse& course) {
  const int fall = line.Year - 1;
  const bool raised = course.GradingScaleType == GradingScale::Raised;
  if (DistrictNumber == 2474 && fall <= 2009) return raised ? 2 : course.GradingScaleType == GradingScale::Lowered;
  if (DistrictNumber == 2046 || (DistrictNumber == 1674 && CohortRule_Dist1674(line.GradeLevel, fall)))
    return raised ? 0.5 : 0;
  return 0;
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
    sums.points += (grade->GradeValue + (rules == GpaRules::None ? 0 : bonusOf(line, *course))) * courseCredit(*course);
  }
  if (sums.attempted != 0) sums.gpa = Num_RoundDecimals(sums.points / sums.attempted, decimals);
  if (rules != GpaRules::None) sums.gpa += DistrictRaisedGradeBonus(sums.raised);
  return sums;
}

GpaSums carriedInSums(const TranscriptTables& tables, const StudentTranscript& transcript,
                      const StudentSummaryRecord& student) {
  return gpaSums(tables, transcript, student, {TranscriptSpan::CarriedIn, OpenTranscriptYear() - 1});
}

bool District_HasTwoAverages() { return DistrictNumber == 1594; }

bool District_OmitsCumulativeGpa() {
  return District_IsOneOf(
      {1016, 1109, 1190, 1421, 1460, 1495, 1674, 1773, 1784, 1789, 1928, 2046, 2141, 2169, 2284, 2692});
}
