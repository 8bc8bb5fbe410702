#pragma once
// Window: the seven editors of definitions. Each lists those of one kind under one parent, and Save writes that list.
#include "standards/sb_definitions.h"

// "Add All" gives the same new instances to every benchmark of the group, and writes them right away.
enum class SBAddAll { Hidden, Offered };
void SBDefinitionsWindow_Open(SBKind, SBAddAll = SBAddAll::Hidden);

template <SBKind kind>
void EditSBDefinitions() {  // the commands
  SBDefinitionsWindow_Open(kind);
}
void EditSBBenchmarkInstances();  // with "Add All" when Alt is held
