#include "platform/alerts.h"

void WarningBox(std::string_view) {}
