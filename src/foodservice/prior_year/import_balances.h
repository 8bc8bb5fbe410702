#pragma once
// Window: carries what students and families had at the end of last year over, as one deposit each.

void ImportBalancesFromPriorYear();
