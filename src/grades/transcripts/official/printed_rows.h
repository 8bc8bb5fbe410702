#pragma once
// Window: the contents of a printed transcript's columns, row by row.
#include <string>
#include <vector>

#include "grades/transcripts/official/transcript_run.h"
#include "platform/draw.h"

namespace transcripts {
constexpr int ColumnChars = 39;  // a line's comment and transfer mark are further right

struct PrintedCell {
  std::string text;
  double at;  // characters from the column's left edge
  Align align = Align::Left;
  int chars = 0;  // cuts the text to this width; 0: never
};

struct PrintedRow {
  enum Look { Plain, RuleBelow, Underlined, YearHeading, SectionHeading };
  std::vector<PrintedCell> cells{};  // none: a blank row
  Look look = Plain;
  int together = 1;  // this many rows, from this one on, stay in one column
};

PrintedRow sectionHeading(std::string);
PrintedRow lineColumnHeads();
// Call in a page procedure, whose font wraps the comment. None: the options leave nothing of this student to print.
std::optional<std::vector<PrintedRow>> printedRowsOf(const TranscriptRun&, const RunStudent&);
}  // namespace transcripts
