// Until the application's own conversion is there.
#include "platform/qt/ui.h"

[[gnu::weak]] QString Q(std::string_view text) {
  return QString::fromLatin1(text.data(), static_cast<int>(text.size()));
}
[[gnu::weak]] std::string S(const QString& text) { return text.toLatin1().toStdString(); }
