#pragma once
// A transcript's rows, as its window and its pages show them: base values, then each year with its totals.
#include <span>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_totals.h"

struct TranscriptLineFilter {
  enum Kind {
    All = 1,
    FromGrade,
    FromGradeOrCounting  // and earlier lines that count in the GPA or for credit
  } kind = All;
  int gradeLevel = 0;
  bool passes(const TranscriptTables&, const TranscriptLine&) const;
};

struct TranscriptRow {
  enum Kind {
    Line,
    NewLine,  // where the window adds one; on paper it is blank
    Blank,
    YearHeader,
    TransferNote,
    TotalsHeader,
    YearTotals,
    CumTotals,
    WeightedCum,
    AddBaseValues,
    BaseValues,
    BaseComment,
    ClassRank,
    WeightedClassRank
  } kind;
  int year = 0;            // 0: above the first year
  std::size_t line = 0;    // its index in the lines that the rows were built from
  bool termBreak = false;  // the next line is in another part of the year
  bool operator==(const TranscriptRow&) const = default;
};
bool HasBaseValues(const TranscriptBase&);
std::vector<TranscriptRow> BuildTranscriptRows(std::span<const TranscriptLine> sorted, bool withBase);
std::vector<TranscriptRow> ClassRankRows(const StudentSummaryRecord&);  // empty: the transcript doesn't show it

struct TotalsTexts {
  std::string label, earned, attempted, points, gpa;
};
// For the base values and the three kinds of totals; other rows get empty texts. Totals count every line of the
// transcript, even those that are not shown.
TotalsTexts TotalsTextsOf(const TranscriptRow&, const TranscriptTables&, const StudentTranscript&,
                          const StudentSummaryRecord&);

std::string CreditText(double);                                              // "0.500"
std::string LineCreditText(const TranscriptTables&, const TranscriptLine&);  // empty when it earns none
std::string LineCourseName(const TranscriptTables&, const TranscriptLine&);  // empty: no such course
std::string LineTermText(const TranscriptLine&);                             // "S1"
