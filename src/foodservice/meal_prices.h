#pragma once
// Prices belong to up to six pricing groups, which are ranges of grades. If a call fails, the user has been told.
#include <optional>
#include <string>

#include "sql/tables/Sql_MealPrices.h"
#include "sql/tables/Sql_Students.h"

constexpr int MaxPricingGroups = 6;
enum MealTime : int { Breakfast, LunchTime };
// The meals that have a role. A meal time has fourteen meals.
enum MealSlot : int { PaidMeal, ReducedMeal, FreeMeal, StudentMilk, AdultMeal, AdultMilk, MealsWithRole };

extern int CurrentPricingGroupIndex;  // the group that the dialogs show first

bool ReadMealPrices(MealPricesRecord&);
bool WriteMealPrices(const MealPricesRecord&);  // the three tables, or nothing

int PricingGroupOfGrade(int grade, const MealPricesRecord&);                     // 0 where no group fits
int GetPricingGroupIndex(const StudentSummaryRecord&, const MealPricesRecord&);  // 0 where no group fits
IntRange GetPricingGroupGrades(int group, const MealPricesRecord&);              // a single group has 0 to 12
std::string PricingGroupText(const PricingGroup&);                               // "Grades 0 to 5"

// What the code of a purchase stands for.
struct SoldItem {
  enum Kind { Meal, Miscellaneous, SecondLunch, ProgramLunch, AlaCarte };
  MealTime time;
  Kind kind;
  int slot;  // index among the meals or the a la carte items of its meal time; Miscellaneous: -1
};
std::optional<SoldItem> soldItem(int code);
constexpr int AlaCarteItems = 40;  // that have a code
constexpr std::int16_t mealCode(MealTime time, int slot) { return static_cast<std::int16_t>(100 * (time + 1) + slot); }
constexpr std::int16_t alaCarteCode(MealTime time, int slot) { return mealCode(time, 21 + slot); }
constexpr std::int16_t SecondLunchCode = alaCarteCode(LunchTime, 0), ProgramLunchCode = alaCarteCode(LunchTime, 1);

std::string GetLunchItemName(int code, int group, const MealPricesRecord&);
bool IsStudentMealItem(int code);       // a student's breakfast or lunch, at any of the three prices
bool IsStatusPricedMealCode(int code);  // those, adult meals, and milk
std::int16_t MealCodeForStatus(std::int16_t code, char status);  // leaves other codes as is

// In cents. A code of another kind, or a group beyond the sixth, costs nothing.
std::int32_t GetStatusMealPrice(int code, int group, const MealPricesRecord&);
std::int32_t GetAlacartePrice(int code, int group, const MealPricesRecord&);
