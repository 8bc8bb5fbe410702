#pragma once
// Window: the criteria that come with a column: a test, days absent, times tardy, period attendance, the GPA, and the
// day of the enrollment status. Each dialog edits a copy. False: canceled, and nothing has changed.
#include <optional>

#include "lists/definition/list_definition.h"

// For a field with HasOwnCriterion that is about to become a column. None: canceled.
std::optional<ListCriterion> CreateColumnCriterion(const ListField&, const ListDefinition&, const ListChoices&);
bool EditColumnCriterion(ListCriterion&, const ListChoices&);

bool DaysCountDialog(DaysCountCriterion&, int field);  // for days absent or times tardy
bool TestScoresInfoDialog(TestScoreCriterion&, const std::vector<const TestCodeEntry*>& offered);
bool GpaInfoDialog(GpaCriterion&);
