#pragma once
// Window: one of a building's two accounts for sales that are charged to nobody.

void EditAdultCashAccount();
void EditStudentCashAccount();
