#include "grades/list_entry/sheet_grid.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "platform/draw.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
constexpr Color selectedTint = 0xC6DCF2, gridColor = 0xCCCCCC;

ListCell inList(ListCell cell) { return {cell.row, cell.col + 1}; }
ListCell inSheet(ListCell cell) { return {cell.row, cell.col - 1}; }

std::vector<TableText::Column> headingsOf(const ClassSheet& sheet) {
  std::vector<TableText::Column> headings{{"Name", 24, Align::Left}};
  for (const ClassSheet::Column& column : sheet.columns) headings.push_back({column.heading, 3, Align::Center});
  return headings;
}
}  // namespace

SheetGrid::SheetGrid(ItemId item, const ClassSheet& sheet)
    : item_(item),
      columns_(static_cast<int>(sheet.columns.size()) + 1),
      list_(item, headingsOf(sheet), [this](const CellDraw& cell) { Draw(cell); }) {
  List_AddRows(list_, static_cast<int>(sheet.rows.size()));
  for (int n = 0; const ClassSheet::Row& row : sheet.rows)
    List_SetCell(list_, {n++, 0}, FormatStudentName_LastFirstM(MemoryList[row.recordNumber]));
  Select({0, 0});
}

void SheetGrid::SetText(ListCell cell, std::string_view text) { List_SetCell(list_, inList(cell), text); }

void SheetGrid::Select(ListCell cell) {
  anchor_ = cell;
  selected_ = {cell};
  List_SelectCell(list_, inList(cell));
  DlgItem_Redraw(item_);
}

void SheetGrid::Reveal() { List_SelectCell(list_, List_SelectedCell(list_)); }

void SheetGrid::Move(int down, int right) {
  const ListCell from = List_SelectedCell(list_);
  const ListCell to{std::clamp(from.row + down, 0, List_CountRows(list_) - 1),
                    std::clamp(from.col + right, 1, columns_ - 1)};
  if (to == from) return;
  List_SelectCell(list_, to);
  Accept();
}

void SheetGrid::Accept() {
  const ListCell cell = inSheet(List_SelectedCell(list_));
  if (cell.row < 0) return;
  const DlgEvent& event = Dlg_Event();
  if (cell.col < 0) return Select({cell.row, anchor_.col});  // a name
  if (event.shift) {
    selected_.clear();
    for (int row = std::min(anchor_.row, cell.row); row <= std::max(anchor_.row, cell.row); ++row)
      for (int column = std::min(anchor_.col, cell.col); column <= std::max(anchor_.col, cell.col); ++column)
        selected_.push_back({row, column});
  } else if (event.ctrl && event.what != DlgEvent::KeyPress) {
    if (std::ranges::count(selected_, cell) == 0) selected_.push_back(cell);
    std::ranges::sort(selected_, {}, [](ListCell c) { return std::pair(c.row, c.col); });
    anchor_ = cell;
  } else {
    Select(cell);
  }
  DlgItem_Redraw(item_);
}

void SheetGrid::Draw(const CellDraw& cell) const {
  const bool isName = cell.cell.col == 0;
  const auto marks = [&](ListCell chosen) {
    return isName ? chosen.row == cell.cell.row : inList(chosen) == cell.cell;
  };
  if (!cell.selected && std::ranges::any_of(selected_, marks)) {
    Rect_Fill(cell.rect, selectedTint);
    Text_SetColor(PenBlack);
  }
  const int top = (cell.rect.height() - Text_GetMetrics().lineHeight()) / 2;
  Rect_Fill({0, cell.rect.bottom - 1, cell.rect.right, cell.rect.bottom}, gridColor);
  if (isName) return Text_Draw(4, top, Text_TruncateToWidth(cell.rect.width() - 4, cell.data));
  Rect_Fill({0, 0, 1, cell.rect.bottom}, gridColor);
  Text_Draw(cell.rect.width() / 2, top, cell.data, Align::Center);
}
}  // namespace grades
