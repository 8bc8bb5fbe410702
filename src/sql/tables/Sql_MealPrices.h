#pragma once
// What meals and other items cost the students of each pricing group, which is a range of grades.
#include <array>
#include <cstdint>
#include <vector>

#include "platform/text.h"
#include "sql/errors.h"

struct MealDef {
  FixedText<40> MealName;
  std::int32_t StuCost = 0;                 // cents
  std::int32_t StateCost = 0, FedCost = 0;  // 1/10000 dollar
  bool operator==(const MealDef&) const = default;
};
struct AlaCarteDef {
  FixedText<40> ItemName;
  std::int32_t StuCost = 0;  // cents
  bool operator==(const AlaCarteDef&) const = default;
};
struct PricingGroup {
  std::int32_t FromGrade = 0, ToGrade = 0;
  FixedText<2> FromGradeDescription, ToGradeDescription;
  bool operator==(const PricingGroup&) const = default;
};

struct MealPricesRecord {
  // By pricing group, meal time (0 breakfast, 1 lunch) and item. Groups that do not exist keep their prices.
  std::array<std::array<std::array<MealDef, 14>, 2>, 6> Meals;
  std::array<std::array<std::array<AlaCarteDef, 100>, 2>, 6> AlaCarte;
  std::vector<PricingGroup> PricingGroups;  // at most 6
  bool operator==(const MealPricesRecord&) const = default;
};

// Each reads its own part of the record.
Rc SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_AlaCarteDefs(SqlErrorList&, MealPricesRecord&);
Rc SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_MealDefs(SqlErrorList&, MealPricesRecord&);
Rc SqlFetchAll_MealPrices_PricingGroups(SqlErrorList&, MealPricesRecord&);
Rc SqlWriteAll_MealPrices(SqlErrorList&, const MealPricesRecord&);  // all three tables, or none
