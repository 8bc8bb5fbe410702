#include "platform/lists.h"

#include <cassert>

#include "platform/choice_list.h"
#include "platform/list_codes.h"
#include "platform/list_start.h"
#include "platform/qt/lists_view.h"

namespace {
const bool ready = (
    Form_NewList = [](QWidget* parent) -> QTreeView* { return Child<ListView>(parent); }, true);

void Attach(CellList::Data& list, ItemId item, ListHits hits) {
  if (!list.heads.empty()) list.columns = static_cast<int>(list.heads.size());
  if (auto* view = ItemAs<ListView>(item)) view->Attach(list, hits);
}
}  // namespace

CellList::CellList() : data_(std::make_shared<Data>()) {}

CellList::CellList(ItemId item, DrawProc draw, ListHits hits, int columns) : CellList() {
  data().draw = std::move(draw);
  data().columns = columns;
  data().singleCells = columns > 1;
  Attach(data(), item, hits);
}

CellList::CellList(ItemId item, std::vector<TableText::Column> heads, DrawProc draw, ListHits hits) : CellList() {
  data().heads = std::move(heads);
  data().draw = std::move(draw);
  data().singleCells = data().leadsOn = true;
  Attach(data(), item, hits);
}

CellList::CellList(ItemId item, std::vector<TableText::Column> heads, ListHits hits) : CellList() {
  data().heads = std::move(heads);
  Attach(data(), item, hits);
}

CellList::CellList(ItemId item, std::vector<TableText::Column> heads, std::function<CellLook(int, int)> look)
    : CellList() {
  data().heads = std::move(heads);
  data().look = std::move(look);
  data().singleCells = true;
  Attach(data(), item, {});
}

CellList::CellList(CellList&&) noexcept = default;
CellList& CellList::operator=(CellList&&) noexcept = default;
CellList::~CellList() = default;

void CellList::ShowRows(int count, std::function<std::string(int row, int column)> text) {
  data().text = std::move(text);
  data().Show(count);
}

int List_AddRows(CellList& list, int count, int before) {
  CellList::Data& d = list.data();
  assert(!d.text);
  const int at = std::clamp(before, 0, d.rows);
  if (count <= 0) return at;
  d.cells.insert(d.cells.begin() + at * d.columns, static_cast<std::size_t>(count) * d.columns, {});
  d.rows += count;
  d.RowsChanged();
  return at;
}

void List_AddRow(CellList& list, std::string_view text) { List_SetCell(list, {List_AddRows(list, 1), 0}, text); }

void List_DeleteRows(CellList& list, int count, int from) {
  CellList::Data& d = list.data();
  assert(!d.text);
  if (count <= 0 || count >= d.rows) {
    from = 0;
    count = d.rows;
  }
  if (from < 0 || from >= d.rows) return;
  count = std::min(count, d.rows - from);
  const auto first = d.cells.begin() + from * d.columns;
  d.cells.erase(first, first + count * d.columns);
  d.rows -= count;
  d.RowsChanged();
}

int List_CountRows(const CellList& list) { return list.data().rows; }

void List_SetCell(CellList& list, ListCell cell, std::string_view text) {
  CellList::Data& d = list.data();
  if (!d.Has(cell)) return;
  d.cells[static_cast<std::size_t>(cell.row) * d.columns + cell.col] = text;
  if (d.view) d.view->viewport()->update();
}

std::string_view List_GetCell(const CellList& list, ListCell cell) {
  const CellList::Data& d = list.data();
  if (!d.Has(cell)) return {};
  return d.cells[static_cast<std::size_t>(cell.row) * d.columns + cell.col];
}

int List_FirstSelected(const CellList& list) {
  const std::vector<int> rows = List_SelectedRows(list);
  return rows.empty() ? -1 : rows.front();
}

int List_FramedRow(const CellList& list) {
  list.data().Sync();
  const QModelIndex at = list.data().selection.currentIndex();
  return at.isValid() ? list.data().ProgramRow(at.row()) : -1;
}

void List_SelectRow(CellList& list, int row) {
  const CellList::Data& d = list.data();
  int column = 0;  // or the first that can be edited
  while (d.look && d.Has({row, column}) && !d.look(row, column).open) ++column;
  List_SelectCell(list, {row, d.Has({row, column}) ? column : 0});
}

ListCell List_SelectedCell(const CellList& list) {
  list.data().Sync();
  const QModelIndexList cells = list.data().selection.selectedIndexes();
  return cells.isEmpty() ? ListCell{-1, -1} : ListCell{cells.front().row(), cells.front().column()};
}

void List_SelectCell(CellList& list, ListCell cell) {
  CellList::Data& d = list.data();
  d.Sync();
  const QModelIndex at = d.Shown(cell);
  if (!at.isValid()) return d.selection.clear();
  d.selection.setCurrentIndex(at, QItemSelectionModel::ClearAndSelect |
                                      (d.singleCells ? QItemSelectionModel::NoUpdate : QItemSelectionModel::Rows));
  if (d.view && d.view->isVisible()) d.view->scrollTo(at);
}

int List_RowBeside(const CellList& list, int row, int by) {
  CellList::Data& d = list.data();
  d.Sync();
  const int beside = d.Shown({row, 0}).row() + by;
  return beside >= 0 && beside < d.rows ? d.ProgramRow(beside) : row;
}

void List_SelectNext(CellList& list) { List_SelectRow(list, List_RowBeside(list, List_FirstSelected(list), 1)); }

void List_ScrollToTop(CellList& list) {
  list.data().Sync();
  if (list.data().view) list.data().view->scrollToTop();
}

void List_StartAt(CellList& list, int row, int column) {
  CellList::Data& d = list.data();
  d.Sync();
  const QModelIndex at = d.Shown({row, column});
  d.selection.setCurrentIndex(at, QItemSelectionModel::NoUpdate);
  if (d.view) d.view->scrollTo(at, QAbstractItemView::PositionAtTop);
}

void List_AllowMany(CellList& list) {
  if (list.data().view) list.data().view->setSelectionMode(QAbstractItemView::MultiSelection);
}

void List_AllowMore(CellList& list) {
  if (list.data().view) list.data().view->setSelectionMode(QAbstractItemView::ExtendedSelection);
}

std::vector<int> List_SelectedRows(const CellList& list) {
  CellList::Data& d = list.data();
  d.Sync();
  std::vector<int> rows;
  for (const QItemSelectionRange& range : d.selection.selection())
    for (int row = range.top(); row <= range.bottom(); ++row)
      if (d.flags(d.index(row, 0)) & Qt::ItemIsSelectable) rows.push_back(d.ProgramRow(row));
  std::ranges::sort(rows);
  rows.erase(std::ranges::unique(rows).begin(), rows.end());
  return rows;
}

void List_SetSelect(CellList& list, int row, bool selected) {
  CellList::Data& d = list.data();
  d.Sync();
  if (row < 0) return d.selection.clearSelection();
  d.selection.select(d.Shown({row, 0}), QItemSelectionModel::Rows |
                                            (selected ? QItemSelectionModel::Select : QItemSelectionModel::Deselect));
}

Rect List_CellRect(const CellList& list, ListCell cell) {
  CellList::Data& d = list.data();
  d.Sync();
  if (!d.view || !d.Has(cell)) return {};
  const QRect r = d.view->visualRect(d.Shown(cell));
  return {r.left(), r.top(), r.left() + r.width(), r.top() + r.height()};
}

void List_SetRowHeight(CellList& list, int dialogUnits) {
  if (ListView* view = list.data().view) view->SetRowHeight(dialogUnits * view->fontMetrics().height() / 8);
}

void List_EnableDrag(CellList& list, std::function<Rect(int row)> outline) {
  if (list.data().view) list.data().view->EnableDrag(std::move(outline));
}

void List_SetNone(CellList& list, std::string_view text) { list.data().none = Q(text); }
void List_SetInk(CellList& list, std::function<Ink(ListCell)> ink) { list.data().ink = std::move(ink); }
void List_SkipEmpty(CellList& list) { list.data().skipsEmpty = true; }
void List_TakeCodes(CellList& list) { list.data().isOfCodes = true; }
void List_NameBy(CellList& list, int columns) { list.data().namedBy = columns; }
void List_Settle(CellList& list, ItemId hit) { list.data().settles = hit; }
void List_LeadOn(CellList& list, bool on) { list.data().leadsOn = on; }
const std::string& List_Typed(const CellList& list) { return list.data().typed; }

void List_SetGroups(CellList& list, std::function<bool(int row)> isGroup) {
  list.data().isGroup = std::move(isGroup);
  list.data().Sync();
  if (ListView* view = list.data().view) {
    view->setSortingEnabled(false);
    view->CloseGroups();
  }
}
