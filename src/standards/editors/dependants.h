#pragma once
// Window: what names a definition that is to go, or to get another ID: definitions below it, and students' results.
#include "standards/sb_definitions.h"

namespace standards {

// Where there are any, asks whether they may go and deletes them at once, all or none. True: nothing depends on the
// definition any more, but for designed forms that the user has been asked about.
bool deleteDependants(SBKind, const SBKey&);

// Not while it has any; where only designed forms use the ID, the user is asked. False: the user knows why not.
bool mayChangeId(SBKind, const SBKey&);

}  // namespace standards
