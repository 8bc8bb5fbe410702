#pragma once
// Window: a list with short codes, such as grades, in its first column. They are typed in full: "9" is not "90", a
// second "A" is not "A+", and an "A" meant for another list is not "A pleasure to have in class".
#include "platform/lists.h"

void List_TakeCodes(CellList&);
// Typing finds a row by its first `columns` only: course 26, not the one that has 26 students.
void List_NameBy(CellList&, int columns);
// The program judges what is typed there: when the user moves on, `hit` comes first, and List_Typed has the text. An
// arrow key types the first column of its row.
void List_Settle(CellList&, ItemId hit);
const std::string& List_Typed(const CellList&);
// What is typed in this list goes to the item that the program focuses at its Entered.
void List_LeadOn(CellList&, bool on = true);
