#include "platform/qt/lists_drag.h"

namespace {
constexpr int EdgeHeight = 12, ScrollPause = 100;  // milliseconds

QRect RowRect(const ListView& list, int row) {  // in its window
  const QAbstractItemModel& rows = *list.model();
  QRect rect = list.visualRect(rows.index(row, 0)) | list.visualRect(rows.index(row, rows.columnCount() - 1));
  rect &= list.viewport()->rect();
  return rect.translated(list.viewport()->mapTo(list.window(), QPoint()));
}
}  // namespace

RowDrag::RowDrag(const ListView& from, int row, QPoint pressedAt)
    : from_(from), row_(row), outline_(QRubberBand::Rectangle, from.window()), mark_(QRubberBand::Line, from.window()) {
  const QRect place = RowRect(from, row);
  grip_ = from.viewport()->mapTo(from.window(), pressedAt) - place.topLeft();
  outline_.resize(place.size());
  outline_.show();
}

void RowDrag::SetOutline(const Rect& fromMouse) {
  grip_ = {-fromMouse.left, -fromMouse.top};
  outline_.resize(fromMouse.width(), fromMouse.height());
}

ListView* RowDrag::Over() const {
  const QWidget* window = from_.window();
  QWidget* under = window->childAt(window->mapFromGlobal(at_));
  return under ? dynamic_cast<ListView*>(under->parentWidget()) : nullptr;
}

void RowDrag::MoveTo(QPoint global) {
  at_ = global;
  outline_.move(from_.window()->mapFromGlobal(global) - grip_);
  const ListView* list = Over();
  const QModelIndex row = list ? list->DropRow(global) : QModelIndex();
  mark_.setVisible(row.isValid());
  if (row.isValid()) mark_.setGeometry(RowRect(*list, row.row()));
  if (!scrolling_.isActive()) scrolling_.start(ScrollPause, this);
}

void RowDrag::timerEvent(QTimerEvent*) {
  const ListView* list = Over();
  if (!list) return;
  const int y = list->viewport()->mapFromGlobal(at_).y(), height = list->viewport()->height();
  if (y >= EdgeHeight && y < height - EdgeHeight) return;
  list->verticalScrollBar()->triggerAction(y < EdgeHeight ? QScrollBar::SliderSingleStepSub
                                                          : QScrollBar::SliderSingleStepAdd);
  MoveTo(at_);
}

void RowDrag::Drop() {
  DlgWindow* window = WindowOf(&from_);
  if (!window) return;
  const ItemId from = window->IdOf(&from_), under = window->IdOf(window->childAt(window->mapFromGlobal(at_)));
  const ListView* list = Over();
  const QWidget* place = list ? list->viewport() : window->Item(under ? under : from);
  const QPoint at = place->mapFromGlobal(at_);
  const QModelIndex on = list ? list->DropRow(at_) : QModelIndex();
  window->Push({.what = DlgEvent::Dropped,
                .item = under ? under : from,
                .x = at.x(),
                .y = at.y(),
                .from = from,
                .fromRow = from_.List()->ProgramRow(row_),
                .toRow = on.isValid() ? list->List()->ProgramRow(on.row())
                         : list       ? 0
                                      : -1});
}
