// A picture in a small window of its own, next to a dialog.
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/qt/ui.h"

void Win_ShowPicture(std::string_view title, const std::string& picture) {
  DlgWindow* d = Dlg_Front();
  if (!d) return;
  auto* view = dynamic_cast<UserItem*>(d->findChild<QWidget*>("picture", Qt::FindDirectChildrenOnly));
  const QRect room = d->screen()->availableGeometry();
  if (!view) {
    view = Child<UserItem>(d);
    view->setObjectName("picture");
    view->setWindowFlags(Qt::Tool | Qt::WindowDoesNotAcceptFocus);
    view->setAttribute(Qt::WA_ShowWithoutActivating);
    view->move(room.right() - 140, room.top() + 10);
  }
  const Point pixels = picture.empty() ? Point() : Image_Size(picture);
  const bool exists = pixels.x > 0;
  view->draw = [=](const Rect& r) {
    if (exists)
      Draw_Image(r, picture);
    else
      Text_DrawInBox({r.left + 4, r.top + 4, r.right, r.bottom}, "No Photo Available");
  };
  view->setWindowTitle(Q(title));
  view->resize((exists ? QSize(pixels.x, pixels.y) : QSize(125, 156)).boundedTo(room.size() / 3));
  view->move(std::min(view->x(), room.right() - view->width() - 10), view->y());
  view->show();
  view->update();
}
