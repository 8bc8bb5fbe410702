#include "grades/transcripts/transcript_rows.h"

#include "session/course_table.h"
#include "session/district_rules.h"
#include "sql/tables/Sql_Students.h"

namespace {
using enum TranscriptRow::Kind;

std::string gpaText(double gpa) { return gpa == 0 ? "----" : CreditText(gpa); }

TotalsTexts textsOf(const char* label, const GpaSums& sums) {
  return {label, CreditText(sums.earned), CreditText(sums.attempted), CreditText(sums.points), gpaText(sums.gpa)};
}
}  // namespace

bool TranscriptLineFilter::passes(const TranscriptTables& tables, const TranscriptLine& line) const {
  if (kind == All || line.GradeLevel >= gradeLevel) return true;
  const TranscriptCourse* course = lineCourse(tables, line);
  const TranscriptGrade* grade = tables.grade(line.Year, line.GradeNumber);
  if (kind == FromGrade || !course || !grade) return false;
  return (line.IsStudentInGPA && course->IsCourseInGPA && grade->IsGradeInGPA) ||
         (line.IsStudentInGCR && course->IsCourseInGCR && grade->IsGradeInGCR);
}

bool HasBaseValues(const TranscriptBase& base) {
  return base.CreditsEarned != 0 || base.CreditsAttempted != 0 || base.GradePoints != 0;
}

std::vector<TranscriptRow> BuildTranscriptRows(std::span<const TranscriptLine> lines, bool withBase) {
  std::vector<TranscriptRow> rows{{AddBaseValues}, {NewLine}};
  if (withBase) rows = {{TotalsHeader}, {BaseValues}, {BaseComment}, {Blank}, {NewLine}};
  for (std::size_t n = 0; n < lines.size();) {
    const int year = lines[n].Year;
    rows.insert(rows.end(), {{Blank, year}, {YearHeader, year}});
    const auto inYear = [&](std::size_t place) { return place < lines.size() && lines[place].Year == year; };
    bool transferred = false;
    for (; inYear(n); ++n) {
      rows.push_back(
          {Line, year, n, inYear(n + 1) && ScheduleTermGroupDiffers(lines[n].TermNumber, lines[n + 1].TermNumber)});
      transferred |= lines[n].IsTransferGrade;
    }
    rows.push_back({NewLine, year});
    if (transferred) rows.insert(rows.end(), {{TransferNote, year}, {Blank, year}});
    rows.insert(rows.end(), {{TotalsHeader, year}, {YearTotals, year}, {CumTotals, year}});
  }
  if (!lines.empty() && District_HasTwoAverages()) rows.push_back({WeightedCum, lines.back().Year});
  return rows;
}

std::vector<TranscriptRow> ClassRankRows(const StudentSummaryRecord& student) {
  if (!student.IsRanked || !District_ShowsClassRankRows(student.Grade)) return {};
  if (District_HasTwoAverages()) return {{ClassRank}, {WeightedClassRank}};
  return {{ClassRank}};
}

TotalsTexts TotalsTextsOf(const TranscriptRow& row, const TranscriptTables& tables, const StudentTranscript& transcript,
                          const StudentSummaryRecord& student) {
  const auto sums = [&](TranscriptSpan::Kind span, GpaRules rules = GpaRules::District) {
    return gpaSums(tables, transcript, student, {span, row.year}, rules);
  };
  switch (row.kind) {
    case YearTotals: return textsOf("Year:", sums(TranscriptSpan::OneYear));
    case CumTotals: return textsOf("Cum:", sums(TranscriptSpan::Through));
    case WeightedCum: {
      TotalsTexts texts = textsOf("Weighted Cum:", sums(TranscriptSpan::Through, GpaRules::DistrictWeighted));
      texts.earned.clear();
      return texts;
    }
    case BaseValues: {
      const GpaSums base = gpaSums(tables, {transcript.base}, student, {TranscriptSpan::Through, 0}, GpaRules::None);
      TotalsTexts texts = textsOf("Base:", base);
      if (base.attempted != 0) texts.gpa = CreditText(base.gpa);
      return texts;
    }
    default: return {};
  }
}

std::string CreditText(double credit) { return Fmt("%0.3f", credit); }

std::string LineCreditText(const TranscriptTables& tables, const TranscriptLine& line) {
  const double credit = lineCredit(tables, line);
  return credit > 0 ? CreditText(credit) : "";
}

std::string LineCourseName(const TranscriptTables& tables, const TranscriptLine& line) {
  const TranscriptCourse* course = lineCourse(tables, line);
  return course ? course->CourseName.str() : "";
}

std::string LineTermText(const TranscriptLine& line) {
  const bool known = line.TermNumber >= Term::None && line.TermNumber <= Term::YrTri;
  return TermShortNames[static_cast<std::size_t>(known ? line.TermNumber : Term::None)];
}
