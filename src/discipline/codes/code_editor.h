#pragma once
// Window: the names that a building gives its violations and consequences: their editor, and the choice among them.
#include "discipline/discipline_counts.h"

void EditViolations(), EditConsequences();

namespace discipline {
void ChooseViolation(const DisciplineCodeTables&, CodeChoice&);
void ChooseConsequencesToCount(const DisciplineCodeTables&, CodeChoice&);
}  // namespace discipline
