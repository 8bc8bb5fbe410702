#pragma once
// Why students miss class periods, and how many missed periods make half a day or a whole one. They stand in
// CurrentAdminInfo. An editor locks them, reads, and writes any number of times.
#include "session/admin_info.h"

bool ReadReasonsAndCutoffs(bool tellUser = true);  // false: they are as they were
// These tell the user when they fail.
bool WriteReasonsAndCutoffs(const ReasonsAndCutoffs&);  // also to CurrentAdminInfo; false: nothing changed
