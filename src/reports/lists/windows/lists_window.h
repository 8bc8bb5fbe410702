#pragma once
// Window: Lists: which fields to print, in which order, and of which students.
#include <string>

struct ListChoices;
struct ListDefinition;

void Office_Lists();  // the command

// `savedAs`: the name of the settings that the list came from; empty: a new one. True: the user pressed Print.
bool ListsDialog(ListDefinition&, const ListChoices&, std::string savedAs);
