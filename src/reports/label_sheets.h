#pragma once
// Window: sheets of labels: where each label is, and at which one printing starts.
#include <cstdint>
#include <functional>
#include <optional>

#include "platform/print.h"

struct LabelSheet {  // in inches
  int columns = 3, rows = 10;
  double width = 2.75, height = 1;  // from label to label
  double left = 0, top = 0;         // of the first label, from the printable area's left and a page's first line
};

// For a page procedure: draws labels 0 to count - 1 along the rows, the first at place `start` of its sheet (from 1).
void LabelSheet_Run(const LabelSheet&, int start, int count, const std::function<void(int n, const Rect&)>& draw);

// For a page procedure: converts a sheet whose `left` is measured from the paper's edge. Its first line is as far below
// the paper's top as the preferences say.
LabelSheet LabelSheet_FromPaperEdge(LabelSheet);
void PinFeedLabels_Run(int count, const std::function<void(int n, const Rect&)>& draw);  // each on its own page

// Asks for the first label that is left on a sheet; none: canceled.
std::optional<int> PickLabelStartPosition(const LabelSheet&);

using LabelForm = std::int16_t;  // as the preferences keep it
enum : LabelForm { SheetLabels = 1, PinFeedLabels = 2 };
// The same for labels that may also be pin-feed: those have no position to choose, and return 1. The form that was
// clicked last stays, even after Cancel.
std::optional<int> PickFormType(const LabelSheet&, LabelForm&, bool allowTypeChoice);

PageSetup LabelPageSetup(LabelForm, const LabelSheet&, int bodyPoints);  // pin-feed: as high as one label
