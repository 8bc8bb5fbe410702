#pragma once
// A list as stored settings. Fields are stored by name, so a list survives a change in what is offered. Picked students
// and chosen course sections are not stored.
#include "lists/definition/list_definition.h"

std::string ReportSettings_WriteList(const ListDefinition&, const FieldCatalogue&);

// Leaves out what isn't offered here; what this user may not see is unseen. The user is told of both, or why it failed.
std::optional<ListDefinition> ReportSettings_ReadList(std::string_view text, const ListChoices&);

void ReportSettings_TellUnavailable();
// Tells why a list or labels that select by it don't run.
void ReportSettings_TellHiddenCriterion(Right);
void ReportSettings_TellHiddenCriterion(const ListField&, Right);
