#pragma once
// Window: the half of a dialog that says which accounts count as low.
#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/balances/account_balances.h"

namespace foodservice {
// From the preferences and the district's limit; one of the first `ways` choices.
BalanceChoice lastBalanceChoice(int ways);

// For options that derive from BalanceChoice. `selectBy`: the first of `ways` radio buttons.
template <class Options>
std::vector<Field<Options>> balanceChoiceFields(ItemId selectBy, int ways) {
  using Choice = BalanceChoice;
  constexpr ItemId daysField = 1103, daysLabel = 2504;
  const auto byDays = [](const Choice& choice) { return choice.selectBy == Choice::Days; };
  const auto minimum = [](ItemId item, std::int32_t Choice::*member) {
    return Field_Cents(item, member, LimitCents).when([](const Choice& choice) {
      return choice.selectBy == Choice::Balances;
    });
  };
  return {Field_Radio(selectBy, ways, &Choice::selectBy), Field_Number(daysField, &Choice::days, 0, 255).when(byDays),
          Field<Choice>{daysLabel, [](const Choice&) {}, [](Choice&) { return true; }}.when(byDays),
          minimum(1101, &Choice::minimum), minimum(1102, &Choice::reducedMinimum)};
}
}  // namespace foodservice
