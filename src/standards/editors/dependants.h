#pragma once
// Window: what names a definition that is to go, or to get another ID: definitions below it, and students' results.
#include "standards/sb_definitions.h"

namespace standards {

// Where there are any, asks whether they may go and deletes them at once, all or none. True: nothing depends on the
// definition any more. Hold the SBEditLock.
bool deleteDependants(SBKind, const SBKey&);

bool mayChangeId(SBKind, const SBKey&);  // false: the user has been told why not

}  // namespace standards
