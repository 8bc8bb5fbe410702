#pragma once
// New prices for what students have already bought.
#include "platform/dates.h"

enum class PricesOf { Meals, AlaCarte };

// Reprices the purchases since that moment at the stored prices, and adjusts the balances: all or nothing, in its own
// transaction. Skips accounts that another user is changing, and lists them. False: the user has been told.
bool RecalculateLunchBalances(PricesOf, Seconds1904 since);
