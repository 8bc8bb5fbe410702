#include "sql/tables/Sql_LunchPOSSettings.h"

#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr auto columns = Numbered<LunchPOSSettingsRecord>(
    {COLUMN(StuRefNum), COLUMN(IsBreakfastAllowed, Sql::SmallInt), COLUMN(IsLunchAllowed, Sql::SmallInt),
     COLUMN(IsBreakfastMilkAllowed, Sql::SmallInt), COLUMN(IsLunchMilkAllowed, Sql::SmallInt), COLUMN(MessageToPOS)});
const Table<LunchPOSSettingsRecord> Settings{names::LunchPOSSettings, columns, {1}};

struct Item {
  std::uint32_t StuRefNum = 0;
  std::int16_t AlaCarteID = 0, MealTimeID = 0;
  bool IsItemAllowed = false;
};
constexpr auto itemColumns =
    Numbered<Item>({COLUMN(StuRefNum), COLUMN(AlaCarteID), COLUMN(MealTimeID), COLUMN(IsItemAllowed)});
const Table<Item> Items{names::LunchPOSAllowedAlaCartes, itemColumns, {1, 2, 3}};
}  // namespace

Rc SqlFetchByStuRefNum_LunchPOSSettings(SqlErrorList& e, LunchPOSSettingsRecord& settings, std::uint32_t stuRefNum) {
  LunchPOSSettingsRecord stored;
  Rc rc = Settings.one(e, {.where = OfStudent(stuRefNum)}, stored);
  stored.StuRefNum = stuRefNum;
  if (SqlSucceededOrNoData(rc))
    rc = Items.each(e, {.where = OfStudent(stuRefNum)}, [&](const Item& item) {
      const auto time = static_cast<std::size_t>(item.MealTimeID), n = static_cast<std::size_t>(item.AlaCarteID);
      if (time < 2 && n < 100) stored.IsItemAllowed[time][n] = item.IsItemAllowed;
    });
  if (SqlSucceeded(rc)) settings = stored;
  return rc;
}

Rc SqlSave_LunchPOSSettings(SqlErrorList& e, const LunchPOSSettingsRecord& settings, Connection& connection) {
  if (const Rc rc = RefuseNobody(e, settings.StuRefNum); !SqlSucceeded(rc)) return rc;
  std::vector<Item> items;
  for (std::int16_t time = 0; time < 2; ++time)
    for (std::int16_t n = 0; const bool allowed : settings.IsItemAllowed[static_cast<std::size_t>(time)])
      items.push_back({settings.StuRefNum, n++, time, allowed});
  AllOrNothing writing(connection);
  Rc rc = Settings.on(connection).save(e, settings);
  if (SqlSucceeded(rc)) rc = Items.on(connection).replace(e, OfStudent(settings.StuRefNum), items);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}
