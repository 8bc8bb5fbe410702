#include "platform/qt/lists_view.h"

namespace {
QVariant Aligned(Align align) {
  const auto side = align == Align::Right ? Qt::AlignRight : align == Align::Center ? Qt::AlignHCenter : Qt::AlignLeft;
  return static_cast<int>(side | Qt::AlignVCenter);
}
}  // namespace

CellList::Data::~Data() {
  if (view) view->Detach();
}

std::string CellList::Data::Text(ListCell c) const {
  if (!Has(c)) return {};
  if (!text) return cells[static_cast<std::size_t>(c.row) * columns + c.col];
  std::string found;
  Guarded([&] { found = text(c.row, c.col); });
  return found;
}

Page CellList::Data::Drawn(ListCell c, QSize size, std::optional<Color> selected) const {
  const std::string data = Text(c);
  const PortScope on(WindowOf(view));
  Page page;
  Guarded([&] {
    page = Record([&] {
      if (selected) Text_SetColor(*selected);
      draw({{0, 0, size.width(), size.height()}, c, selected.has_value(), data});
    });
  });
  return page;
}

void CellList::Data::Show(int count) {
  if (!selection.selection().isEmpty() && selection.currentIndex().row() >= count) selection.clear();
  if (count > known_) {
    beginInsertRows({}, known_, count - 1);
    known_ = rows = count;
    endInsertRows();
  } else if (count < known_) {
    beginRemoveRows({}, count, known_ - 1);
    known_ = rows = count;
    endRemoveRows();
  }
  if (view) view->viewport()->update();
}

void CellList::Data::RowsChanged() {
  if (!std::exchange(changed_, true) && view)
    QMetaObject::invokeMethod(
        this, [this] { Sync(); }, Qt::QueuedConnection);
}

void CellList::Data::Sync() {
  if (!std::exchange(changed_, false)) return;
  beginResetModel();
  known_ = rows;
  endResetModel();
  if (view) view->scrollToTop();
}

QVariant CellList::Data::data(const QModelIndex& at, int role) const {
  const ListCell cell{at.row(), at.column()};
  if (!Has(cell)) return {};
  if (role == Qt::TextAlignmentRole && !heads.empty()) return Aligned(heads[cell.col].align);
  if (role == Qt::ToolTipRole && view && !draw) return view->IsCut(at) ? Q(Text(cell)) : QVariant();
  if (role != Qt::DisplayRole) return {};
  if (!draw) return Q(Text(cell));
  QStringList lines;  // what a screen reader says and typing finds
  const QSize size = view ? QSize(view->columnWidth(cell.col), view->RowHeight()) : QSize();
  for (const std::string& line : Page_Rows(Drawn(cell, size))) lines << Q(line);
  return lines.join(" | ");
}

QVariant CellList::Data::headerData(int section, Qt::Orientation, int role) const {
  if (section >= static_cast<int>(heads.size())) return {};
  if (role == Qt::TextAlignmentRole) return Aligned(heads[section].align);
  return role == Qt::DisplayRole ? Q(heads[section].title) : QVariant();
}
