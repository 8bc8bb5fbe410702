#pragma once
// A transcript from top to bottom, as its window and its pages have it: base values, then each year with its totals.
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
  int year = 0;            // 0: above the first
  std::size_t line = 0;    // its place among those that the rows were made of
  bool termBreak = false;  // the next line lies in another part of the year
  bool operator==(const TranscriptRow&) const = default;
};
bool HasBaseValues(const TranscriptBase&);
std::vector<TranscriptRow> BuildTranscriptRows(std::span<const TranscriptLine> sorted, bool withBase);
std::vector<TranscriptRow> ClassRankRows(const StudentSummaryRecord&);  // none: the transcript does not tell it

struct TotalsTexts {
  std::string label, earned, attempted, points, gpa;
};
// Of the base values and the three kinds of totals; of other rows all are empty. Totals count every line of the
// transcript, also those that are not shown.
TotalsTexts TotalsTextsOf(const TranscriptRow&, const TranscriptTables&, const StudentTranscript&,
                          const StudentSummaryRecord&);

std::string CreditText(double);                                              // "0.500"
std::string LineCreditText(const TranscriptTables&, const TranscriptLine&);  // empty when it earns none
std::string LineCourseName(const TranscriptTables&, const TranscriptLine&);  // empty: no such course
std::string LineTermText(const TranscriptLine&);                             // "S1"
