#pragma once
// Window: sheets of labels: where each label lies, and on which one printing starts.
#include <cstdint>
#include <functional>
#include <optional>

#include "platform/print.h"

struct LabelSheet {  // in inches
  int columns = 3, rows = 10;
  double width = 2.75, height = 1;  // from label to label
  double left = 0, top = 0;         // of the first one, from where the printable area and a page's first line begin
};

// For a page procedure: draws labels 0 to count - 1 along the rows, the first on place `start` of its sheet (from 1).
void LabelSheet_Run(const LabelSheet&, int start, int count, const std::function<void(int n, const Rect&)>& draw);

// For a page procedure: the sheet whose `left` is measured from the paper's edge, and whose first line lies as far
// below the paper's top as the preferences say.
LabelSheet LabelSheet_FromPaperEdge(LabelSheet);
void PinFeedLabels_Run(int count, const std::function<void(int n, const Rect&)>& draw);  // each on a page of its own

// The user points at the first label that a sheet still has; none: cancelled.
std::optional<int> PickLabelStartPosition(const LabelSheet&);

using LabelForm = std::int16_t;  // as the preferences keep it
enum : LabelForm { SheetLabels = 1, PinFeedLabels = 2 };
// The same for labels that may also be pin-feed: those have no place to choose, and the answer is 1. The form that was
// clicked last stays, also after Cancel.
std::optional<int> PickFormType(const LabelSheet&, LabelForm&, bool allowTypeChoice);

PageSetup LabelPageSetup(LabelForm, const LabelSheet&, int bodyPoints);  // pin-feed: as high as one label
