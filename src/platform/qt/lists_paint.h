#pragma once
// Paints the cells of lists.
#include "platform/lists.h"
#include "platform/qt/ui.h"

class ListView;

class CellPainter final : public QStyledItemDelegate {
 public:
  explicit CellPainter(const ListView&);
  void paint(QPainter*, const QStyleOptionViewItem&, const QModelIndex&) const override;
  QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override;

 private:
  void Draw(QPainter*, const QStyleOptionViewItem&, const QModelIndex&, bool selected) const;
  void Grouped(QPainter*, const QStyleOptionViewItem&, const QModelIndex&) const;
  bool IsFree(const QModelIndex&) const;
  bool Text(QPainter*, QStyleOptionViewItem, const QModelIndex&) const;
  void Edited(QPainter*, const QStyleOptionViewItem&, const QModelIndex&) const;

  const ListView& view_;
};
