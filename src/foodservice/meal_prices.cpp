#include "foodservice/meal_prices.h"

#include <algorithm>

#include "sql/errors.h"

int CurrentPricingGroupIndex = 0;

namespace {
constexpr int mealsOfTime = 14, miscellaneous = 20, highestGrade = 12;

// For a new district, whose meals have no names: no dialog can set them.
constexpr const char* roleNames[2][MealsWithRole] = {
    {"Student Breakfast", "Reduced Breakfast", "Free Breakfast", "Student Extra Milk", "Adult Breakfast",
     "Adult Extra Milk"},
    {"Student Lunch", "Reduced Lunch", "Free Lunch", "Student Extra Milk", "Adult Lunch", "Adult Extra Milk"}};

bool hasPrices(int group) { return group >= 0 && group < MaxPricingGroups; }
}  // namespace

bool ReadMealPrices(MealPricesRecord& prices) {
  const OneMoment together;
  SqlErrorList e;
  return SqlSucceededOrTold(SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_AlaCarteDefs(e, prices), e,
                            "Unable to read Ala Carte Defs.") &&
         SqlSucceededOrTold(SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_MealDefs(e, prices), e,
                            "Unable to read Meal Defs.") &&
         SqlSucceededOrTold(SqlFetchAll_MealPrices_PricingGroups(e, prices), e, "Unable to read Pricing Groups.");
}

bool WriteMealPrices(const MealPricesRecord& prices) {
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteAll_MealPrices(e, prices), e, "Unable to save the prices.");
}

int PricingGroupOfGrade(int grade, const MealPricesRecord& prices) {
  const auto fits = [=](const PricingGroup& group) { return group.FromGrade <= grade && grade <= group.ToGrade; };
  const auto group = std::ranges::find_if(prices.PricingGroups, fits);
  return group == prices.PricingGroups.end() ? 0 : static_cast<int>(group - prices.PricingGroups.begin());
}

int GetPricingGroupIndex(const StudentSummaryRecord& student, const MealPricesRecord& prices) {
  if (student.Grade <= highestGrade) return PricingGroupOfGrade(student.Grade, prices);
  return student.AdultPriceGroupID < std::ssize(prices.PricingGroups) ? student.AdultPriceGroupID : 0;
}

IntRange GetPricingGroupGrades(int group, const MealPricesRecord& prices) {
  const int count = static_cast<int>(prices.PricingGroups.size());
  if (count < 2 || group < 0 || group >= count) return {0, highestGrade};
  return {prices.PricingGroups[group].FromGrade, prices.PricingGroups[group].ToGrade};
}

std::string PricingGroupText(const PricingGroup& group) {
  return Fmt("Grades %d to %d", group.FromGrade, group.ToGrade);
}

std::optional<SoldItem> soldItem(int code) {
  if (code < mealCode(Breakfast, 0) || code > alaCarteCode(LunchTime, AlaCarteItems - 1)) return {};
  const MealTime time = code < mealCode(LunchTime, 0) ? Breakfast : LunchTime;
  const int offset = code - mealCode(time, 0), item = code - alaCarteCode(time, 0);
  if (offset < mealsOfTime) return SoldItem{time, SoldItem::Meal, offset};
  if (offset == miscellaneous) return SoldItem{time, SoldItem::Miscellaneous, item};
  if (code == SecondLunchCode) return SoldItem{time, SoldItem::SecondLunch, item};
  if (code == ProgramLunchCode) return SoldItem{time, SoldItem::ProgramLunch, item};
  if (item >= 0 && item < AlaCarteItems) return SoldItem{time, SoldItem::AlaCarte, item};
  return {};
}

std::string GetLunchItemName(int code, int group, const MealPricesRecord& prices) {
  constexpr const char* unknown = "?? Unknown item";
  const std::optional<SoldItem> item = soldItem(code);
  if (!item) return code == 1 ? " " : unknown;
  if (item->kind == SoldItem::Miscellaneous) return "Miscellaneous";
  if (item->kind == SoldItem::SecondLunch) return "Student Second Lunch";
  if (item->kind == SoldItem::ProgramLunch) return "Program Lunch";
  if (!hasPrices(group)) return unknown;
  if (item->kind == SoldItem::AlaCarte) return prices.AlaCarte[group][item->time][item->slot].ItemName.str();
  const std::string name = prices.Meals[group][item->time][item->slot].MealName.str();
  return name.empty() && item->slot < MealsWithRole ? roleNames[item->time][item->slot] : name;
}

bool IsStudentMealItem(int code) { return IsStatusPricedMealCode(code) && soldItem(code)->slot <= FreeMeal; }

bool IsStatusPricedMealCode(int code) {
  const std::optional<SoldItem> item = soldItem(code);
  return item && item->kind == SoldItem::Meal && item->slot < MealsWithRole;
}

std::int16_t MealCodeForStatus(std::int16_t code, char status) {
  if (!IsStatusPricedMealCode(code)) return code;
  const SoldItem item = *soldItem(code);
  if (item.slot == StudentMilk || item.slot == AdultMilk)
    return mealCode(item.time, status == 'A' ? AdultMilk : StudentMilk);
  return mealCode(item.time, status == 'A'   ? AdultMeal
                             : status == 'F' ? FreeMeal
                             : status == 'R' ? ReducedMeal
                                             : PaidMeal);
}

std::int32_t GetStatusMealPrice(int code, int group, const MealPricesRecord& prices) {
  if (!IsStatusPricedMealCode(code) || !hasPrices(group)) return 0;
  const SoldItem item = *soldItem(code);
  return prices.Meals[group][item.time][item.slot].StuCost;
}

std::int32_t GetAlacartePrice(int code, int group, const MealPricesRecord& prices) {
  const std::optional<SoldItem> item = soldItem(code);
  if (!item || item->kind != SoldItem::AlaCarte || !hasPrices(group)) return 0;
  return prices.AlaCarte[group][item->time][item->slot].StuCost;
}
