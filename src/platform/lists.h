#pragma once
// Window: lists in dialogs: rows of text cells, painted from declared columns or by a draw procedure.
#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/basics.h"
#include "platform/columns.h"

struct ListHits {  // 0: the list's own item
  ItemId click = 0, doubleClick = 0;
};

struct CellDraw {
  Rect rect;  // starts at 0, 0; background and colors are set
  ListCell cell;
  bool selected;
  std::string_view data;
};

// A cell that is edited in place. A check box is checked unless its text is "" or "0"; "2" is a dash.
struct CellLook {
  enum Kind : std::uint8_t { Text, Check, Menu } kind = Text;
  bool open = false;  // the user may change it
  enum class Frame : std::uint8_t { None, Faint, Strong } frame = Frame::None;
  bool endsGroup = false;  // a line below it
  bool faint = false;      // its text is gray and in italics: a remark instead of a value
};

// A list and its window can end in either order. Every press on a row gives the click's hit, and a second one soon
// after it the double click's. Keys that move the selection give the click's hit too, with Dlg_Event().what ==
// KeyPress. The user can sort declared columns by a heading; the program's row numbers stay the same.
class CellList {
 public:
  using DrawProc = std::function<void(const CellDraw&)>;  // null: the cells' texts are shown

  // Rows without a window.
  CellList();
  // With several columns, single cells are selected, and all are equally wide.
  CellList(ItemId, DrawProc, ListHits = {}, int columns = 1);
  // Selects single cells, under headings.
  CellList(ItemId, std::vector<TableText::Column>, DrawProc, ListHits = {});
  CellList(CellList&&) noexcept;
  CellList& operator=(CellList&&) noexcept;
  virtual ~CellList();

  struct Data;
  Data& data() const { return *data_; }

 protected:
  CellList(ItemId, std::vector<TableText::Column>, ListHits);
  CellList(ItemId, std::vector<TableText::Column>, std::function<CellLook(int row, int column)>);
  void ShowRows(int count, std::function<std::string(int row, int column)> text);

 private:
  std::shared_ptr<Data> data_;
};

template <class Row>
class RowList : public CellList {
 public:
  RowList(ItemId item, std::vector<ListColumn<Row>> columns, ListHits hits = {})
      : CellList(item, Heads(columns), hits), shown_(std::make_shared<Shown>(Shown{std::move(columns), {}})) {}

  void Show(std::vector<Row> rows) {  // keeps the selected position
    shown_->rows = std::move(rows);
    ShowRows(static_cast<int>(shown_->rows.size()),
             [shown = shown_](int row, int column) { return shown->columns[column].text(shown->rows[row]); });
  }
  const Row* Selected() const;
  const std::vector<Row>& Rows() const { return shown_->rows; }

 private:
  struct Shown {
    std::vector<ListColumn<Row>> columns;
    std::vector<Row> rows;
  };
  static std::vector<TableText::Column> Heads(const std::vector<ListColumn<Row>>& columns) {
    std::vector<TableText::Column> heads;
    for (const auto& c : columns) heads.push_back({c.title, c.chars, c.align});
    return heads;
  }
  std::shared_ptr<Shown> shown_;
};

int List_AddRows(CellList&, int count, int before = 32767);  // returns the first new row
void List_AddRow(CellList&, std::string_view);
void List_DeleteRows(CellList&, int count = 0, int from = 0);  // count 0: all
int List_CountRows(const CellList&);
void List_SetCell(CellList&, ListCell, std::string_view);
std::string_view List_GetCell(const CellList&, ListCell);

template <class T>
void List_SetCellAs(CellList& list, ListCell cell, const T& value) {
  static_assert(std::is_trivially_copyable_v<T>);
  List_SetCell(list, cell, {reinterpret_cast<const char*>(&value), sizeof value});
}
template <class T>
std::optional<T> List_CellAs(const CellList& list, ListCell cell) {
  static_assert(std::is_trivially_copyable_v<T>);
  const std::string_view bytes = List_GetCell(list, cell);
  if (bytes.size() != sizeof(T)) return {};
  T value;
  std::memcpy(&value, bytes.data(), sizeof value);
  return value;
}

int List_FirstSelected(const CellList&);  // -1: none
void List_SelectRow(CellList&, int row);  // only this one, scrolled into view; -1: none
// The row that is `by` rows below this one, as the user has sorted them; the same one if the list ends before it.
int List_RowBeside(const CellList&, int row, int by);
void List_SelectNext(CellList&);
void List_ScrollToTop(CellList&);  // for when the list gets other rows
void List_AllowMany(CellList&);
void List_AllowMore(CellList&);  // normally one row, more with Ctrl or Shift
std::vector<int> List_SelectedRows(const CellList&);
void List_SetSelect(CellList&, int row, bool);
ListCell List_SelectedCell(const CellList&);  // of a list of single cells; {-1, -1}: none
void List_SelectCell(CellList&, ListCell);
Rect List_CellRect(const CellList&, ListCell);       // within the list's item: where an edit field covers the cell
void List_SetRowHeight(CellList&, int dialogUnits);  // 0: the rows fill the list
// Rows can be dragged onto any item, which reports Dropped; other hits stay. `outline`: what is dragged instead of the
// row's outline, relative to the mouse.
void List_EnableDrag(CellList&, std::function<Rect(int row)> outline = {});
void List_SetNone(CellList&, std::string_view text);  // what the list says while it has no rows
void List_SkipEmpty(CellList&);                       // the user can't select rows without text
// Groups open and close the rows below them, up to the next group. All begin closed.
void List_SetGroups(CellList&, std::function<bool(int row)> isGroup);

template <class Row>
const Row* RowList<Row>::Selected() const {
  const int row = List_FirstSelected(*this);
  return row >= 0 && row < static_cast<int>(shown_->rows.size()) ? &shown_->rows[row] : nullptr;
}
