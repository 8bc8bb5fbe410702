// Scroll bars of dialogs: the procedure runs for every position, the hit comes once the bar rests.
#include <algorithm>

#include "platform/dialogs.h"
#include "platform/qt/ui.h"

void BarItem::mousePressEvent(QMouseEvent* e) {
  if (e->button() != Qt::RightButton) held = true;  // it opens a menu, which gets the release
  QScrollBar::mousePressEvent(e);
}

void BarItem::mouseReleaseEvent(QMouseEvent* e) {
  QScrollBar::mouseReleaseEvent(e);
  held = false;
  if (DlgWindow* d = WindowOf(this))
    d->queue.push_back({.what = DlgEvent::Scroll, .item = d->IdOf(this), .pos = value()});
  Wake();
}

void ScrollBar_EndDrag(DlgWindow& d) {  // the release goes to the new window, and the slider would stay down
  for (auto* bar : d.findChildren<QScrollBar*>()) {
    auto* item = dynamic_cast<BarItem*>(bar);
    if (!item || !item->held) continue;
    QMouseEvent release(QEvent::MouseButtonRelease, {}, bar->mapToGlobal(QPointF()), Qt::LeftButton, Qt::NoButton, {});
    QCoreApplication::sendEvent(bar, &release);
  }
}

bool ScrollBar_Moved(DlgWindow& d, const DlgEvent& e) {
  auto* bar = dynamic_cast<BarItem*>(d.Item(e.item));
  if (!bar) return false;
  const int before = std::exchange(bar->told, e.pos);
  if (before != e.pos) {
    bar->moved = true;
    if (bar->procedure) bar->procedure(e.pos, before);
  }
  return !bar->held && std::exchange(bar->moved, false);
}

void ScrollBar_Set(ItemId id, int pos, int min, int max, int page) {
  auto* bar = ItemAs<BarItem>(id);
  if (!bar) return;
  bar->setRange(min, std::max(min, max));
  bar->setPageStep(page);
  bar->setValue(pos);
  bar->told = bar->value();
  if (DlgWindow* d = WindowOf(bar))  // the user's earlier drags no longer count
    std::erase_if(d->queue, [&](const DlgEvent& e) { return e.what == DlgEvent::Scroll && e.item == id; });
  bar->setEnabled(max > min);  // nothing to scroll: gray, not hidden
}

int ScrollBar_GetPos(ItemId id) {
  const auto* bar = ItemAs<BarItem>(id);
  return bar ? bar->value() : 0;
}

void ScrollBar_SetProc(ItemId id, std::function<void(int pos, int oldPos)> procedure) {
  if (auto* bar = ItemAs<BarItem>(id)) bar->procedure = std::move(procedure);
}
