#pragma once
// Window: a list whose rows act when they are chosen, by a click or by the space bar. The arrow keys only move, and so
// does typing a name, blanks and all. Only the one behind it chooses.
#include "platform/dialogs.h"
#include "platform/lists.h"

int List_FramedRow(const CellList&);  // where the keyboard stands, selected or not; -1: nowhere

template <class Row>
class ChoiceList : public RowList<Row> {
 public:
  ChoiceList(ItemId item, std::vector<ListColumn<Row>> columns) : RowList<Row>(item, std::move(columns)), item_(item) {
    Dlg_MapKey(Key::Space, spaceKey(), item);
  }

  // For every hit. Who has gone to a row by keyboard also chooses it with Return; one more Return is the window's.
  std::optional<Row> Chosen(ItemId hit) {
    const bool wentByKey = hit == item_ && Dlg_Event().what == DlgEvent::KeyPress;
    Dlg_MapKey(Key::Return, wentByKey ? spaceKey() : 0, item_);
    if (hit == spaceKey() && !this->Selected()) List_SelectRow(*this, List_FramedRow(*this));
    const bool choosing = hit == spaceKey() || (hit == item_ && Dlg_Event().what == DlgEvent::Hit);
    return choosing && this->Selected() ? std::optional(*this->Selected()) : std::nullopt;
  }

 private:
  ItemId spaceKey() const { return item_ + 10000; }

  ItemId item_;
};

inline const char* ChoiceMark(bool chosen) { return chosen ? "X" : ""; }
