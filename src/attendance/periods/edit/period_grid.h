#pragma once
// Window: the part that both period windows share: a list of marks and a reason for the whole day and for each period,
// and the reasons to pick from. Left and Right move from list to list.
#include <map>

#include "attendance/daily/code_lists.h"
#include "attendance/periods/edit/period_edit.h"

namespace periods {
class PeriodGrid {
 public:
  PeriodGrid();
  PeriodGrid(const PeriodGrid&) = delete;
  PeriodGrid& operator=(const PeriodGrid&) = delete;

  void Show(std::optional<PeriodEdit>);  // none: there is nothing to edit
  struct Choice {
    int period;
    std::optional<attendance::ChosenMark> mark;  // none: the reason was chosen
    int reason;
  };
  std::optional<Choice> Accept(ItemId hit);  // none: the hit chose nothing
  static void GoTo(int period = AllDay);     // to its list of marks
  static bool HasCursor();                   // in one of the lists of marks

 private:
  void PickReason();

  std::optional<PeriodEdit> shown_;
  std::map<int, attendance::MarkList> lists_;  // by period
  CellList reasons_;
  int reason_ = 0;
};
}  // namespace periods
