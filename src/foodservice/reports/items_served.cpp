#include "foodservice/reports/items_served.h"

#include <algorithm>

#include "foodservice/lunch_ledger.h"
#include "platform/days.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace {
enum class Measure { Units, Value };

struct Sold {
  std::int64_t units = 0, cents = 0;  // cents: what the buyers paid

  void add(const LunchRow& row) { *this += {1, -row.amount}; }
  Sold& operator+=(const Sold& more) {
    units += more.units;
    cents += more.cents;
    return *this;
  }
  std::string text(Measure measure) const {
    if (measure == Measure::Units) return units ? std::to_string(units) : ".";
    return cents ? moneyText(cents) : ".";
  }
  std::string totalText(Measure measure) const {
    return (measure == Measure::Value && cents ? "$ " : "") + text(measure);
  }
};
const char* nameOf(Measure measure) { return measure == Measure::Units ? "Units" : "Value"; }

// The sales that a report counts.
class Sales {
 public:
  struct Buyer {
    std::string name;
    std::vector<const LunchRow*> rows;
  };

  static std::optional<Sales> load(const LunchReport& report) {
    const bool takesLong = report.end - report.start > 7 * SecondsPerDay;
    const Progress progress("Reading the sales...", takesLong ? 1 : 0);
    std::optional<LunchLedger> ledger =
        LunchLedger::load(LunchLedger::Students | LunchLedger::Cash, report.start, report.end);
    if (!ledger) return {};
    std::optional<Sales> sales(std::in_place);
    sales->ledger_ = std::move(*ledger);
    sales->choose(report);
    return sales;
  }

  std::vector<Buyer> buyers;  // students by name, then the cash accounts

 private:
  void choose(const LunchReport& report) {
    // Adults and cash accounts have no grade: they count by the sale's group, and only if all its grades are chosen.
    const auto take = [&](AccountKey account, bool byGroup) {
      if (byGroup && !report.isWholePricingGroupRange()) return;
      for (const LunchRow& row : ledger_.of(account))
        if (!row.deleted && report.inRange(row.date) && (!byGroup || ItemInPricingGroup(row, report.group)))
          buyers.back().rows.push_back(&row);
    };
    std::vector<int> students = StudentsWithAccounts();
    std::ranges::sort(students, CompareStudents_Name);
    for (const int recordNumber : students) {
      const StudentSummaryRecord& student = MemoryList[recordNumber];
      const bool adult = student.Grade == AdultGrade;
      if (!report.takesBuilding(student.DbBuildingNumber)) continue;
      if (!adult && !report.holds(student)) continue;
      buyers.push_back({FormatStudentName_Full(student), {}});
      take(studentAccount(student), adult);
    }
    if (!report.takesCashAccounts()) return;
    for (const AccountKey account : OpenCashAccounts()) {
      if (buyers.empty() || buyers.back().name != CashAccountName(account))
        buyers.push_back({CashAccountName(account), {}});
      take(account, true);
    }
  }

  LunchLedger ledger_;
};

ReportDescription describe(const char* name, const LunchReport& report, std::string title, bool withGrades) {
  return {.name = name,
          .titles = {ReportLine{{report.rangeText()},
                                {std::move(title), 30},
                                {withGrades ? report.gradesText() : "", 72},
                                {report.buildingText(), 0, Align::Right}}},
          .none = "Nothing was sold on these days."};
}

void noteLeftOut(Report& table, const LunchReport& report) {
  if (report.isWholePricingGroupRange()) return;
  table.gap();
  table.line(PartOfPricingGroupNote);
}

// Appends the table to those before it.
void goOnWith(std::optional<Report>& whole, Report&& table) {
  if (whole)
    whole->append(std::move(table));
  else
    whole.emplace(std::move(table));
}

// Meals Served

struct MealColumn {
  const char *title, *group;
  std::vector<int> codes;
};
struct MealSection {
  const char* title;
  std::vector<MealColumn> columns;
  bool byPrice;  // the first three columns tell who is free or reduced
};
// In the order of the dialog's check boxes.
const MealSection mealSections[] = {{"Breakfast Meals Served (%s) - %s",
                                     {{"Paid", "Student", {100}},
                                      {"Reduced", "Student", {101}},
                                      {"Free", "Student", {102}},
                                      {"Adult\nPaid", "", {104}}},
                                     true},
                                    {"Lunch Meals Served (%s) - %s",
                                     {{"Paid", "Student", {200}},
                                      {"Reduced", "Student", {201}},
                                      {"Free", "Student", {202}},
                                      {"Adult\nPaid", "", {204}},
                                      {"Student\nSecond", "", {SecondLunchCode}},
                                      {"Program\nLunch", "", {ProgramLunchCode}}},
                                     true},
                                    {"Extra Milks Served (%s) - %s",
                                     {{"Student", "Breakfast", {103}},
                                      {"Adult", "Breakfast", {105}},
                                      {"Subtotal", "Breakfast", {103, 105}},
                                      {"Student", "Lunch", {203}},
                                      {"Adult", "Lunch", {205}},
                                      {"Subtotal", "Lunch", {203, 205}}},
                                     false}};

MealSection withoutPrices(MealSection section) {
  if (!section.byPrice) return section;
  auto& columns = section.columns;
  columns[0] = {"F/R/P", "Student", {columns[0].codes[0], columns[1].codes[0], columns[2].codes[0]}};
  columns.erase(columns.begin() + 1, columns.begin() + 3);
  return section;
}

struct MealTally {
  std::array<Sold, 6> columns;
  Sold total;

  void add(const MealSection& section, const LunchRow& row) {
    for (std::size_t n = 0; n < section.columns.size(); ++n)
      if (std::ranges::count(section.columns[n].codes, row.type)) columns[n].add(row);
    total.add(row);
  }
  std::vector<ReportCell> cells(const MealSection& section, Measure measure, std::string first, Face face) const {
    std::vector<ReportCell> made{{std::move(first), face}};
    for (std::size_t n = 0; n < section.columns.size(); ++n) made.push_back({columns[n].text(measure), face});
    return made;
  }
};
struct MealDay {
  MealTally all;
  std::vector<std::pair<const Sales::Buyer*, MealTally>> buyers;
};

enum class Extent { Summary, Detail };

std::map<Seconds1904, MealDay> countMeals(const Sales& sales, const MealSection& section, Extent extent,
                                          MealTally& totals) {
  std::vector<int> codes;
  for (const MealColumn& column : section.columns) codes.insert(codes.end(), column.codes.begin(), column.codes.end());
  std::map<Seconds1904, MealDay> days;
  for (const Sales::Buyer& buyer : sales.buyers)
    for (const LunchRow* row : buyer.rows) {
      if (!std::ranges::count(codes, row->type)) continue;
      MealDay& day = days[Day_Start(row->date)];
      day.all.add(section, *row);
      totals.add(section, *row);
      if (extent == Extent::Summary) continue;
      if (day.buyers.empty() || day.buyers.back().first != &buyer) day.buyers.push_back({&buyer, {}});
      day.buyers.back().second.add(section, *row);
    }
  return days;
}

Report mealTable(const LunchReport& report, const Sales& sales, const MealSection& section, Extent extent,
                 Measure measure) {
  const bool detail = extent == Extent::Detail;
  std::vector<TableText::Column> heads{{"Date", 11, Align::Left}};
  for (const MealColumn& column : section.columns) heads.push_back({column.title, 8, Align::Right, column.group});
  heads.push_back({"Total", 10, Align::Right});
  if (detail) heads.push_back({"", 0, Align::Left});
  const std::string title = Fmt(section.title, detail ? "Detail" : "Summary", nameOf(measure));
  Report table(describe("Meals Served Report", report, title, report.groups() > 1), heads);

  MealTally totals;
  const std::map<Seconds1904, MealDay> days = countMeals(sales, section, extent, totals);
  if (!detail || days.empty()) table.newPage();
  for (const auto& [date, day] : days) {
    if (detail) table.newPage();
    const Face face = detail ? Bold : Plain;
    std::vector<ReportCell> cells = day.all.cells(section, measure, Date_ToText(date), face);
    cells.push_back({day.all.total.text(measure), face});
    table.addCells(std::move(cells));
    for (const auto& [buyer, tally] : day.buyers) {
      cells = tally.cells(section, measure, "", Plain);
      cells.insert(cells.end(), {{""}, {buyer->name}});
      table.addCells(std::move(cells));
    }
  }
  if (!detail && !days.empty()) {
    std::vector<ReportCell> cells = totals.cells(section, measure, "Totals", Bold);
    cells.push_back({totals.total.totalText(measure), Bold});
    table.rule(ReportRule::Black);
    table.addCells(std::move(cells));
  }
  noteLeftOut(table, report);
  return table;
}

// A La Carte Items Served

constexpr std::size_t columnsOfPage = 9;

struct ItemColumn {
  std::string title;
  enum { Day, Total, OfStatus } kind;
  std::map<int, Sold> items = {};  // by code
};

bool isAlaCarte(int code) {
  const std::optional<SoldItem> item = soldItem(code);
  return item && (item->kind == SoldItem::AlaCarte || item->kind == SoldItem::Miscellaneous);
}

std::vector<ItemColumn> countItems(const Sales& sales) {
  std::map<Seconds1904, std::map<int, Sold>> days;
  ItemColumn total{"Total", ItemColumn::Total}, free{"Free", ItemColumn::OfStatus},
      reduced{"Reduced", ItemColumn::OfStatus};
  for (const Sales::Buyer& buyer : sales.buyers)
    for (const LunchRow* row : buyer.rows) {
      if (!isAlaCarte(row->type)) continue;
      days[Day_Start(row->date)][row->type].add(*row);
      total.items[row->type].add(*row);
      if (row->status == 'F') free.items[row->type].add(*row);
      if (row->status == 'R') reduced.items[row->type].add(*row);
    }
  std::vector<ItemColumn> columns;
  for (auto& [date, items] : days) {
    const DateTimeFields day = Date_SecondsToRecord(date);
    columns.push_back({Fmt("%d/%d", day.month, day.day), ItemColumn::Day, std::move(items)});
  }
  columns.insert(columns.end(), {total, free, reduced});
  return columns;
}

Report itemTable(const LunchReport& report, std::span<const ItemColumn> columns, MealTime time, Measure measure) {
  std::vector<TableText::Column> heads{{time == Breakfast ? "Breakfast Item" : "Lunch Item", 22, Align::Left}};
  for (const ItemColumn& column : columns)
    heads.push_back({column.title, 7, Align::Right, column.kind == ItemColumn::Day ? "Dates" : ""});
  Report table(
      describe("A La Carte Items Served Report", report, Fmt("A La Carte Items Served - %s", nameOf(measure)), true),
      heads);
  if (time == Breakfast) table.newPage();
  std::vector<Sold> sums(columns.size());
  for (int code = alaCarteCode(time, -1); code < alaCarteCode(time, AlaCarteItems); ++code) {
    const std::string name = Str_Trim(GetLunchItemName(code, report.group, report.prices));
    const bool sold =
        std::ranges::any_of(columns, [&](const ItemColumn& column) { return column.items.contains(code); });
    if (!isAlaCarte(code) || (name.empty() && !sold)) continue;
    std::vector<ReportCell> cells{{name.empty() ? "...." : name}};
    for (std::size_t n = 0; n < columns.size(); ++n) {
      const auto found = columns[n].items.find(code);
      const Sold sold = found == columns[n].items.end() ? Sold() : found->second;
      cells.push_back({sold.text(measure)});
      sums[n] += sold;
    }
    table.addCells(std::move(cells));
  }
  std::vector<ReportCell> cells{{time == Breakfast ? "Total Breakfast Items" : "Total Lunch Items", Bold}};
  for (std::size_t n = 0; n < columns.size() && columns[n].kind != ItemColumn::OfStatus; ++n)
    cells.push_back({columns[n].kind == ItemColumn::Total ? sums[n].totalText(measure) : sums[n].text(measure), Bold});
  table.rule(ReportRule::Black);
  table.addCells(std::move(cells));
  if (time == Breakfast)
    table.gap(2);
  else
    noteLeftOut(table, report);
  return table;
}

// The dialog

constexpr ItemId includeBox = 2503;

LunchOptionsForm servedForm(std::string_view title) {
  return {.form = 309,
          .start = 1103,
          .end = 1104,
          .building = 2702,
          .group = 2703,
          .fromGrade = 1101,
          .toGrade = 1102,
          .note = 2504,
          .offersCashAccounts = true,
          .title = title};
}

bool includesSomething(LunchReportOptions& options) {
  if (std::ranges::count(options.include, true)) return true;
  WarningBox("Please select the appropriate Breakfast, Lunch, and/or Extra Milk checkbox(es).");
  return false;
}

void askAndRun(const LunchOptionsForm& form, void (*run)(const LunchReport&)) {
  std::optional<LunchReport> report = OpenFoodService() ? LunchReport::begin() : std::nullopt;
  if (!report) return;
  std::ranges::copy(Preferences.MealsServedInclude, report->include.begin());
  while (LunchOptionsDialog(form, *report)) {
    run(*report);
    std::ranges::copy(report->include, Preferences.MealsServedInclude.begin());
    if (report->groups() <= 1) return;  // otherwise the next group can be printed
  }
}
}  // namespace

void RunMealsServedReport(const LunchReport& report) {
  const std::optional<Sales> sales = Sales::load(report);
  if (!sales) return;
  std::optional<Report> whole;
  for (std::size_t n = 0; n < std::size(mealSections); ++n) {
    const MealSection& section = mealSections[n];
    const bool summary = report.include[n], detail = report.include[n + std::size(mealSections)];
    if (summary) goOnWith(whole, mealTable(report, *sales, section, Extent::Summary, Measure::Units));
    if (detail)
      goOnWith(whole, mealTable(report, *sales, MayRead(Right::Sensitive) ? section : withoutPrices(section),
                                Extent::Detail, Measure::Units));
    if (summary) goOnWith(whole, mealTable(report, *sales, section, Extent::Summary, Measure::Value));
  }
  if (whole) whole->preview();
}

void RunAlaCarteItemsServed(const LunchReport& report) {
  const std::optional<Sales> sales = Sales::load(report);
  if (!sales) return;
  const std::vector<ItemColumn> columns = countItems(*sales);
  std::optional<Report> whole;
  for (const Measure measure : {Measure::Units, Measure::Value})
    for (std::size_t first = 0; first < columns.size(); first += columnsOfPage)
      for (const MealTime time : {Breakfast, LunchTime})
        goOnWith(whole,
                 itemTable(report, std::span(columns).subspan(first, std::min(columnsOfPage, columns.size() - first)),
                           time, measure));
  whole->preview();
}

void LaunchMealsServedReport() {
  LunchOptionsForm form = servedForm("Meals Served");
  form.checkBoxes = 6;
  form.complete = includesSomething;
  askAndRun(form, RunMealsServedReport);
}

void LaunchAlaCarteItemsServedReport() {
  LunchOptionsForm form = servedForm("A La Carte Items Served");
  form.more = [] {
    DlgItem_Hide(includeBox);
    return std::vector<Field<LunchReportOptions>>();
  };
  askAndRun(form, RunAlaCarteItemsServed);
}
