#pragma once
// Window: a list of the students of each chosen section, on paper or in a file; to verify grades, with these.
#include "scheduling/class_lists/class_lists_dialog.h"

void ClassListsCommand();
void PrintClassLists(const ClassListOptions&);  // courses and teachers are loaded
