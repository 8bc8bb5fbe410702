#pragma once
// What a student may buy at the point of sale.
#include <array>
#include <cstdint>

#include "platform/text.h"
#include "sql/connection.h"

struct LunchPOSSettingsRecord {  // by default: a student without rows, who may buy everything
  LunchPOSSettingsRecord() {
    for (auto& mealTime : IsItemAllowed) mealTime.fill(true);
  }
  std::uint32_t StuRefNum = 0;
  bool IsBreakfastAllowed = true, IsLunchAllowed = true, IsBreakfastMilkAllowed = true, IsLunchMilkAllowed = true;
  std::array<std::array<bool, 100>, 2> IsItemAllowed;  // by meal time and a la carte item
  FixedText<199> MessageToPOS;
  bool operator==(const LunchPOSSettingsRecord&) const = default;
};
Rc SqlFetchByStuRefNum_LunchPOSSettings(SqlErrorList&, LunchPOSSettingsRecord&, std::uint32_t stuRefNum);
// Over a separate connection the record is saved right away, whatever happens to the open transaction.
Rc SqlSave_LunchPOSSettings(SqlErrorList&, const LunchPOSSettingsRecord&, Connection& = SqlDefaultConnection);
