#pragma once
// A list as stored settings. Fields go by their names, so a list outlasts a change of what is offered. Picked students
// and chosen course sections are not kept, nor the criteria of a Random list.
#include "reports/lists/definition/list_definition.h"

std::string ReportSettings_WriteList(const ListDefinition&, const FieldCatalogue&);

// Without what is not offered here or not allowed to this user, who is told of it. None: told, too.
std::optional<ListDefinition> ReportSettings_ReadList(std::string_view text, const ListChoices&);

void ReportSettings_TellUnavailable();
