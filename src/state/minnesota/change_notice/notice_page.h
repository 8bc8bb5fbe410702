#pragma once
// Window: the Notification of Change on paper.
#include "state/minnesota/change_notice/change_notice.h"

namespace marss {
void PrintNotifyChangeForm(const ChangeNotice&);  // the preview, which can also save it as an HTML file
}  // namespace marss
