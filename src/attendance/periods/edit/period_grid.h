#pragma once
// Window: the part that both period windows share: a list of marks and a reason for the whole day and for each
// period, and the reasons to pick from. A digit chooses a mark; Left and Right lead to the next list.
#include "attendance/periods/edit/period_edit.h"
#include "platform/lists.h"

namespace periods {
class PeriodGrid {
 public:
  PeriodGrid();
  PeriodGrid(const PeriodGrid&) = delete;
  PeriodGrid& operator=(const PeriodGrid&) = delete;

  void Show(std::optional<PeriodEdit>);  // none: there is nothing to edit
  struct TypedMark {
    int period;
    char key;
    std::optional<Mark> mark;  // none: there is no such mark
  };
  enum : ItemId { TakenBack = 612 };                   // a hit of Backspace there: the next digit is a mark again
  std::optional<TypedMark> Typed(ItemId hit) const;    // none: the hit is no such key in one of the lists
  static void TakeLetters(std::optional<int> period);  // as hits there; in the other lists they choose a mark
  static std::optional<int> PeriodOf(ItemId hit);      // of a click or an arrow key in its marks or its reason
  // In place of the one shown; none: it stays.
  std::optional<PeriodEdit> Accept(ItemId hit);  // of a click or an arrow key
  std::optional<PeriodEdit> Chosen(int period, Mark) const;
  static void Select(int period = AllDay);  // its marks

 private:
  void PickReason();

  std::optional<PeriodEdit> shown_;
  std::map<int, RowList<Mark>> lists_;  // by period
  CellList reasons_;
  int reason_ = 0;
};
}  // namespace periods
