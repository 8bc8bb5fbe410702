#pragma once
// Window: the field that a list is sorted by.
#include <optional>

#include "lists/definition/list_definition.h"

// `edited`: one of the list's keys; null: a new one. None: canceled, or refused with a message.
std::optional<ListSortKey> SortChoiceDialog(const ListDefinition&, const FieldCatalogue&, const ListSortKey* edited);
