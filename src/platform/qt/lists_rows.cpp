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
  Guarded([&] { found = text(ProgramRow(c.row), c.col); });
  return found;
}

Page CellList::Data::Drawn(ListCell c, QSize size, std::optional<Color> selected) const {
  const std::string data = Text(c);
  const PortScope on(WindowOf(view));
  Page page;
  Guarded([&] {
    page = Record([&] {
      if (view) Text_SetFontSet("Arial", view->fontInfo().pixelSize() * 720 / 96);  // as large as in columns
      if (selected) Text_SetColor(*selected);
      draw({{0, 0, size.width(), size.height()}, c, selected.has_value(), data});
    });
  });
  return page;
}

void CellList::Data::Show(int count) {
  const bool other = count != known_;
  rows = std::min(rows, count);  // the others have no texts anymore
  sort(-1, {});                  // what is selected keeps the program's row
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
  if (!view) return;
  if (isGroup && other) view->CloseGroups();
  sort(view->header()->sortIndicatorSection(), view->header()->sortIndicatorOrder());
  view->viewport()->update();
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
  if (view && isGroup) view->CloseGroups();
  if (view) view->scrollToTop();
}

Qt::ItemFlags CellList::Data::flags(const QModelIndex& at) const {
  for (int column = 0; skipsEmpty && Text({at.row(), column}).empty(); ++column)
    if (column == columns - 1) return Qt::NoItemFlags;
  return QAbstractTableModel::flags(at);
}

QVariant CellList::Data::data(const QModelIndex& at, int role) const {
  const ListCell cell{at.row(), at.column()};
  if (!Has(cell)) return {};
  if (role == Qt::TextAlignmentRole && !heads.empty()) return Aligned(heads[cell.col].align);
  const bool spoken = role == Qt::AccessibleTextRole || role == Qt::CheckStateRole;
  if (spoken && look && look(cell.row, cell.col).kind == CellLook::Check)
    return role == Qt::CheckStateRole ? CheckOf(Text(cell)) : QVariant(Q(heads[cell.col].title));
  if (role == Qt::AccessibleTextRole && cell.col == 0 && isGroup && isGroup(cell.row) && view)
    return Q(Text(cell)) + (view->IsOpen(cell.row) ? ", open" : ", closed");
  if (role == Qt::ToolTipRole && view && !draw) return view->IsCut(at) ? Q(Text(cell)) : QVariant();
  if (ink && (role == Qt::ForegroundRole || role == Qt::FontRole)) {
    const Ink own = ink({ProgramRow(cell.row), cell.col});
    if (role == Qt::ForegroundRole)
      return own.color ? QVariant(ScreenColor(*own.color, QApplication::palette())) : QVariant();
    QFont italic;
    italic.setItalic(true);
    return own.italic ? QVariant(italic) : QVariant();
  }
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
