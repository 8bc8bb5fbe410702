#pragma once
// Window: the balance below which an account counts as low, for the whole district.

void LowBalanceLimitDialog();
