#pragma once
// Window: a list whose rows act when they are chosen: by a click, by the space bar, or by Return after a typed name or
// an arrow key. The arrow keys only move. So does typing a name, spaces included.
#include <functional>

#include "platform/dialogs.h"
#include "platform/lists.h"

int List_FramedRow(const CellList&);  // the row with the keyboard focus, selected or not; -1: none

template <class Row>
class ChoiceList : public RowList<Row> {
 public:
  using IsChosen = std::function<bool(const Row&)>;
  // Pass `isChosen` where choosing a row again would remove it. Return then leaves such a row alone: names typed from a
  // sheet of paper include some that are already chosen.
  ChoiceList(ItemId item, std::vector<ListColumn<Row>> columns, IsChosen isChosen = {})
      : RowList<Row>(item, std::move(columns)), item_(item), isChosen_(std::move(isChosen)) {
    Dlg_MapKey(Key::Space, spaceKey(), item);
  }

  // Call for every hit. After a typed name or an arrow key, Return chooses the row; the next Return is the window's.
  std::optional<Row> Chosen(ItemId hit) {
    const bool wentByKey = hit == item_ && Dlg_Event().what == DlgEvent::KeyPress;
    Dlg_MapKey(Key::Return, wentByKey ? returnKey() : 0, item_);
    const bool byKey = hit == spaceKey() || hit == returnKey();
    if (byKey && !this->Selected()) List_SelectRow(*this, List_FramedRow(*this));
    const Row* row = byKey || (hit == item_ && Dlg_Event().what == DlgEvent::Hit) ? this->Selected() : nullptr;
    return row && !(hit == returnKey() && isChosen_ && isChosen_(*row)) ? std::optional(*row) : std::nullopt;
  }

 private:
  ItemId spaceKey() const { return item_ + 10000; }
  ItemId returnKey() const { return item_ + 20000; }

  ItemId item_;
  IsChosen isChosen_;
};

inline const char* ChoiceMark(bool chosen) { return chosen ? "X" : ""; }
