#pragma once
// A list's criteria and sort keys as text: short for the Lists window, longer above the printed list.
#include <string>
#include <vector>

#include "lists/definition/list_definition.h"
#include "session/school_calendar.h"

std::string CriterionRowText(const ListCriterion&, const ListDefinition&, const ListChoices&);

struct CriterionHeading {
  std::string text, secondLine{};
};
// One for each criterion. For period attendance, read the reasons first.
std::vector<CriterionHeading> CriterionHeadings(const ListDefinition&, const ListChoices&, const SchoolCalendar&);

std::string SortKeyRowText(const ListSortKey&, const FieldCatalogue&);
std::string ListSortDescription(const ListSortKey&, const FieldCatalogue&);
const char* BirthDateOrderText(const ListSortKey&);  // "mmddyy"
