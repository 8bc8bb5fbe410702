#pragma once
// Window: lists whose cells are edited in place. A click opens a cell, and so does Space or typing on the selected one.
// Tab, Return and the arrows move to others; Escape closes it unchanged. A value is stored in its row when the user
// leaves it. From the last cell, Tab goes to the next item, and Return to Find or Done: an extra value replaces none.
#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "platform/basics.h"
#include "platform/columns.h"
#include "platform/dialogs.h"
#include "platform/lists.h"

// Returned by a Store that asked the user, who declined: the cell stays open, with the text that it had.
constexpr std::string_view CellDeclined = "\x1B";

template <class Row>
struct EditColumn {
  // Returns "" if the value was stored, otherwise a message for the user. Popups give the chosen position, check boxes
  // "1" or "0".
  using Store = std::function<std::string(Row&, const std::string& typed)>;

  ListColumn<Row> column;  // a check box is checked unless its text is "" or "0"
  CellLook::Kind kind = CellLook::Text;
  Store store = {};  // none: read-only
  int longest = 0, menuId = 0;
  std::function<bool(const Row&)> open = {};
  std::function<int(const Row&)> longestIn = {};  // where rows differ
  std::function<int(const Row&)> offer = {};  // where rows differ: fills the popup, and returns its current position
  std::function<void(const Row&, CellLook&)> adorn = {};  // its frame and lines

  EditColumn when(std::function<bool(const Row&)> condition) && {  // in other rows the cell is read-only
    open = std::move(condition);
    return std::move(*this);
  }
  EditColumn upTo(std::function<int(const Row&)> characters) && {
    longestIn = std::move(characters);
    return std::move(*this);
  }
};

template <class Row>
EditColumn<Row> Cell_Shown(ListColumn<Row> column) {
  return {std::move(column)};
}
template <class Row>
EditColumn<Row> Cell_Text(ListColumn<Row> column, int longest, typename EditColumn<Row>::Store store) {
  return {std::move(column), CellLook::Text, std::move(store), longest};
}
template <class Row>
EditColumn<Row> Cell_Menu(ListColumn<Row> column, int menuId, typename EditColumn<Row>::Store store) {
  return {std::move(column), CellLook::Menu, std::move(store), 0, menuId};
}
template <class Row>
EditColumn<Row> Cell_Check(ListColumn<Row> column, typename EditColumn<Row>::Store store) {
  return {std::move(column), CellLook::Check, std::move(store)};
}

// The item id of the field over a list's open cell. Keys that act on the cell are hits with the ids after it.
constexpr ItemId CellEditorOf(ItemId list) { return 100000 + 100 * list; }
constexpr ItemId CellSpaceOf(ItemId list) { return CellEditorOf(list) + Key::Space; }

// The part of EditList that does not depend on the type of its rows.
class EditGrid : public CellList {
 public:
  // Call once for each hit. False: a value was refused, and the cell stays open with its text selected.
  bool Accept(ItemId hit);
  void Open(ListCell);    // check boxes and popups wait for Space or a click
  bool IsTyping() const;  // like that of Fields: the text isn't in its row yet

  int selected = -1;        // row
  bool changed = false;     // the user typed or chose something; the window resets it
  bool readOnly = false;    // clicks only select
  bool returnEnds = false;  // Return leaves the list from any cell: the items next to it are about that row

 protected:
  struct Column {
    CellLook::Kind kind;
    Align align;
    int menuId;
  };
  EditGrid(ItemId, std::vector<TableText::Column> heads, std::vector<Column>);
  EditGrid(EditGrid&&) = delete;
  void ShowCells(int rows);

  virtual std::string TextOf(ListCell) const = 0;
  virtual bool CanOpen(ListCell) const = 0;
  virtual int Longest(ListCell) const = 0;
  virtual std::string StoreIn(ListCell, const std::string& typed) = 0;
  virtual int Offer(ListCell) = 0;  // the popup's current position; 0: the one with the cell's text
  virtual CellLook Adorned(ListCell, CellLook) const = 0;

 private:
  bool Handle(ItemId hit);
  bool Enter(ListCell, bool press);  // press: toggles a check box, opens a popup
  bool GoOn(int key, ListCell next);
  bool Leave(bool cancelled);
  bool Put(const std::string& typed);
  void Close();
  void HoldKeys(bool);
  void LeadTab();
  ListCell Next(int columns, int rows) const;
  bool IsOpen(ListCell cell) const { return !readOnly && CanOpen(cell); }

  ItemId item_, editor_;
  std::vector<Column> columns_;
  ListCell at_{-1, -1};   // the cell opened or selected last
  bool typing_ = false;   // a field is over it
  bool holding_ = false;  // Tab, Return and Escape belong to the cells, not to the window
  std::string before_;    // the open cell's text
  bool changedBefore_ = false;
};

template <class Row>
class EditList : public EditGrid {
 public:
  EditList(ItemId item, std::vector<EditColumn<Row>> columns)
      : EditGrid(item, Heads(columns), Kinds(columns)), columns_(std::move(columns)) {}

  void Show(std::vector<Row> shown) {  // keeps the selected position
    rows = std::move(shown);
    ShowCells(static_cast<int>(rows.size()));
  }

  // Lists that are created again may have other columns.
  std::string TitleOf(int column) const { return column < 0 ? "" : columns_[column].column.title; }
  int ColumnOf(std::string_view title) const {  // -1: none
    const auto at = std::ranges::find_if(columns_, [&](auto& c) { return c.column.title == title; });
    return at == columns_.end() ? -1 : static_cast<int>(at - columns_.begin());
  }

  std::vector<Row> rows;  // after adding, removing or sorting some: Show(std::move(rows))

 private:
  static std::vector<TableText::Column> Heads(const std::vector<EditColumn<Row>>& columns) {
    std::vector<TableText::Column> heads;
    for (const auto& c : columns) {
      const int arrow = c.kind == CellLook::Menu && c.column.chars ? 3 : 0;
      heads.push_back({c.column.title, c.column.chars + arrow, c.column.align});
    }
    return heads;
  }
  static std::vector<Column> Kinds(const std::vector<EditColumn<Row>>& columns) {
    std::vector<Column> kinds;
    for (const auto& c : columns) kinds.push_back({c.kind, c.column.align, c.menuId});
    return kinds;
  }

  bool Has(ListCell cell) const { return cell.row >= 0 && cell.row < static_cast<int>(rows.size()); }
  std::string TextOf(ListCell cell) const override {
    return Has(cell) ? columns_[cell.col].column.text(rows[cell.row]) : std::string();
  }
  bool CanOpen(ListCell cell) const override {
    const EditColumn<Row>& c = columns_[cell.col];
    return Has(cell) && c.store && (!c.open || c.open(rows[cell.row]));
  }
  int Longest(ListCell cell) const override {
    const EditColumn<Row>& c = columns_[cell.col];
    return c.longestIn ? c.longestIn(rows[cell.row]) : c.longest;
  }
  std::string StoreIn(ListCell cell, const std::string& typed) override {
    return columns_[cell.col].store(rows[cell.row], typed);
  }
  int Offer(ListCell cell) override {
    const EditColumn<Row>& c = columns_[cell.col];
    return c.offer ? c.offer(rows[cell.row]) : 0;
  }
  CellLook Adorned(ListCell cell, CellLook look) const override {
    if (const EditColumn<Row>& c = columns_[cell.col]; c.adorn && Has(cell)) c.adorn(rows[cell.row], look);
    return look;
  }

  std::vector<EditColumn<Row>> columns_;
};
