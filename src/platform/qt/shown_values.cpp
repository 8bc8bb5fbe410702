#include "platform/shown_values.h"

#include "platform/qt/lists_view.h"

namespace {
void AddCells(const CellList::Data& list, std::vector<std::string>& values) {
  for (int row = 0; row < list.rows; ++row)
    for (int column = 0; column < list.columns; ++column) values.push_back(list.Text({row, column}));
}
}  // namespace

std::vector<std::string> Win_ShownValues() {
  std::vector<std::string> values;
  const DlgWindow* window = Port();
  if (!window) return values;
  for (const QWidget* item : window->findChildren<QWidget*>()) {
    const ItemId id = window->IdOf(item);
    if (!item->isVisible() || window->Item(id) != item) continue;
    const auto* list = dynamic_cast<const ListView*>(item);
    const auto* button = qobject_cast<const QAbstractButton*>(item);
    const bool isOpenCell = dynamic_cast<const ListView*>(window->Item(window->IdOf(item->parentWidget())));
    if (list && list->List()) AddCells(*list->List(), values);
    if (list || isOpenCell || (button && !button->isChecked())) continue;
    if (const std::string text = DlgItem_GetText(id); !text.empty()) values.push_back(std::to_string(id) + " " + text);
  }
  return values;
}
