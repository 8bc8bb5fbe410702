#include "platform/qt/ui.h"

namespace {
// The desktop's style, with the focus to be seen on every item.
struct Style : QProxyStyle {
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    // Long lists of choices scroll in a window of their own instead of filling the screen.
    return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, more);
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* g,
                   const QWidget* widget) const override {
    QProxyStyle::drawControl(element, option, g, widget);
    if (!widget || !widget->hasFocus()) return;
    if (element == CE_PushButtonLabel) {  // its border is that of the default button
      QStyleOptionFocusRect focus;
      focus.QStyleOption::operator=(*option);
      focus.rect = subElementRect(SE_PushButtonFocusRect, option, widget);
      drawPrimitive(PE_FrameFocusRect, &focus, g, widget);
    } else if (element == CE_ShapedFrame && qobject_cast<const QAbstractScrollArea*>(widget)) {
      g->setPen(option->palette.color(QPalette::Highlight));
      g->drawRect(option->rect.adjusted(0, 0, -1, -1));
    }
  }
};
}  // namespace

QStyle* Style_New() { return Child<Style>(); }
