#pragma once
// Window: a list whose rows act when they are chosen: by a click, by Return after a name or an arrow, or by the space
// bar. The arrow keys only move, and so does typing a name, blanks and all.
#include <functional>

#include "platform/dialogs.h"
#include "platform/lists.h"

int List_FramedRow(const CellList&);  // where the keyboard stands, selected or not; -1: nowhere

template <class Row>
class ChoiceList : public RowList<Row> {
 public:
  using IsChosen = std::function<bool(const Row&)>;
  // Where a row that is chosen once more is taken away again, `isChosen` tells: Return then leaves it, since whoever
  // types the names on a sheet of paper also types those who are there already.
  ChoiceList(ItemId item, std::vector<ListColumn<Row>> columns, IsChosen isChosen = {})
      : RowList<Row>(item, std::move(columns)), item_(item), isChosen_(std::move(isChosen)) {
    Dlg_MapKey(Key::Space, spaceKey(), item);
  }

  // For every hit. Who has gone to a row by keyboard also chooses it with Return; one more Return is the window's.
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
