#pragma once
// Window: Report Cards: the grading period and its ending day, the students, the averages and the messages. It reads
// the ending days and the messages into the options, and saves changes to them.
#include <functional>

#include "grades/report_cards/card_options.h"
#include "platform/basics.h"

bool ReportCardsDialog(ReportCardOptions&);  // false: canceled, or the user has been told why it can't open

// The same with another form. It has the items named above under the same numbers, and more of its own.
struct OwnCardItems {
  int form;
  std::function<void()> show;              // once, before the dialog is shown
  std::function<void(ItemId hit)> accept;  // every hit except OK and Cancel
};
bool ReportCardsDialog(ReportCardOptions&, const OwnCardItems&);
