#pragma once
// The reasons for missing class periods, and how many missed periods make a half day or a whole day. They are in
// CurrentAdminInfo. An editor claims them, reads, and writes any number of times.
#include "session/admin_info.h"

bool ReadReasonsAndCutoffs(bool tellUser = true);  // false: they are unchanged
// These tell the user when they fail.
bool WriteReasonsAndCutoffs(const ReasonsAndCutoffs&);  // also to CurrentAdminInfo; false: nothing changed
