#pragma once
// Window: Student Lunch Data: steps through the accounts of students and adults, each with the family's account.

void StudentLunchWin_Open();
