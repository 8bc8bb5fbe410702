#include "sql/tables/Sql_MealPrices.h"

#include "sql/tables/named_columns.h"

namespace {
struct MealRow : MealDef {
  std::int16_t PriceGroupID = 0, MealTimeID = 0, MealID = 0;
};
constexpr auto mealColumns = Numbered<MealRow>({COLUMN(PriceGroupID), COLUMN(MealTimeID), COLUMN(MealID),
                                                COLUMN(MealName), COLUMN(StuCost), COLUMN(StateCost), COLUMN(FedCost)});
const Table<MealRow> Meals{names::MealPrices_MealDefs, mealColumns, {1, 2, 3}};

struct AlaCarteRow : AlaCarteDef {
  std::int16_t PriceGroupID = 0, MealTimeID = 0, AlaCarteID = 0;
};
constexpr auto alaCarteColumns = Numbered<AlaCarteRow>(
    {COLUMN(PriceGroupID), COLUMN(MealTimeID), COLUMN(AlaCarteID), COLUMN(ItemName), COLUMN(StuCost)});
const Table<AlaCarteRow> AlaCarte{names::MealPrices_AlaCarteDefs, alaCarteColumns, {1, 2, 3}};

struct GroupRow : PricingGroup {
  std::int16_t PricingGroupID = 0;
};
constexpr auto groupColumns = Numbered<GroupRow>({COLUMN(PricingGroupID), COLUMN(FromGrade), COLUMN(ToGrade),
                                                  COLUMN(FromGradeDescription), COLUMN(ToGradeDescription)});
const Table<GroupRow> Groups{names::MealPrices_PricingGroups, groupColumns, {1}};

// Items are in arrays by pricing group, meal time and number.
template <class Item, std::size_t N>
using Items = std::array<std::array<std::array<Item, N>, 2>, 6>;

template <class Row, class Item, std::size_t N>
Rc read(const Table<Row>& table, SqlErrorList& e, Items<Item, N>& items, std::int16_t Row::*number) {
  Items<Item, N> stored;
  const Rc rc = table.each(e, {}, [&](const Row& r) {
    const auto group = static_cast<std::size_t>(r.PriceGroupID), time = static_cast<std::size_t>(r.MealTimeID),
               item = static_cast<std::size_t>(r.*number);  // below 0: becomes too high
    if (group < 6 && time < 2 && item < N) stored[group][time][item] = r;
  });
  if (SqlSucceeded(rc)) items = stored;
  return rc;
}
template <class Row, class Item, std::size_t N>
Rc write(const Table<Row>& table, SqlErrorList& e, const Items<Item, N>& items) {
  std::vector<Row> rows;
  for (std::int16_t group = 0; group < 6; ++group)
    for (std::int16_t time = 0; time < 2; ++time)
      for (std::int16_t item = 0;
           const Item& i : items[static_cast<std::size_t>(group)][static_cast<std::size_t>(time)])
        rows.push_back({i, group, time, item++});
  return table.replace(e, {}, rows);
}
}  // namespace

Rc SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_AlaCarteDefs(SqlErrorList& e, MealPricesRecord& prices) {
  return read(AlaCarte, e, prices.AlaCarte, &AlaCarteRow::AlaCarteID);
}
Rc SqlFetchByPriceGroupIDAndMealTimeID_MealPrices_MealDefs(SqlErrorList& e, MealPricesRecord& prices) {
  return read(Meals, e, prices.Meals, &MealRow::MealID);
}
Rc SqlFetchAll_MealPrices_PricingGroups(SqlErrorList& e, MealPricesRecord& prices) {
  std::vector<PricingGroup> groups;  // up to the first number that is missing
  const Rc rc =
      Groups.each(e, {.where = {"FromGrade IS NOT NULL AND ToGrade IS NOT NULL", {}}, .order = "PricingGroupID"},
                  [&](const GroupRow& r) {
                    if (groups.size() < 6 && r.PricingGroupID == static_cast<int>(groups.size())) groups.push_back(r);
                  });
  if (SqlSucceeded(rc)) prices.PricingGroups = std::move(groups);
  return rc;
}

Rc SqlWriteAll_MealPrices(SqlErrorList& e, const MealPricesRecord& prices) {
  std::vector<GroupRow> groups;
  for (const PricingGroup& group : prices.PricingGroups)
    groups.push_back({group, static_cast<std::int16_t>(groups.size())});
  AllOrNothing writing;
  Rc rc = write(AlaCarte, e, prices.AlaCarte);
  if (SqlSucceeded(rc)) rc = write(Meals, e, prices.Meals);
  if (SqlSucceeded(rc)) rc = Groups.replace(e, {}, groups);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}
