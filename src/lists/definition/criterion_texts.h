#pragma once
// A list's criteria and sort keys in words: short ones for the Lists window, and those above the printed list.
#include <string>
#include <vector>

#include "lists/definition/list_definition.h"
#include "session/school_calendar.h"

std::string CriterionRowText(const ListCriterion&, const ListDefinition&, const ListChoices&);

struct CriterionHeading {
  std::string text, secondLine{};
};
// One for each criterion. Those of period attendance need the reasons to be read.
std::vector<CriterionHeading> CriterionHeadings(const ListDefinition&, const ListChoices&, const SchoolCalendar&);

std::string SortKeyRowText(const ListSortKey&, const FieldCatalogue&);
std::string ListSortDescription(const ListSortKey&, const FieldCatalogue&);
const char* BirthDateOrderText(const ListSortKey&);  // "mmddyy"
