#include "platform/edit_list.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/popups.h"
#include "platform/text.h"

namespace {
constexpr int cellKeys[] = {Key::Tab, Key::BackTab, Key::Return, Key::Escape};  // hits: the editor's id plus the key

// What a press turns a check box into; "2" is a dash.
const char* Turned(const std::string& check) { return check.empty() || check == "0" || check == "2" ? "1" : "0"; }
}  // namespace

EditGrid::EditGrid(ItemId item, std::vector<TableText::Column> heads, std::vector<Column> columns)
    : CellList(item, std::move(heads),
               [this](int row, int column) {
                 return Adorned({row, column}, {columns_[column].kind, IsOpen({row, column})});
               }),
      item_(item),
      editor_(CellEditorOf(item)),
      columns_(std::move(columns)) {
  for (const int key : cellKeys) Dlg_MapKey(key, editor_ + key, editor_);
  for (const int arrow : {Key::Up, Key::Down}) Dlg_MapKey(arrow, editor_ + arrow, editor_);
  Dlg_MapKey(Key::Space, CellSpaceOf(item_), item_);
}

void EditGrid::ShowCells(int rows) {
  Close();
  ShowRows(rows, [this](int row, int column) { return TextOf({row, column}); });
  selected = List_FirstSelected(*this);
  LeadTab();
}

bool EditGrid::Accept(ItemId hit) {
  const bool accepted = Handle(hit);
  selected = List_FirstSelected(*this);
  LeadTab();
  return accepted;
}

void EditGrid::Open(ListCell cell) {
  if (cell.row >= 0 && !IsOpen(cell)) {  // a number or a name, where keys would do nothing
    List_SelectRow(*this, cell.row);
    if (const ListCell first = List_SelectedCell(*this); IsOpen(first)) cell = first;
  }
  Enter(cell, false);
  selected = List_FirstSelected(*this);
}

bool EditGrid::IsTyping() const { return typing_ && DlgItem_GetText(editor_) != before_; }

bool EditGrid::Handle(ItemId hit) {
  const DlgEvent::What what = Dlg_Event().what;
  if (what == DlgEvent::Idle) return true;
  if (hit == editor_) {
    if (what == DlgEvent::Changed) changed = true;
    List_SelectCell(*this, at_);  // it may have been scrolled away
    return true;
  }
  if (hit == editor_ + Key::Escape) {
    if (typing_) changed = changedBefore_;
    Close();
    return true;
  }
  const bool wasOpen = holding_;
  if (!Leave(hit == Cancel || Dlg_Event().leaves)) return false;
  switch (hit - editor_) {
    case Key::Tab: return GoOn(Key::Tab, Next(1, 0));
    case Key::BackTab: return GoOn(Key::BackTab, Next(-1, 0));
    case Key::Return: return GoOn(Key::Return, returnEnds ? at_ : Next(0, 1));
    case Key::Down: return Enter(Next(0, 1), false);
    case Key::Up: return Enter(Next(0, -1), false);
    case Key::Space: return Enter(List_SelectedCell(*this), true);
  }
  switch (hit == item_ ? what : DlgEvent::Idle) {
    case DlgEvent::Hit:
    case DlgEvent::DoubleClick: return Enter(List_SelectedCell(*this), true);
    case DlgEvent::KeyPress: return !wasOpen || Enter(List_SelectedCell(*this), false);  // an arrow
    default: return true;
  }
}

bool EditGrid::Enter(ListCell cell, bool press) {
  List_SelectCell(*this, cell);
  if (cell.row < 0 || !IsOpen(cell)) return true;
  at_ = cell;
  changedBefore_ = changed;
  HoldKeys(true);
  const Column& column = columns_[cell.col];
  before_ = TextOf(cell);
  if (column.kind == CellLook::Text) {
    typing_ = true;
    const Rect place = List_CellRect(*this, cell);
    Edit_New(editor_, item_, {place.left + 1, place.top, place.right - 1, place.bottom - 1}, before_,
             {.align = column.align});
    DlgItem_LimitText(editor_, Longest(cell));
    DlgItem_SelectText(editor_);
    return true;
  }
  DlgItem_SelectText(item_);
  if (!press) return true;
  if (column.kind == CellLook::Check) return Put(Turned(before_));
  int current = Offer(cell);
  const auto& choices = Popup_Menu(column.menuId).items;
  if (const auto found = std::ranges::find(choices, before_); current == 0 && found != choices.end())
    current = static_cast<int>(found - choices.begin()) + 1;
  const int taken = Popup_OpenAt(item_, List_CellRect(*this, cell), column.menuId, current);
  return !taken || taken == current || Put(std::to_string(taken));
}

bool EditGrid::GoOn(int key, ListCell next) {
  if (next != at_) return Enter(next, false);
  Dlg_GoOn(key);
  return true;
}

// Stores what was typed. If refused, shows why and keeps the cell open; after Cancel the cell just closes.
bool EditGrid::Leave(bool cancelled) {
  const std::string typed = typing_ ? DlgItem_GetText(editor_) : before_;
  if (cancelled && typed != before_) {
    changed = StoreIn(at_, typed).empty() || changedBefore_;
  } else if (typed != before_) {
    const ListCell asked = List_SelectedCell(*this);
    List_SelectCell(*this, at_);
    if (!Put(typed)) {
      DlgItem_SelectText(editor_);
      return false;
    }
    List_SelectCell(*this, asked);
  }
  Close();
  return true;
}

bool EditGrid::Put(const std::string& typed) {
  const std::string refused = StoreIn(at_, typed);
  if (refused == CellDeclined) {
    DlgItem_SetTextNoFocus(editor_, before_);
    changed = changedBefore_;
  } else if (!refused.empty()) {
    WarningBox(typing_ ? Refusal_Text(typed, refused) : refused);
  } else {
    changed = true;
  }
  DlgItem_Redraw(item_);
  return refused.empty();
}

void EditGrid::Close() {
  if (std::exchange(typing_, false)) Edit_Dispose(editor_);
  HoldKeys(false);
}

void EditGrid::HoldKeys(bool hold) {
  if (std::exchange(holding_, hold) == hold) return;
  for (const int key : cellKeys) Dlg_MapKey(key, hold ? editor_ + key : 0, item_);
}

// From a read-only cell, Tab goes to the next one that can be opened, if there is one in that direction.
void EditGrid::LeadTab() {
  if (holding_) return;
  at_ = List_SelectedCell(*this);
  const bool shown = at_.row >= 0 && !IsOpen(at_);
  Dlg_MapKey(Key::Tab, shown && IsOpen(Next(1, 0)) ? editor_ + Key::Tab : 0, item_);
  Dlg_MapKey(Key::BackTab, shown && IsOpen(Next(-1, 0)) ? editor_ + Key::BackTab : 0, item_);
}

// The next cell that can be opened, in reading order or in the same column; the same one when there is none.
ListCell EditGrid::Next(int columns, int rows) const {
  const int width = static_cast<int>(columns_.size()), count = List_CountRows(*this);
  for (ListCell cell = at_;;) {
    cell.row += rows;
    cell.col += columns;
    if (cell.col < 0 || cell.col >= width) cell = {cell.row + columns, columns > 0 ? 0 : width - 1};
    if (cell.row < 0 || cell.row >= count) return at_;
    if (IsOpen(cell)) return cell;
  }
}
