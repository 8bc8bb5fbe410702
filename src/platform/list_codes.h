#pragma once
// Window: a list of short codes in its first column, as grades are. They are typed in full: "9" is not "90", an "A"
// that is typed again is no "A+", and one that was meant for another list is no "A pleasure to have in class".
#include "platform/lists.h"

void List_TakeCodes(CellList&);
// What is typed names a row by its first columns alone: course 26, not the one that has 26 students.
void List_NameBy(CellList&, int columns);
// The program judges what is typed there: when the user goes on, `hit` comes first, and the text is List_Typed. An
// arrow types the first column of its row.
void List_Settle(CellList&, ItemId hit);
const std::string& List_Typed(const CellList&);
// What is typed in this list is for the item to which the program leads at its Entered.
void List_LeadOn(CellList&, bool on = true);
