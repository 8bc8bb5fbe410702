#pragma once
// A row that is being dragged.
#include "platform/qt/lists_view.h"

class RowDrag final : public QObject {
 public:
  RowDrag(const ListView& from, int row, QPoint pressedAt);
  void SetOutline(const Rect& fromMouse);
  void MoveTo(QPoint global);  // moves its outline, and marks the row it would drop on
  void Drop();                 // reports it

 private:
  void timerEvent(QTimerEvent*) override;
  ListView* Over() const;  // the list under the mouse

  const ListView& from_;
  int row_;
  QPoint grip_, at_;
  QRubberBand outline_, mark_;
  QBasicTimer scrolling_;  // while the mouse rests near an edge of a list
};
