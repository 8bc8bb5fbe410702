#include "platform/qt/lists_view.h"

#include "platform/dates.h"
#include "platform/qt/lists_paint.h"

namespace {
constexpr int Margin = 8;           // of a cell, left and right together
constexpr int Narrowest = 16;       // column that the user can make
constexpr int Narrow = 60;          // a column that takes the rest becomes no narrower, the list then scrolls
constexpr int RestCharacters = 20;  // that it asks room for when its width is not given
constexpr int RowsAskedFor = 10;

const QItemSelectionModel::SelectionFlags TheRow = QItemSelectionModel::Rows;
}  // namespace

ListView::ListView(QWidget* parent) : QTreeView(parent) {
  setItemDelegate(Child<CellPainter>(*this));
  itemDelegate()->setParent(this);
  setRootIsDecorated(false);
  setItemsExpandable(false);
  setUniformRowHeights(true);
  setEditTriggers(NoEditTriggers);
  setHeaderHidden(true);
  header()->setStretchLastSection(false);
  header()->setMinimumSectionSize(Narrowest);
  connect(header(), &QHeaderView::sectionResized, this, &ListView::ColumnDragged);
}

void ListView::Attach(CellList::Data& list, ListHits hits) {
  Detach();
  list_ = &list;
  list.view = this;
  hits_ = hits;
  setModel(&list);
  setSelectionModel(&list.selection);
  setAllColumnsShowFocus(!list.singleCells);
  rowHeight_ = list.draw ? Text_GetMetrics().lineHeight() + 2 : fontMetrics().height() + 4;
  setHeaderHidden(std::ranges::all_of(list.heads, [](auto& head) { return head.title.empty(); }));
  if (list.look)  // the row of the chosen cell is tinted
    connect(&list.selection, &QItemSelectionModel::currentRowChanged, viewport(), qOverload<>(&QWidget::update));
  MeasureColumns();
  updateGeometry();
}

void ListView::Detach() {
  if (list_) list_->view = nullptr;
  list_ = nullptr;
  widths_.clear();
  setModel(nullptr);
}

void ListView::SetRowHeight(int pixels) {
  rowsFill_ = pixels == 0;
  setUniformRowHeights(!rowsFill_);  // they differ by a pixel
  if (!rowsFill_) rowHeight_ = std::max(pixels, 4);
  scheduleDelayedItemsLayout();
}

int ListView::RowHeight(int row) const {
  if (!rowsFill_ || !list_ || list_->rows == 0) return rowHeight_;
  const int height = viewport()->height();
  return std::max((row + 1) * height / list_->rows - row * height / list_->rows, 4);
}

// Columns

void ListView::MeasureColumns() {
  const auto& heads = list_->heads;
  widths_.assign(list_->columns, {Narrowest, heads.empty()});
  int widest = -1;
  for (int i = 0; i < static_cast<int>(heads.size()); ++i) {
    const auto& [title, chars, align] = heads[i];
    widths_[i].wanted = std::max(header()->fontMetrics().horizontalAdvance(Q(title)),
                                 (chars ? chars : RestCharacters) * fontMetrics().averageCharWidth()) +
                        Margin;
    widths_[i].rest = chars == 0;
    if (align == Align::Left && (widest < 0 || chars > heads[widest].chars)) widest = i;
  }
  if (std::ranges::none_of(widths_, &Width::rest)) widths_[widest < 0 ? widths_.size() - 1 : widest].rest = true;
  FitColumns();
}

void ListView::FitColumns() {
  const QScopedValueRollback fitting(fitting_, true);
  int room = viewport()->width(), parts = 0;
  for (const Width& w : widths_) {
    if (w.rest)
      parts += w.wanted;
    else
      room -= w.wanted;
  }
  for (int i = 0; i < static_cast<int>(widths_.size()); ++i) {
    const auto [wanted, rest] = widths_[i];
    if (!rest) {
      header()->resizeSection(i, wanted);
      continue;
    }
    const int share = std::max(room * wanted / parts, std::min(wanted, Narrow));
    header()->resizeSection(i, share);
    room -= share;
    parts -= wanted;
  }
  PlaceField();
}

void ListView::PlaceField() {
  if (!list_ || !list_->look) return;
  for (auto* field : viewport()->findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
    field->setGeometry(visualRect(currentIndex()).adjusted(1, 0, -1, -1));  // within the lines
}

void ListView::scrollContentsBy(int dx, int dy) {
  QTreeView::scrollContentsBy(dx, dy);
  PlaceField();
}

// The user moves a border. Beside a column that takes the rest it takes from the next one or gives to it.
void ListView::ColumnDragged(int column, int before, int now) {
  if (fitting_ || column >= static_cast<int>(widths_.size())) return;
  const int next = column + 1;
  if (!widths_[column].rest)
    widths_[column].wanted = now;
  else if (next < static_cast<int>(widths_.size()))
    widths_[next].wanted = std::max(Narrowest, widths_[next].wanted - (now - before));
  FitColumns();
}

bool ListView::IsCut(const QModelIndex& at) const {
  return fontMetrics().horizontalAdvance(at.data().toString()) + Margin > columnWidth(at.column());
}

void ListView::resizeEvent(QResizeEvent* event) {
  QTreeView::resizeEvent(event);
  FitColumns();
  if (rowsFill_) scheduleDelayedItemsLayout();
}

void ListView::showEvent(QShowEvent* event) {
  if (list_) list_->Sync();
  QTreeView::showEvent(event);
  if (currentIndex().isValid()) scrollTo(currentIndex());
}

QSize ListView::sizeHint() const {
  int width = 2 * frameWidth() + verticalScrollBar()->sizeHint().width();
  for (const Width& w : widths_) width += w.wanted;
  const int head = isHeaderHidden() ? 0 : header()->sizeHint().height();
  return {std::max(width, QTreeView::sizeHint().width()), 2 * frameWidth() + head + RowsAskedFor * rowHeight_};
}

// The user's hand

void ListView::Choose(const QModelIndex& at) {
  selectionModel()->setCurrentIndex(
      at, list_->singleCells ? QItemSelectionModel::ClearAndSelect : QItemSelectionModel::ClearAndSelect | TheRow);
}

void ListView::Report(DlgEvent::What what, QPoint at) {
  DlgWindow* window = WindowOf(this);
  if (!window) return;
  const ItemId own = window->IdOf(this), asked = what == DlgEvent::DoubleClick ? hits_.doubleClick : hits_.click;
  window->Push({.what = what, .item = asked ? asked : own, .x = at.x(), .y = at.y()});
}

void ListView::Press(QMouseEvent* event, DlgEvent::What what) {
  const QPoint place = event->position().toPoint();
  const QModelIndex at = indexAt(place);
  pressedRow_ = -1;
  if (event->button() != Qt::LeftButton || !at.isValid()) return;
  setAutoScroll(false);  // else a half-visible row would run away from the second press of a double click
  if (selectionMode() == MultiSelection)
    selectionModel()->setCurrentIndex(at, QItemSelectionModel::Toggle | TheRow);
  else
    Choose(at);
  setAutoScroll(true);
  pressedRow_ = at.row();
  pressedAt_ = place;
  Report(what, place);
}

void ListView::mousePressEvent(QMouseEvent* event) { Press(event, DlgEvent::Hit); }
void ListView::mouseDoubleClickEvent(QMouseEvent* event) { Press(event, DlgEvent::DoubleClick); }

void ListView::mouseMoveEvent(QMouseEvent* event) {
  if (!drags || pressedRow_ < 0 || !(event->buttons() & Qt::LeftButton)) return;
  const QPoint moved = event->position().toPoint() - pressedAt_;
  if (!outline_ && moved.manhattanLength() < QApplication::startDragDistance()) return;
  const QRect row = visualRect(model()->index(pressedRow_, 0))
                        .united(visualRect(model()->index(pressedRow_, model()->columnCount() - 1)));
  if (!outline_) {
    outline_ = std::make_unique<QRubberBand>(QRubberBand::Rectangle, window());
    outline_->resize(row.size());
    outline_->show();
  }
  outline_->move(viewport()->mapTo(window(), row.topLeft() + moved));
}

void ListView::mouseReleaseEvent(QMouseEvent* event) {
  if (!std::exchange(outline_, nullptr)) return;
  if (DlgWindow* window = WindowOf(this))
    window->Drop(window->IdOf(this), pressedRow_, event->globalPosition().toPoint());
}

QModelIndex ListView::Target(int key) const {
  const int last = model()->rowCount() - 1, page = std::max(1, viewport()->height() / RowHeight() - 1);
  const QModelIndex now = currentIndex();
  if (!selectionModel()->hasSelection() && selectionMode() != MultiSelection && key != Qt::Key_End)
    return model()->index(std::max(now.row(), 0), std::max(now.column(), 0));  // the first key only selects
  int row = now.row(), column = now.column();
  switch (key) {
    case Qt::Key_Up: --row; break;
    case Qt::Key_Down: ++row; break;
    case Qt::Key_PageUp: row -= page; break;
    case Qt::Key_PageDown: row += page; break;
    case Qt::Key_Home: row = 0; break;
    case Qt::Key_End: row = last; break;
    case Qt::Key_Left: --column; break;
    case Qt::Key_Right: ++column; break;
  }
  return model()->index(std::clamp(row, 0, last), std::clamp(column, 0, model()->columnCount() - 1));
}

void ListView::keyPressEvent(QKeyEvent* event) {
  static const QSet<int> upDown{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
  static const QSet<int> sideways{Qt::Key_Left, Qt::Key_Right};
  const int key = event->key();
  const bool many = selectionMode() == MultiSelection;
  if (!list_ || list_->rowCount() == 0) return event->ignore();
  if (upDown.contains(key) || (list_->singleCells && sideways.contains(key))) return GoTo(Target(key));
  const QString text = event->text();
  const bool typed = !text.isEmpty() && text[0].isPrint() && !(event->modifiers() & ~Qt::ShiftModifier);
  if (key != Qt::Key_Space && typed) return keyboardSearch(text);
  if (key != Qt::Key_Space || !many) return event->ignore();
  selectionModel()->select(currentIndex(), QItemSelectionModel::Toggle | TheRow);
  Report(DlgEvent::KeyPress, visualRect(currentIndex()).topLeft());
}

void ListView::GoTo(const QModelIndex& at) {
  if (selectionMode() == MultiSelection)
    selectionModel()->setCurrentIndex(at, QItemSelectionModel::NoUpdate);
  else
    Choose(at);
  Report(DlgEvent::KeyPress, visualRect(at).topLeft());
}

// Goes to the first row, from here on, that begins with what was typed without a pause: in its first column, or else in
// a later one. One letter again and again goes through its rows.
void ListView::keyboardSearch(const QString& text) {
  const std::int64_t now = clock_->Milliseconds();
  const bool goesOn = !typed_.isEmpty() && now - std::exchange(typedAt_, now) < QApplication::keyboardInputInterval();
  typed_ = goesOn ? typed_ + text : text;
  const int rows = model()->rowCount(), here = std::max(currentIndex().row(), 0);
  const auto find = [&](const QString& wanted, int from) {
    for (int column = 0; column < model()->columnCount(); ++column)
      for (int row = from; row < from + rows; ++row) {
        const QModelIndex at = model()->index(row % rows, column);
        if (at.data().toString().trimmed().startsWith(wanted, Qt::CaseInsensitive)) return at;
      }
    return QModelIndex();
  };
  QModelIndex at = typed_.size() > 1 ? find(typed_, here) : QModelIndex();
  if (!at.isValid() && typed_.count(typed_[0]) == typed_.size())
    at = find(typed_.left(1), here + (selectionModel()->hasSelection() ? 1 : 0));
  if (at.isValid()) GoTo(at);
}
