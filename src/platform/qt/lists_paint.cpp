#include "platform/qt/lists_paint.h"

#include "platform/qt/lists_view.h"

namespace {
constexpr int ArrowSpace = 14;  // at the right of a cell with a popup
constexpr int RowTint = 40;     // of 255: the row of the selected cell

QPalette::ColorGroup Group(const QStyleOptionViewItem& option) {
  if (!(option.state & QStyle::State_Enabled)) return QPalette::Disabled;
  return option.state & QStyle::State_Active ? QPalette::Active : QPalette::Inactive;
}
}  // namespace

CellPainter::CellPainter(const ListView& view) : view_(view) {}

void CellPainter::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at) const {
  const CellList::Data* list = view_.List();
  if (!list) return;
  const bool selected = option.state & QStyle::State_Selected;
  QColor back = option.palette.color(Group(option), QPalette::Highlight);
  if (list->look && at.row() == view_.currentIndex().row() && !selected)
    back.setAlpha(RowTint);
  else if (!selected)
    back = Qt::transparent;
  painter->fillRect(option.rect, back);
  if (list->draw)
    Draw(painter, option, at, selected);
  else if (list->look)
    Edited(painter, option, at);
  else
    QStyledItemDelegate::paint(painter, option, at);
}

void CellPainter::Draw(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at,
                       bool selected) const {
  painter->save();
  painter->setClipRect(option.rect);
  painter->translate(option.rect.topLeft());
  std::optional<Color> color;
  if (selected) color = option.palette.color(Group(option), QPalette::HighlightedText).rgb() & 0xFFFFFF;
  Replay(view_.List()->Drawn({at.row(), at.column()}, option.rect.size(), color), *painter);
  painter->restore();
}

void CellPainter::Edited(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at) const {
  const QStyle& style = *view_.style();
  const CellLook look = view_.List()->look(at.row(), at.column());
  const QColor line = option.palette.color(QPalette::Midlight);
  if (look.kind == CellLook::Check) {
    const std::string text = view_.List()->Text({at.row(), at.column()});
    if (look.open || !text.empty()) {
      QStyleOptionButton box;
      box.palette = option.palette;
      box.state = text.empty() || text == "0" ? QStyle::State_Off : QStyle::State_On;
      if (look.open) box.state |= QStyle::State_Enabled;
      const QSize size(style.pixelMetric(QStyle::PM_IndicatorWidth), style.pixelMetric(QStyle::PM_IndicatorHeight));
      box.rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, option.rect);
      style.drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, painter, &view_);
    }
  } else if (look.kind == CellLook::Menu && look.open) {
    QStyleOptionViewItem part = option;
    part.rect.adjust(0, 0, -ArrowSpace, 0);
    QStyledItemDelegate::paint(painter, part, at);
    part.rect = QRect(part.rect.right() + 1, option.rect.top(), ArrowSpace - 4, option.rect.height());
    style.drawPrimitive(QStyle::PE_IndicatorArrowDown, &part, painter, &view_);
  } else {
    QStyledItemDelegate::paint(painter, option, at);
  }
  painter->setPen(line);
  painter->drawLine(option.rect.topRight(), option.rect.bottomRight());
  painter->drawLine(option.rect.bottomLeft(), option.rect.bottomRight());
}

QSize CellPainter::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& at) const {
  return {QStyledItemDelegate::sizeHint(option, at).width(), view_.RowHeight(at.row())};
}
