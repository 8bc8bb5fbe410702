#include "foodservice/balances/balance_choice_fields.h"

#include <algorithm>

#include "session/preferences.h"

namespace foodservice {
BalanceChoice lastBalanceChoice(int ways) {
  const std::int32_t limit = ReadLowBalanceLimit().value_or(0);
  const int last = Preferences.LunchSelectBy;
  return {last >= 1 && last <= ways ? last : std::min<int>(ways, BalanceChoice::AllAccounts),
          std::clamp<int>(Preferences.LunchDays, 0, 255), limit, limit};
}
}  // namespace foodservice
