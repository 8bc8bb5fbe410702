#pragma once
// Window: Family Lunch Data: the account of one contact after the other, with the students who pay into it.

void FamilyLunchWin_Open();
