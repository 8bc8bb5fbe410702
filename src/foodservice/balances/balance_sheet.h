#pragma once
// Window: the Balance Sheet: accounts with their balances, on paper or in a file.
#include "foodservice/balances/account_balances.h"

void LaunchBalanceSheet();
void RunBalanceSheet(const foodservice::BalanceChoice&);
