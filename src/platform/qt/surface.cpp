// Drawn items that scroll.
#include "platform/surface.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "platform/qt/input.h"

namespace {
class Surface : public QObject {
 public:
  Surface(ItemId across, ItemId down, UserItem* item)
      : QObject(item), item_(*item), across_(ItemAs<BarItem>(across)), down_(ItemAs<BarItem>(down)) {
    for (QScrollBar* bar : {across_, down_}) {
      bar->setSingleStep(step);
      connect(bar, &QScrollBar::valueChanged, item, qOverload<>(&QWidget::update));
    }
    item->installEventFilter(this);
  }

  void SetSize(Point whole) {
    whole_ = whole;
    Fit();
  }
  Rect Visible() const {
    const int x = across_->value(), y = down_->value();
    return {x, y, x + item_.width(), y + item_.height()};
  }
  void Show(const Rect& place) {
    const Rect seen = Visible();
    Move(*across_, seen.left, seen.right, place.left, place.right);
    Move(*down_, seen.top, seen.bottom, place.top, place.bottom);
  }

 private:
  static constexpr int step = 16;

  static void Move(QScrollBar& bar, int from, int to, int wantedFrom, int wantedTo) {
    if (wantedTo > to) bar.setValue(from + wantedTo - to);
    if (wantedFrom < bar.value()) bar.setValue(wantedFrom);
  }
  static void Fit(QScrollBar& bar, int whole, int shown) {
    bar.setRange(0, std::max(0, whole - shown));
    bar.setPageStep(std::max(step, shown));
    bar.setEnabled(bar.maximum() > 0);
  }
  void Fit() {
    Fit(*across_, whole_.x, item_.width());
    Fit(*down_, whole_.y, item_.height());
  }
  bool eventFilter(QObject* item, QEvent* e) override {
    if (e->type() == QEvent::Resize) Fit();
    if (e->type() == QEvent::Wheel) {
      const QPoint turned = static_cast<QWheelEvent*>(e)->angleDelta();
      QCoreApplication::sendEvent(turned.y() ? down_ : across_, e);
    }
    return (e->type() == QEvent::KeyPress && Typed(static_cast<QKeyEvent&>(*e))) || QObject::eventFilter(item, e);
  }
  bool Typed(const QKeyEvent& key) {
    const bool types = !key.text().isEmpty() && key.text()[0].isPrint() && key.key() != Qt::Key_Space &&
                       !(key.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier));
    DlgWindow* d = WindowOf(&item_);
    if (types && d && Input_Again(key)) d->Push({.what = DlgEvent::KeyPress, .item = d->IdOf(&item_)});
    return types;
  }

  UserItem& item_;
  BarItem *across_, *down_;
  Point whole_;
};

// Objects without their own meta-object can't be looked up by type.
Surface* Of(ItemId id) {
  const auto* item = ItemAs<UserItem>(id);
  if (!item) return nullptr;
  for (QObject* child : item->children())
    if (auto* surface = dynamic_cast<Surface*>(child)) return surface;
  return nullptr;
}
}  // namespace

void Surface_Connect(ItemId id, ItemId across, ItemId down) {
  if (auto* item = ItemAs<UserItem>(id)) Child<Surface>(across, down, item);
}
void Surface_SetSize(ItemId id, Point whole) {
  if (Surface* surface = Of(id)) surface->SetSize(whole);
}
Rect Surface_Visible(ItemId id) {
  const Surface* surface = Of(id);
  return surface ? surface->Visible() : Rect{};
}
void Surface_Show(ItemId id, const Rect& place) {
  if (Surface* surface = Of(id)) surface->Show(place);
}
void Surface_Focus(ItemId id) {
  if (QWidget* item = Item(id)) item->setFocus();
}
