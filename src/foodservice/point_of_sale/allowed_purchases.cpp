#include "foodservice/point_of_sale/allowed_purchases.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "session/draft.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/Sql_LunchPOSSettings.h"
#include "students/student_values.h"

namespace {
using Settings = LunchPOSSettingsRecord;

constexpr ItemId listItem = 2601, messageItem = 1102;
constexpr std::size_t listedItems = 40, longestName = 30, lunchTime = 1;
constexpr const char* mealTimes[] = {"Breakfast A La Cartes", "Lunch A La Cartes"};
constexpr const char* fixedLunchItems[] = {"Student Second Lunch", "Program Lunch"};

std::array<bool, 2> itemsShown{};  // by meal time, until the program ends

struct Row {
  std::string name;
  std::span<bool> flags;       // that its check box sets
  bool* showsItems = nullptr;  // only for a meal time's heading
};

std::string checkOf(const Row& row) {
  const std::span<bool> listed = row.flags.first(std::min(row.flags.size(), listedItems));
  const auto allowed = std::ranges::count(listed, true);
  return allowed == 0 ? "0" : allowed == std::ssize(listed) ? "1" : "2";
}

std::vector<EditColumn<Row>> columns(bool readOnly) {
  const auto allow = [](Row& row, const std::string& check) {
    std::ranges::fill(row.flags, check == "1");
    return "";
  };
  const auto showItems = [](Row& row, const std::string& check) {
    *row.showsItems = check == "1";
    return "";
  };
  const auto shown = [](const Row& row) { return !row.showsItems ? "" : *row.showsItems ? "1" : "0"; };
  EditColumn<Row> items = Cell_Check<Row>({"Show Items", 11, Align::Center, shown}, showItems).when([](const Row& row) {
    return row.showsItems != nullptr;
  });
  items.adorn = [](const Row& row, CellLook& look) { look.kind = row.showsItems ? CellLook::Check : CellLook::Text; };
  return {Cell_Check<Row>({" ", 3, Align::Center, checkOf}, allow).when([=](const Row&) { return !readOnly; }),
          Cell_Shown<Row>({"Allowed Items", 0, Align::Left, &Row::name}), items};
}

std::string itemName(const MealPricesRecord& prices, std::size_t group, std::size_t time, std::size_t item) {
  if (time == lunchTime && item < std::size(fixedLunchItems)) return fixedLunchItems[item];
  const std::string name =
      Str_TrimTrailing(prices.AlaCarte.at(group)[time][item].ItemName.view().substr(0, longestName));
  return name.empty() ? "(empty)" : name;
}

std::vector<Row> rowsOf(Settings& settings, const MealPricesRecord& prices, std::size_t group) {
  std::vector<Row> rows{{"Breakfast", {&settings.IsBreakfastAllowed, 1}},
                        {"Lunch", {&settings.IsLunchAllowed, 1}},
                        {"Breakfast Extra Milk", {&settings.IsBreakfastMilkAllowed, 1}},
                        {"Lunch Extra Milk", {&settings.IsLunchMilkAllowed, 1}}};
  for (std::size_t time = 0; time < std::size(mealTimes); ++time) {
    const std::span<bool> flags = settings.IsItemAllowed[time];
    rows.push_back({mealTimes[time], flags, &itemsShown[time]});
    for (std::size_t item = 0; itemsShown[time] && item < listedItems; ++item)
      rows.push_back({"      " + itemName(prices, group, time, item), flags.subspan(item, 1)});
  }
  return rows;
}

std::optional<Settings> readSettings(std::uint32_t stuRefNum) {
  SqlErrorList e;
  Settings settings;
  if (SqlSucceeded(SqlFetchByStuRefNum_LunchPOSSettings(e, settings, stuRefNum))) return settings;
  DisplaySqlError("An error occurred loading a student's Point of Sale Settings.", e, SqlTextAlone);
  return {};
}

bool writeSettings(const Settings& settings, const Settings&) {
  SqlErrorList e;
  if (SqlSucceeded(SqlSave_LunchPOSSettings(e, settings))) return true;
  DisplaySqlError("There was a problem writing a Lunch POS Settings record.", e);
  WarningBox("An error occurred updating a student's Point of Sale Settings.  Please try again.");
  return false;
}

Draft<Settings>::Kind kindOf(std::uint32_t stuRefNum) {
  const auto row = [=](SqlErrorList& e) { return SqlLockRowByKey(e, names::LunchPOSSettings, "StuRefNum", stuRefNum); };
  const auto join = [](const Settings& latest, const Settings& stored, const Settings& now, Overlap& both) {
    return JoinParts(latest, stored, now, both, &Settings::IsBreakfastAllowed, &Settings::IsLunchAllowed,
                     &Settings::IsBreakfastMilkAllowed, &Settings::IsLunchMilkAllowed, &Settings::IsItemAllowed,
                     &Settings::MessageToPOS);
  };
  return {.what = "what this student may buy, or the message to the register",
          .right = Right::Lunch,
          .tables = {&names::LunchPOSSettings},
          .key = stuRefNum,
          .row = row,
          .read = [=](bool) { return readSettings(stuRefNum); },
          .write = writeSettings,
          .join = join};
}
}  // namespace

bool LoadLunchPOSSettings() {
  return SqlEnsureTableExists(names::LunchPOSAllowedAlaCartes) && SqlEnsureTableExists(names::LunchPOSSettings);
}

void EditAllowedPurchases(int recordNumber, const MealPricesRecord& prices, int pricingGroup, bool readOnly) {
  if (!MayRead(Right::Lunch)) return;
  Draft<Settings> draft(kindOf(StuRefNumOf(recordNumber)));
  if (!draft.open()) return;
  Settings& settings = draft.now;
  readOnly = readOnly || !MayChange(Right::Lunch);

  const DlgScope dialog(526);
  Win_SetTitle(dialog, "Allowed Purchases - " +
                           FormatStudentName_LastFirstM(MemoryList[static_cast<std::size_t>(recordNumber)]));
  EditList<Row> list(listItem, columns(readOnly));
  const auto showRows = [&] { list.Show(rowsOf(settings, prices, static_cast<std::size_t>(pricingGroup))); };
  const auto showAll = [&] {
    showRows();
    DlgItem_SetText(messageItem, settings.MessageToPOS);
  };
  showAll();
  DlgItem_LimitText(messageItem, decltype(settings.MessageToPOS)::Max);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const auto shownBefore = itemsShown;
    list.Accept(hit);
    if (itemsShown != shownBefore) showRows();
    if (hit == messageItem && Dlg_Event().what == DlgEvent::Changed && readOnly) {
      WarningBox("You currently have read-only access to this information.  No changes may be made.");
      DlgItem_SetText(messageItem, settings.MessageToPOS);
    }
    if (hit == OK && !readOnly) settings.MessageToPOS = DlgItem_GetText(messageItem);
    if (hit == Cancel || (hit == OK && (readOnly || draft.save()))) return;
    if (hit == OK) showAll();
  }
}
