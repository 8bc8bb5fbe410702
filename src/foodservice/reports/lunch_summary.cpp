#include "foodservice/reports/lunch_summary.h"

#include "foodservice/reports/summary_figures.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"

namespace foodservice {
namespace {
using Line = const SummaryLine&;
constexpr const char* reportName = "Lunch Summary Report";
constexpr const char* undefinedGroupText = "Some lunch transactions records exist for an undefined pricing group.";
constexpr const char* unknownGroup = "Unknown Price Group";

bool isFamily(Line line) { return line.account.kind == AccountKey::Family; }
std::string cashName(AccountKey account) { return Fmt("%s - Bldg #%u", CashAccountName(account).c_str(), account.ref); }

std::string idOf(Line line) {
  if (line.student) return line.adult ? "Adult" : std::to_string(line.student->StudentID);
  return isFamily(line) ? "Family" : "";
}

enum class Zero { Blank, Written };
std::string money(std::int64_t cents, Zero zero) { return cents || zero == Zero::Written ? moneyText(cents) : ""; }
std::string mealText(const MealFigures& meals, std::size_t n, Zero zero) {
  if (n % MealFigures::OfMealTime == MealFigures::AlaCarteCents) return money(meals.values[n], zero);
  return meals.values[n] || zero == Zero::Written ? std::to_string(meals.values[n]) : "";
}

// The twelve figures of a line. `noMeals`: the text for what a family does not buy.
std::vector<std::string> figureTexts(Line line, Zero zero, const char* noMeals) {
  const AccountFigures& figures = line.figures;
  std::vector<std::string> texts{money(figures.beginning, zero)};
  for (std::size_t n = 0; n < figures.meals.values.size(); ++n)
    texts.push_back(isFamily(line) ? noMeals : mealText(figures.meals, n, zero));
  texts.insert(texts.end(), {isFamily(line) ? noMeals : money(figures.cost, zero), money(figures.payments, zero),
                             figures.check, money(figures.transfers, zero), money(figures.ending, zero)});
  return texts;
}

void writeFile(const LunchSummary& summary) {
  const std::optional<fs::path> path = AskOutputFile("Lunch_Summary_Export", "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::Tab, "\r");
  file.add({"NumID", "Status", "Last", "First", "Beg_Bal", "Brk_Number", "Brk_Ex_Milk", "Brk_Alacarte", "Lun_Number",
            "Lun_Ex_Milk", "Lun_Alacarte", "Cost", "Payments", "Check_Num", "Transfer", "End_Bal"});
  for (const auto& block : summary.blocks)
    for (Line line : block) {
      std::vector<std::string> fields = figureTexts(line, Zero::Written, "");
      const char* status = !line.student ? "" : line.student->IsMember ? "A" : "I";
      fields.insert(fields.begin(), {line.account.isCash() ? cashName(line.account) : idOf(line), status, line.lastName,
                                     line.firstName});
      file.add(fields);
    }
  file.save(*path, ErrorCreatingTextFile);
}

void appendMealHeads(std::vector<TableText::Column>& heads, int width) {
  for (const char* time : {"Breakfast", "Lunch"})
    for (const char* title : {"#", "ExMlk", "Alacrte"}) heads.push_back({title, width, Align::Right, time});
}

std::string nameOf(Line line) {
  if (line.account.isCash()) return cashName(line.account);
  std::string name =
      (line.inFamily ? "   " : "") + std::string(line.student && !line.student->IsMember ? "*" : "") + line.lastName;
  Str_AppendTo(name, ", ", line.firstName);
  return name;
}

std::vector<ReportCell> cellsOf(Line line, std::string id, std::string name, Face face) {
  std::vector<ReportCell> cells{{std::move(id), face}, {std::move(name), face}};
  for (std::string& text : figureTexts(line, Zero::Blank, ".")) cells.push_back({std::move(text), face});
  return cells;
}

Report accountList(const LunchSummary& summary, bool paymentsOnly, ReportDescription description) {
  std::vector<TableText::Column> heads{
      {"ID", 6, Align::Right}, {"Name", 20, Align::Left}, {"Beg Bal", 7, Align::Right}};
  appendMealHeads(heads, 3);
  for (const char* title : {"Cost", "Paymnts", "Check\nNum", "Transf", "End Bal"})
    heads.push_back({title, 6, Align::Right});
  description.none = "No payments were made on these days.";
  description.textFile = [&summary] { writeFile(summary); };
  Report list(std::move(description), heads);
  for (const auto& block : summary.blocks) {
    list.together([&] {
      for (Line line : block)
        list.addCells(
            cellsOf(line, idOf(line), nameOf(line), line.student && !line.student->IsMember ? Italic : Plain));
    });
    list.rule(&block == &summary.blocks.back() ? ReportRule::Double : ReportRule::Light);
  }
  if (summary.blocks.empty()) return list;
  const SummaryLine totals{.figures =
                               paymentsOnly ? AccountFigures{.payments = summary.totals.payments} : summary.totals};
  list.addCells(cellsOf(totals, "", paymentsOnly ? "Total Payments:" : "Totals:", Bold));
  list.gap(2);
  return list;
}

Report paymentsByUser(const LunchSummary& summary, const ReportDescription& description) {
  Report table(description, {{"Breakdown by POS User", 34, Align::Left}, {"Paymnts", 12, Align::Right}});
  for (const auto& [user, cents] : summary.paymentsByUser) table.addCells({{user}, {money(cents, Zero::Blank)}});
  return table;
}

class ByBuilding {
 public:
  ByBuilding(const LunchSummary& summary, const LunchReport& report, const ReportDescription& description)
      : summary_(summary), report_(report), table_(description, heads()) {}

  Report make() && {
    for (const std::int32_t building : report_.buildings) {
      table_.heading(Fmt("Building# %d", building));
      for (int group = 0; group < report_.groups(); ++group) addGroup(building, group);
    }
    addUnknownGroups();
    table_.heading("Adults");
    for (const auto& [group, meals] : summary_.adults) add(groupName(group), meals);
    table_.gap();
    table_.heading("Other - Cash Accounts");
    for (const auto& block : summary_.blocks)
      if (Line line = block.front(); line.account.isCash()) add(cashName(line.account), line.figures.meals);
    if (summary_.undefinedGroup) {
      table_.rule(ReportRule::Double);
      table_.line(undefinedGroupText);
    }
    return std::move(table_);
  }

 private:
  static std::vector<TableText::Column> heads() {
    std::vector<TableText::Column> heads{{"By Building:", 16, Align::Left}, {"Grade", 24, Align::Right}};
    appendMealHeads(heads, 8);
    return heads;
  }

  std::string groupName(int group) const {
    if (group >= report_.groups()) return unknownGroup;
    return Fmt("Grades %d-%d", report_.prices.PricingGroups[group].FromGrade,
               report_.prices.PricingGroups[group].ToGrade);
  }

  void add(std::string label, const MealFigures& meals, Face face = Plain) {
    if (!meals.any()) return;
    std::vector<ReportCell> cells{{""}, {std::move(label), face}};
    for (std::size_t n = 0; n < meals.values.size(); ++n) cells.push_back({mealText(meals, n, Zero::Blank), face});
    table_.addCells(std::move(cells));
  }

  void addGroup(std::int32_t building, int group) {
    MealFigures sums;
    const auto end = summary_.students.lower_bound({building, group + 1, 0});
    for (auto cell = summary_.students.lower_bound({building, group, 0}); cell != end; ++cell) {
      add(std::to_string(std::get<2>(cell->first)), cell->second);
      sums += cell->second;
    }
    if (!sums.any()) return;
    table_.rule();
    add(groupName(group), sums, Bold);
    table_.gap();
  }

  void addUnknownGroups() {
    std::pair<std::int32_t, int> last{-1, -1};
    for (const auto& [key, meals] : summary_.students) {
      const auto [building, group, grade] = key;
      if (group < report_.groups() || !meals.any() || last == std::pair(building, group)) continue;
      if (building != last.first) table_.heading(Fmt("Unknown Price Group - Building# %d", building));
      last = {building, group};
      addGroup(building, group);
    }
  }

  const LunchSummary& summary_;
  const LunchReport& report_;
  Report table_;
};
}  // namespace
}  // namespace foodservice

using namespace foodservice;

void RunLunchSummary(const LunchReport& report) {
  const bool paymentsOnly = report.include.front();
  const std::optional<LunchSummary> summary =
      LunchSummary::load({report.start, report.end, paymentsOnly, report.groups()});
  if (!summary) return;
  if (summary->undefinedGroup) WarningBox(undefinedGroupText);
  if (summary->moreUsers && paymentsOnly) WarningBox("More than 20 POS users.  Please call QEL.");
  const ReportDescription description{
      .name = reportName, .titles = {report.rangeText() + (paymentsOnly ? "       For Payments Only." : "")}};
  Report pages = accountList(*summary, paymentsOnly, description);
  pages.append(paymentsOnly ? paymentsByUser(*summary, description) : ByBuilding(*summary, report, description).make());
  pages.preview();
}

void LaunchLunchSummaryReport() {
  if (!OpenFoodService() || !MayReportOnAccounts("the Summary report")) return;
  std::optional<LunchReport> report = LunchReport::begin();
  if (report && LunchOptionsDialog({.form = 308, .start = 1101, .end = 1102, .checkBoxes = 1}, *report))
    RunLunchSummary(*report);
}
