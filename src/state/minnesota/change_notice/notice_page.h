#pragma once
// Window: the Notification of Change on paper.
#include "state/minnesota/change_notice/change_notice.h"

namespace marss {
void PrintNotifyChangeForm(const ChangeNotice&);  // the preview, from which it can also become an HTML file
}  // namespace marss
