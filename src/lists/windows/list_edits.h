#pragma once
// Window: what the buttons of the Lists window do to a list. Each asks what it needs, or tells why it refuses.
#include "lists/definition/list_definition.h"

namespace lists {

void addColumn(ListDefinition&, const ListField&, const ListChoices&);
void editCriterion(ListDefinition&, std::size_t place, const ListChoices&);
bool removeCriterion(ListDefinition&, std::size_t place);
bool mayPickStudents(const ListDefinition&);

}  // namespace lists
