#include "platform/qt/lists_paint.h"

#include "platform/qt/lists_view.h"

namespace {
constexpr int RowTint = 40;  // of 255: the row of the selected cell

// Next to texts: a group's mark, a popup's arrow.
int ArrowWidth(const QStyleOptionViewItem& option) { return option.fontMetrics.height(); }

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
  const bool besideSelected = list->look && view_.selectionModel()->rowIntersectsSelection(at.row());
  if (besideSelected && !selected)
    back.setAlpha(RowTint);
  else if (!selected)
    back = Qt::transparent;
  painter->fillRect(option.rect, back);
  if (list->draw)
    Draw(painter, option, at, selected);
  else if (list->look)
    Edited(painter, option, at);
  else if (list->isGroup && at.column() == 0)
    Grouped(painter, option, at);
  else
    QStyledItemDelegate::paint(painter, option, at);
}

void CellPainter::Grouped(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at) const {
  const bool group = view_.List()->isGroup(at.row());
  const int arrow = ArrowWidth(option);
  QStyleOptionViewItem part = option;
  part.rect.setWidth(arrow);
  if (group)
    view_.style()->drawPrimitive(
        view_.IsOpen(at.row()) ? QStyle::PE_IndicatorArrowDown : QStyle::PE_IndicatorArrowRight, &part, painter,
        &view_);
  part.rect = option.rect.adjusted(group ? arrow : 2 * arrow, 0, 0, 0);
  QStyledItemDelegate::paint(painter, part, at);
}

void CellPainter::Draw(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at,
                       bool selected) const {
  painter->save();
  painter->setClipRect(option.rect);
  painter->translate(option.rect.topLeft());
  std::optional<Color> color;
  if (selected) color = option.palette.color(Group(option), QPalette::HighlightedText).rgb() & 0xFFFFFF;
  Page page = view_.List()->Drawn({at.row(), at.column()}, option.rect.size(), color);
  if (selected)
    Replay(page, *painter);
  else
    ReplayOnScreen(std::move(page), option.rect.size(), view_.palette(), *painter);
  painter->restore();
}

// Empty, and the user can't type there.
bool CellPainter::IsFree(const QModelIndex& at) const {
  const CellLook look = view_.List()->look(at.row(), at.column());
  return !look.open && look.frame == CellLook::Frame::None && view_.List()->Text({at.row(), at.column()}).empty();
}

// As in a spreadsheet, a text that is too long for its cell covers the free ones after it. Each cell paints its part.
// True: the next cell has a part too.
bool CellPainter::Text(QPainter* painter, QStyleOptionViewItem option, const QModelIndex& at) const {
  const auto beside = [](const QModelIndex& cell, int by) { return cell.siblingAtColumn(cell.column() + by); };
  QModelIndex first = at, last = at;
  while (IsFree(first) && first.column() > 0) first = beside(first, -1);
  const CellLook look = view_.List()->look(first.row(), first.column());
  const bool isLeft = first.data(Qt::TextAlignmentRole).toInt() & Qt::AlignLeft;
  if (first != at && (look.kind != CellLook::Text || !isLeft)) return false;
  while (isLeft && beside(last, 1).isValid() && IsFree(beside(last, 1))) last = beside(last, 1);

  const QRect cell = option.rect, here = view_.visualRect(at), begin = view_.visualRect(first);
  option.rect = (begin | view_.visualRect(last)).translated(cell.topLeft() - here.topLeft());
  option.font.setItalic(look.faint);
  if (look.faint) option.palette.setColor(QPalette::Text, option.palette.color(QPalette::PlaceholderText));
  painter->save();
  painter->setClipRect(cell, Qt::IntersectClip);
  QStyledItemDelegate::paint(painter, option, first);
  painter->restore();
  return last != at && option.fontMetrics.horizontalAdvance(first.data().toString()) > here.right() - begin.left();
}

void CellPainter::Edited(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& at) const {
  const QStyle& style = *view_.style();
  const CellLook look = view_.List()->look(at.row(), at.column());
  const QColor line = option.palette.color(QPalette::Midlight);
  bool goesOn = false;
  if (look.kind == CellLook::Text || IsFree(at)) {
    goesOn = Text(painter, option, at);
  } else if (look.kind == CellLook::Check) {
    const std::string text = view_.List()->Text({at.row(), at.column()});
    if (look.open || !text.empty()) {
      QStyleOptionButton box;
      box.palette = option.palette;
      const Qt::CheckState set = CheckOf(text);
      box.state = set == Qt::Checked     ? QStyle::State_On
                  : set == Qt::Unchecked ? QStyle::State_Off
                                         : QStyle::State_NoChange;
      if (look.open) box.state |= QStyle::State_Enabled;
      const QSize size(style.pixelMetric(QStyle::PM_IndicatorWidth), style.pixelMetric(QStyle::PM_IndicatorHeight));
      box.rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, option.rect);
      style.drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, painter, &view_);
    }
  } else if (look.kind == CellLook::Menu && look.open) {
    QStyleOptionViewItem part = option;
    part.rect.adjust(0, 0, -ArrowWidth(option), 0);
    QStyledItemDelegate::paint(painter, part, at);
    part.rect = QRect(part.rect.right() + 1, option.rect.top(), ArrowWidth(option) - 4, option.rect.height());
    style.drawPrimitive(QStyle::PE_IndicatorArrowDown, &part, painter, &view_);
  } else {
    QStyledItemDelegate::paint(painter, option, at);
  }
  painter->setPen(line);
  if (!goesOn) painter->drawLine(option.rect.topRight(), option.rect.bottomRight());
  if (look.endsGroup) painter->setPen(option.palette.color(QPalette::Text));
  painter->drawLine(option.rect.bottomLeft(), option.rect.bottomRight());
  if (look.frame == CellLook::Frame::None) return;
  painter->setPen(option.palette.color(look.frame == CellLook::Frame::Strong ? QPalette::Text : QPalette::Mid));
  painter->drawRect(option.rect.adjusted(1, 1, -3, -3));
}

QSize CellPainter::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& at) const {
  return {QStyledItemDelegate::sizeHint(option, at).width(), view_.RowHeight(at.row())};
}
