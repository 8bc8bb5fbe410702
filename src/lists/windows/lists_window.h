#pragma once
// Window: Lists: which fields to print, in which order, and of which students.
#include <functional>
#include <string>

struct ListChoices;
struct ListDefinition;

void Office_Lists();  // the command

// `savedAs`: the name of the settings that the list came from; empty: a new one. Print calls `print`. The window stays
// if that fails, as when it finds nobody, and while there is something to save: the list is not gone once it is
// printed.
void ListsDialog(ListDefinition&, const ListChoices&, std::string savedAs, const std::function<bool()>& print);
