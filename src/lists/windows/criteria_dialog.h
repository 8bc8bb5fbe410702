#pragma once
// Window: a criterion that the user chooses freely: a field, and its range, text, code, activities or sections.
#include <optional>

#include "lists/definition/list_definition.h"

constexpr int LongestBound = 15;  // of a range: "Johnson, K"

// `edited`: one of the list's criteria; null: a new one. None: canceled, or refused with a message.
std::optional<ListCriterion> SelectionCriteriaDialog(const ListDefinition&, const ListChoices&,
                                                     const ListCriterion* edited);

// The message for a bound that a field with numbers or grades would misread: "Koch" as an advisor, "1o" as a grade.
// Empty: the bound is fine.
std::string NumberBound_Refusal(const ListField&, std::string_view typed);
std::string NumberBound_Refusal(FieldKind, std::string_view typed, std::string_view advice = "Enter a number.");
bool DateText_Normalize(std::string& typed);  // to "03/15/2018"; blank passes; false: the user has been told
