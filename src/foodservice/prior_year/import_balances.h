#pragma once
// Window: carries over students' and families' balances from the end of last year, as one deposit each.

void ImportBalancesFromPriorYear();
