// Until the application's own conversion is there.
#include "platform/qt/ui.h"
#include "platform/text.h"

[[gnu::weak]] QString Q(std::string_view text) { return QString::fromStdString(Text_ToUtf8(text)); }
[[gnu::weak]] std::string S(const QString& text) { return Text_FromUtf8(text.toStdString()); }
