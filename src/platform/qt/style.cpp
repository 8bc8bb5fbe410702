#include "platform/qt/ui.h"

namespace {
constexpr int padding = 6;  // at both ends of a list's cell and of its heading

// The desktop's style, with the focus to be seen on every item.
struct Style : QProxyStyle {
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    if (hint == SH_DialogButtonLayout) return QDialogButtonBox::WinLayout;  // OK before Cancel, as in the forms
    // Long lists of choices scroll in a window of their own instead of filling the screen.
    return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, more);
  }

  void polish(QPalette& desktop) override {  // some dark desktops leave Qt's black for hints
    QProxyStyle::polish(desktop);
    const auto isDark = [&](QPalette::ColorRole role) { return desktop.color(role).lightness() < 128; };
    if (isDark(QPalette::PlaceholderText) != isDark(QPalette::Base)) return;
    QColor hint = desktop.color(QPalette::Text);
    hint.setAlpha(128);
    desktop.setColor(QPalette::PlaceholderText, hint);
  }

  int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override {
    if (metric == PM_FocusFrameHMargin && qobject_cast<const QTreeView*>(widget)) return padding - 1;  // Qt adds one
    return QProxyStyle::pixelMetric(metric, option, widget);
  }

  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* g,
                     const QWidget* widget) const override {
    const bool overContent = !widget || qobject_cast<const QFrame*>(widget);  // Qt names none for a list's row
    if (element != PE_FrameFocusRect || !overContent) return QProxyStyle::drawPrimitive(element, option, g, widget);
    g->save();  // the desktop's own is filled, and a row or a page with it would look selected
    g->setPen(QPen(option->palette.color(QPalette::Text), 0, Qt::DotLine));
    g->setBrush(Qt::NoBrush);
    g->drawRect(option->rect.adjusted(0, 0, -1, -1));
    g->restore();
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* g,
                   const QWidget* widget) const override {
    if (const auto* heading = qstyleoption_cast<const QStyleOptionHeader*>(option);
        heading && element == CE_HeaderLabel) {
      QStyleOptionHeader padded = *heading;
      const int more = padding - pixelMetric(PM_HeaderMargin, option, widget);
      padded.rect.adjust(more, 0, -more, 0);
      return QProxyStyle::drawControl(element, &padded, g, widget);
    }
    QProxyStyle::drawControl(element, option, g, widget);
    if (!widget || !widget->hasFocus()) return;
    if (element == CE_PushButtonLabel) {  // its border marks the default button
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
