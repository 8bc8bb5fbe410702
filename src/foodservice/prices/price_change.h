#pragma once
// New prices for what students have bought already.
#include "platform/dates.h"

enum class PricesOf { Meals, AlaCarte };

// Gives the purchases from that moment on the prices that are stored now, and moves the balances with them: all or
// nothing, in a transaction of its own. Accounts that another desk is changing are left out, and the user is told their
// names. False: the user has been told.
bool RecalculateLunchBalances(PricesOf, Seconds1904 since);
