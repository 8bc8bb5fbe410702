#pragma once
// A list as stored settings. Fields go by their names, so a list outlasts a change of what is offered. Picked students
// and chosen course sections are not kept.
#include "lists/definition/list_definition.h"

std::string ReportSettings_WriteList(const ListDefinition&, const FieldCatalogue&);

// Without what is not offered here, and with what this user may not see as unseen. Of both he is told. None: told, too.
std::optional<ListDefinition> ReportSettings_ReadList(std::string_view text, const ListChoices&);

void ReportSettings_TellUnavailable();
// Why a list or labels that select by it don't run.
void ReportSettings_TellHiddenCriterion(Right);
void ReportSettings_TellHiddenCriterion(const ListField&, Right);
