#pragma once
// Window: Lists: which fields to print, in which order, and of which students.
#include <functional>
#include <string>

struct ListChoices;
struct ListDefinition;

void Office_Lists();  // the command

// `savedAs`: the name of the settings that the list came from; empty: a new one. Print calls `select`, and the
// window stays if that fails, as when it finds nobody. False: cancelled.
bool ListsDialog(ListDefinition&, const ListChoices&, std::string savedAs, const std::function<bool()>& select);
