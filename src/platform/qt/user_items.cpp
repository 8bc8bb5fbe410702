// Items that the program draws, and edit fields over a part of an item.
#include "platform/dialogs.h"
#include "platform/qt/fonts.h"
#include "platform/qt/lists_view.h"

UserItem::UserItem(QWidget* parent) : QFrame(parent) {}

Page UserItem::Drawn() const {
  const PortScope on(WindowOf(this));
  return Record([this] { draw({0, 0, width(), height()}); });
}

void UserItem::paintEvent(QPaintEvent* event) {
  QFrame::paintEvent(event);
  QPainter g(this);
  if (draw) Guarded([&] { ReplayOnScreen(Drawn(), size(), palette(), g); });
  if (!hasFocus()) return;
  QStyleOptionFocusRect focus;
  focus.initFrom(this);
  focus.backgroundColor = palette().color(backgroundRole());
  style()->drawPrimitive(QStyle::PE_FrameFocusRect, &focus, &g, this);
}

void UserItem::Report(DlgEvent::What what, const QMouseEvent& e) {
  DlgWindow* d = WindowOf(this);
  const ItemId id = d ? d->IdOf(this) : 0;
  if (id) d->Push({.what = what, .item = id, .x = e.position().toPoint().x(), .y = e.position().toPoint().y()});
}

void UserItem::mousePressEvent(QMouseEvent* e) {
  if (e->button() == Qt::LeftButton) Report(DlgEvent::Hit, *e);
}
void UserItem::mouseDoubleClickEvent(QMouseEvent* e) {
  if (e->button() == Qt::LeftButton) Report(DlgEvent::DoubleClick, *e);
}
void UserItem::mouseMoveEvent(QMouseEvent* e) {
  if (tracked && (e->buttons() & Qt::LeftButton)) Report(DlgEvent::Moved, *e);
}
void UserItem::mouseReleaseEvent(QMouseEvent* e) {
  if (tracked && e->button() == Qt::LeftButton) Report(DlgEvent::Released, *e);
}

void DlgItem_SetDrawProc(ItemId id, std::function<void(const Rect&)> draw) {
  if (auto* item = ItemAs<UserItem>(id)) item->draw = std::move(draw);
}

void DlgItem_TrackMouse(ItemId id) {
  auto* item = ItemAs<UserItem>(id);
  if (!item) return;
  item->tracked = true;
  item->setFocusPolicy(Qt::StrongFocus);  // what can be moved with the mouse can be moved with the arrow keys
}

namespace {
// Lets the field grow with its lines, up to the end of its item.
void LookDrawn(QPlainTextEdit& field, int height) {
  field.setFrameShape(QFrame::NoFrame);
  field.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  field.document()->setDocumentMargin(0);
  const auto grow = [&field, height](const QSizeF& lines) {
    const int needed = static_cast<int>(lines.height()) * (field.fontMetrics().lineSpacing() + 1) + 1;
    field.resize(field.width(), std::max(height, std::min(needed, field.parentWidget()->height() - field.y())));
  };
  QObject::connect(field.document()->documentLayout(), &QAbstractTextDocumentLayout::documentSizeChanged, &field, grow,
                   Qt::QueuedConnection);
}
}  // namespace

void Edit_New(ItemId id, ItemId over, const Rect& place, std::string_view text, EditStyle style) {
  QWidget* under = Item(over);
  DlgWindow* d = WindowOf(under);
  if (!d) return;
  if (d->Item(id)) d->Remove(id);
  auto* area = qobject_cast<QAbstractScrollArea*>(under);
  QWidget* surface = area ? area->viewport() : under;
  const Qt::Alignment align = style.align == Align::Left    ? Qt::AlignLeft
                              : style.align == Align::Right ? Qt::AlignRight
                                                            : Qt::AlignHCenter;
  QWidget* field = nullptr;
  if (style.lines) {
    auto* lines = Child<TextArea>(Q(text), surface);
    QTextOption option = lines->document()->defaultTextOption();
    option.setAlignment(align);
    lines->document()->setDefaultTextOption(option);
    lines->moveCursor(QTextCursor::End);
    if (style.asDrawn) LookDrawn(*lines, place.height());
    field = lines;
  } else {
    auto* line = Child<QLineEdit>(Q(text), surface);
    line->setProperty("isCell", true);
    line->setAlignment(align | Qt::AlignVCenter);
    line->setFrame(false);
    field = line;
  }
  const auto* list = dynamic_cast<ListView*>(under);
  if (!list || (list->List() && list->List()->draw))
    field->setFont(Font_Of(style.asDrawn ? Drawing_Now().font : Drawing().font).font);  // like the text that it covers
  field->setAccessibleName(QAccessible::queryAccessibleInterface(under)->text(QAccessible::Name));
  field->setGeometry(place.left, place.top, place.width(), place.height());
  d->Add(id, field);
  QWidget::setTabOrder(under, field);
  field->show();
  field->setFocus();
}

void Edit_Dispose(ItemId id) {
  DlgWindow* d = Port();
  QWidget* field = d ? d->Item(id) : nullptr;
  if (!field) return;
  QWidget* under = d->Item(d->IdOf(field->parentWidget()));
  const bool focused = d->focusWidget() == field;
  d->Remove(id);
  if (focused && under) under->setFocus();
}
