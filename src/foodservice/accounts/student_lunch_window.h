#pragma once
// Window: Student Lunch Data: the account of one student or adult after the other, with that of the family.

void StudentLunchWin_Open();
