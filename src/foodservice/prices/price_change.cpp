#include "foodservice/prices/price_change.h"

#include <algorithm>
#include <memory>

#include "foodservice/lunch_account.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/tables/chosen_lunch_rows.h"
#include "students/named_students.h"
#include "students/records/lunch_records.h"
#include "students/student_values.h"

namespace {
// Second and program lunches keep their old prices.
std::vector<LunchPrice> pricesOf(PricesOf kind, const MealPricesRecord& stored) {
  std::vector<LunchPrice> prices;
  for (std::uint8_t group = 0; group < stored.PricingGroups.size(); ++group)
    for (const MealTime time : {Breakfast, LunchTime}) {
      for (int slot = 0; kind == PricesOf::Meals && slot < MealsWithRole; ++slot)
        prices.push_back({mealCode(time, slot), group, GetStatusMealPrice(mealCode(time, slot), group, stored)});
      for (int slot = 0; kind == PricesOf::AlaCarte && slot < AlaCarteItems; ++slot)
        if (const std::int16_t code = alaCarteCode(time, slot); code != SecondLunchCode && code != ProgramLunchCode)
          prices.push_back({code, group, GetAlacartePrice(code, group, stored)});
    }
  return prices;
}

void tellFailure(const SqlErrorList& e) {
  if (SqlStateToErrorCode(e) == SqlCode::Held) return TellHeldTable(names::StudentLunch, "Unable to lock the table.");
  DisplaySqlError("An error occurred updating balances. All changes will be rolled back.", e, SqlTextAlone);
}

bool reprice(PricesOf kind, Seconds1904 since, std::vector<std::uint32_t>& leftOut) {
  SqlErrorList e;
  const Progress progress("Analyzing accounts...", 1);
  const auto stored = std::make_unique<MealPricesRecord>();
  if (SqlSucceeded(LockFreeLunchRecords(e, leftOut))) {
    if (!ReadMealPrices(*stored)) return false;
    const std::vector<LunchPrice> prices = pricesOf(kind, *stored);
    if (SqlSucceeded(SqlUpdatePricesByCriteria_StudentLunchTrans(e, prices, since, leftOut)) &&
        SqlSucceeded(SqlKeepOutdated_StudentLunchTrans(e, leftOut, prices, since)))
      return true;
  }
  tellFailure(e);
  return false;
}

void tellLeftOut(std::span<const std::uint32_t> stuRefNums) {
  std::vector<int> students;
  for (const std::uint32_t stuRefNum : stuRefNums) students.push_back(MemList_FindStudent(stuRefNum));
  WarningBox("These accounts were being changed by another user.  Their past transactions keep the old prices:\n\n" +
             NamesOfStudents(students) + "\n\nLater, open the prices again and choose \"Past Transactions\".");
}
}  // namespace

bool RecalculateLunchBalances(PricesOf kind, Seconds1904 since) {
  if (!MayChangeLunch()) return false;
  std::vector<std::uint32_t> leftOut;
  AllOrNothing changing;
  if (!reprice(kind, since, leftOut) || !changing.keep()) return false;
  if (!leftOut.empty()) tellLeftOut(leftOut);
  return true;
}
