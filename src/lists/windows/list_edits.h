#pragma once
// Window: what the buttons of the Lists window do to a list. Each asks for what it needs, or says why it refuses.
#include "lists/definition/list_definition.h"

namespace lists {

void addColumn(ListDefinition&, const ListField&, const ListChoices&);
void editCriterion(ListDefinition&, std::size_t place, const ListChoices&);
bool removeCriterion(ListDefinition&, std::size_t place);
bool mayPickStudents(const ListDefinition&);

}  // namespace lists
