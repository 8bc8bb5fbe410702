#pragma once
// Window: summary labels on sheets of ten, or on pin-feed labels.
#include "grades/summary_labels/summary_label.h"
#include "platform/print.h"
#include "reports/label_sheets.h"

namespace grades {

struct LabelPaper {
  LabelForm form = SheetLabels;
  int start = 1;  // where to start on the first sheet
  bool excusedTardies = true;

  PageSetup setup() const;
};
LabelSheet summaryLabelSheet();

void drawSummaryLabels(std::span<const SummaryLabel>, const LabelPaper&);  // the page procedure

}  // namespace grades
