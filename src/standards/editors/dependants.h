#pragma once
// Window: what depends on a definition that will be deleted or get another ID: definitions below it, and results.
#include "standards/sb_definitions.h"

namespace standards {

// If there are any, asks whether to delete them and does so right away, all or none. True: nothing depends on the
// definition anymore, except designed forms that the user has been asked about.
bool deleteDependants(SBKind, const SBKey&);

// Not while it has any. If only designed forms use the ID, the user is asked. False: the user knows why not.
bool mayChangeId(SBKind, const SBKey&);

}  // namespace standards
