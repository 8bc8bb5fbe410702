#include "platform/qt/lists_view.h"

#include "platform/qt/lists_drag.h"
#include "platform/qt/lists_paint.h"

namespace {
constexpr int Margin = 12;          // of a cell, left and right together
constexpr int Narrowest = 16;       // column that the user can make
constexpr int Narrow = 60;          // a column that takes the rest gets no narrower; the list then scrolls
constexpr int RestCharacters = 20;  // that it asks room for when its width is not given
constexpr int RowsAskedFor = 10;
}  // namespace

ListView::ListView(QWidget* parent) : QTreeView(parent) {
  setItemDelegate(Child<CellPainter>(*this));
  itemDelegate()->setParent(this);
  setRootIsDecorated(false);
  setItemsExpandable(false);
  setUniformRowHeights(true);
  setEditTriggers(NoEditTriggers);
  setHeaderHidden(true);
  viewport()->setAttribute(Qt::WA_AcceptTouchEvents);  // otherwise they come as mouse presses right away
  header()->setStretchLastSection(false);
  header()->setSectionsMovable(false);  // Tab and the arrows follow the program's order
  header()->setMinimumSectionSize(Narrowest);
  header()->setSortIndicatorClearable(true);  // the third press restores the order that the rows came in
  connect(header(), &QHeaderView::sectionResized, this, &ListView::ColumnDragged);
}

ListView::~ListView() = default;

void ListView::Attach(CellList::Data& list, ListHits hits) {
  Detach();
  list_ = &list;
  list.view = this;
  hits_ = hits;
  setModel(&list);
  setSelectionModel(&list.selection);
  setAllColumnsShowFocus(!list.singleCells);
  rowHeight_ = fontMetrics().height() + 4;
  setHeaderHidden(std::ranges::all_of(list.heads, [](auto& head) { return head.title.empty(); }));
  header()->setSortIndicator(-1, Qt::AscendingOrder);
  setSortingEnabled(!list.heads.empty() && !list.singleCells);
  if (list.look)  // the row of the chosen cell is tinted
    connect(&list.selection, &QItemSelectionModel::selectionChanged, viewport(), qOverload<>(&QWidget::update));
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
  const int mark =
      isSortingEnabled() && !isHeaderHidden() ? header()->style()->pixelMetric(QStyle::PM_HeaderMarkSize) : 0;
  int widest = -1;
  for (int i = 0; i < static_cast<int>(heads.size()); ++i) {
    const int chars = heads[i].chars;
    const std::string& title = heads[i].title;
    widths_[i].wanted = std::max(header()->fontMetrics().size(0, Q(title)).width() + mark,
                                 (chars ? chars : RestCharacters) * fontMetrics().averageCharWidth()) +
                        Margin;
    widths_[i].rest = chars == 0;
    if (heads[i].align == Align::Left && (widest < 0 || chars > heads[widest].chars)) widest = i;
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

bool ListView::viewportEvent(QEvent* event) {
  if (event->type() == QEvent::TouchBegin || event->type() == QEvent::TouchUpdate ||
      event->type() == QEvent::TouchEnd) {
    Touch(static_cast<QTouchEvent&>(*event));
    return true;
  }
  if (event->type() == QEvent::ChildPolished && list_ && list_->look) {  // a field over a cell
    auto* field = static_cast<QWidget*>(static_cast<QChildEvent*>(event)->child());
    field->setAccessibleName(Q(list_->heads[std::max(currentIndex().column(), 0)].title));
  }
  const bool handled = QTreeView::viewportEvent(event);
  if (event->type() == QEvent::Paint && list_ && list_->rows == 0 && !list_->none.isEmpty()) {
    QPainter painter(viewport());
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(viewport()->rect(), Qt::AlignCenter | Qt::TextWordWrap, list_->none);
  }
  return handled;
}

void ListView::scrollContentsBy(int dx, int dy) {
  QTreeView::scrollContentsBy(dx, dy);
  PlaceField();
}

// The user moves a border. A column that takes the rest takes width from the next one, or gives it some.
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

void ListView::scrollTo(const QModelIndex& at, ScrollHint hint) {
  if (list_ && isRowHidden(at.row(), {})) {
    int group = at.row();
    while (group > 0 && !IsGroup(group)) --group;
    OpenGroup(group, true);
  }
  QTreeView::scrollTo(at, hint);
}

// Groups

bool ListView::IsOpen(int group) const {
  return group + 1 < model()->rowCount() && !IsGroup(group + 1) && !isRowHidden(group + 1, {});
}

void ListView::OpenGroup(int group, bool open) {
  for (int row = group + 1; row < model()->rowCount() && !IsGroup(row); ++row) setRowHidden(row, {}, !open);
}

void ListView::CloseGroups() {
  for (int row = 0; row < model()->rowCount(); ++row) setRowHidden(row, {}, !IsGroup(row));
}

QSize ListView::sizeHint() const {
  int width = 2 * frameWidth() + verticalScrollBar()->sizeHint().width();
  for (const Width& w : widths_) width += w.wanted;
  const int head = isHeaderHidden() ? 0 : header()->sizeHint().height();
  return {std::max(width, QTreeView::sizeHint().width()), 2 * frameWidth() + head + RowsAskedFor * rowHeight_};
}
