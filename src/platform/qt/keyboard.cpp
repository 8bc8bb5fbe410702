#include "platform/keyboard.h"

#include "platform/qt/ui.h"

bool Key_IsAltDown() {
  App();
  return QGuiApplication::queryKeyboardModifiers().testFlag(Qt::AltModifier);
}
