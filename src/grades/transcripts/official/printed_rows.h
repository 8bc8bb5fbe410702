#pragma once
// Window: what stands in the columns of a printed transcript, row by row.
#include <string>
#include <vector>

#include "grades/transcripts/official/transcript_run.h"
#include "platform/draw.h"

namespace transcripts {
constexpr int ColumnChars = 39;  // a line's comment and transfer mark stand further right

struct PrintedCell {
  std::string text;
  double at;  // characters from the column's left edge
  Align align = Align::Left;
  int chars = 0;  // it is shortened to this width; 0: never
};

struct PrintedRow {
  enum Look { Plain, RuleBelow, Underlined, YearHeading, SectionHeading };
  std::vector<PrintedCell> cells{};  // none: a blank row
  Look look = Plain;
  int together = 1;  // so many rows, from this one on, stay in one column
};

PrintedRow sectionHeading(std::string);
PrintedRow lineColumnHeads();
// Inside a page procedure, whose font breaks the comment. None: the options leave nothing of this student to print.
std::optional<std::vector<PrintedRow>> printedRowsOf(const TranscriptRun&, const RunStudent&);
}  // namespace transcripts
