#pragma once
// Window: the part that both period windows share: a list of marks and a reason for the whole day and for each
// period, and the reasons to pick from. A digit chooses a mark; Left, Right and Tab lead to the next list.
#include "attendance/periods/edit/period_edit.h"
#include "attendance/typed_codes.h"
#include "platform/lists.h"

namespace periods {
class PeriodGrid {
 public:
  PeriodGrid();
  PeriodGrid(const PeriodGrid&) = delete;
  PeriodGrid& operator=(const PeriodGrid&) = delete;

  void Show(std::optional<PeriodEdit>);  // none: there is nothing to edit
  struct Wish {
    std::optional<PeriodEdit> edit;  // in place of the one shown; show this or the former one
    std::string nextNumber = {};     // its beginning, typed after a mark
    // With its first digit as a mark, which it may be as well; none: there is no such mark.
    std::optional<PeriodEdit> withMark = {};
    bool afterTab = false;  // that digit was the first in its list
  };
  Wish Accept(ItemId hit);            // every hit of the window
  void Refuse() { typing_.Leave(); }  // what it has wished for last: the next digit is a mark again
  static void Select();               // the marks of the whole day

 private:
  Wish Typed(int period, int digit);
  std::optional<PeriodEdit> Chosen(int period, Mark);
  void PickReason();

  std::optional<PeriodEdit> shown_;
  std::optional<PeriodEdit> former_;  // before the last typed mark
  attendance::TypedCodes typing_;
  std::map<int, RowList<Mark>> lists_;  // by period
  CellList reasons_;
  int reason_ = 0;
};
}  // namespace periods
