#pragma once
// Window: Lists: which fields to print, in which order, and for which students.
#include <functional>
#include <string>

struct ListChoices;
struct ListDefinition;

void Office_Lists();  // the command

// `savedAs`: the name of the settings that the list came from; empty: a new one. Print calls `print`. The window stays
// open if that fails, as when it finds nobody, and while there are unsaved changes: printing doesn't lose the list.
void ListsDialog(ListDefinition&, const ListChoices&, std::string savedAs, const std::function<bool()>& print);
