#pragma once
// Window: the editor for a building's names of violations and consequences, and the choice among them.
#include "discipline/discipline_counts.h"

void EditViolations(), EditConsequences();

namespace discipline {
void ChooseViolation(const DisciplineCodeTables&, CodeChoice&);
void ChooseConsequencesToCount(const DisciplineCodeTables&, CodeChoice&);
}  // namespace discipline
