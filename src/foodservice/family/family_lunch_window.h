#pragma once
// Window: Family Lunch Data: steps through the contacts' accounts, each with the students it pays for.

void FamilyLunchWin_Open();
