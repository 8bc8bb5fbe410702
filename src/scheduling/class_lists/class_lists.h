#pragma once
// Window: a list of the students in each chosen section, on paper or in a file; with grades, to verify them.
#include "scheduling/class_lists/class_lists_dialog.h"

void ClassListsCommand();
void PrintClassLists(const ClassListOptions&);  // load courses and teachers first
