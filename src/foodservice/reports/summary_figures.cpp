#include "foodservice/reports/summary_figures.h"

#include <algorithm>

#include "platform/progress.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/lunch_records.h"

namespace foodservice {
bool MealFigures::add(const LunchRow& row) {
  const std::optional<SoldItem> item = soldItem(row.type);
  if (!item || (item->kind == SoldItem::Meal && item->slot >= MealsWithRole)) return false;
  const auto ofTime = std::span(values).subspan(item->time * std::size_t{OfMealTime});
  if (item->kind == SoldItem::AlaCarte || item->kind == SoldItem::Miscellaneous)
    ofTime[AlaCarteCents] -= row.amount;
  else if (item->kind == SoldItem::Meal && (item->slot == StudentMilk || item->slot == AdultMilk))
    ++ofTime[Milks];
  else
    ++ofTime[Meals];
  return true;
}

MealFigures& MealFigures::operator+=(const MealFigures& more) {
  std::ranges::transform(values, more.values, values.begin(), std::plus());
  return *this;
}

bool MealFigures::any() const { return std::ranges::max(values) > 0; }

namespace {
using Block = std::vector<SummaryLine>;

bool byName(const SummaryLine& a, const SummaryLine& b) {
  const int byLastName = Str_CompareNoCase(a.lastName, b.lastName);
  return (byLastName ? byLastName : Str_CompareNoCase(a.firstName, b.firstName)) < 0;
}
void sortByName(std::vector<Block>& blocks) {
  std::ranges::stable_sort(blocks, byName, [](const Block& block) -> const SummaryLine& { return block.front(); });
}

class Analysis {
 public:
  Analysis(const LunchSummary::Options& options, const LunchLedger& ledger, LoadedContacts& contacts)
      : options_(options), ledger_(ledger), contacts_(contacts) {}

  LunchSummary run(const std::vector<StudentLunchRecord>& records) && {
    std::vector<Block> named, cash, unattached;
    std::map<std::uint32_t, Block> families;
    for (const int recordNumber : StudentsWithAccounts()) {
      SummaryLine line = studentLine(MemoryList[recordNumber], records[recordNumber]);
      const std::uint32_t famRefNum = LunchContactOf(contacts_.student(line.account.ref));
      line.inFamily = famRefNum && contacts_.contact(famRefNum);
      Block& block = line.inFamily ? families[famRefNum] : named.emplace_back();
      block.push_back(std::move(line));
    }
    for (const AccountKey account : OpenCashAccounts()) cash.push_back({{account, "", "", figuresOf(account)}});
    for (auto& [famRefNum, members] : families) {
      std::ranges::stable_sort(members, byName);
      std::ranges::stable_sort(members, std::greater(),
                               [](auto& line) { return GradeCodeK12Value(line.student->Grade); });
      members.insert(members.begin(), familyLine(famRefNum));
      named.push_back(std::move(members));
    }
    for (const std::uint32_t famRefNum : ledger_.families()) {
      if (families.contains(famRefNum)) continue;
      if (SummaryLine line = familyLine(famRefNum); line.figures.active || line.figures.ending)
        unattached.push_back({std::move(line)});
    }
    sortByName(unattached);
    sortByName(named);
    for (std::vector<Block>* part : {&unattached, &cash, &named})
      for (Block& block : *part) list(std::move(block));
    return std::move(summary_);
  }

 private:
  bool inRange(const LunchRow& row) const { return row.date >= options_.start && row.date <= options_.end; }

  AccountFigures figuresOf(AccountKey account) {
    AccountFigures figures;
    int checks = 0;
    for (const LunchRow& row : ledger_.of(account)) {
      if (row.deleted || row.date > options_.end) continue;
      const std::int64_t money = balanceOf({&row, 1});
      figures.ending += money;
      if (!inRange(row)) {
        figures.beginning += money;
        continue;
      }
      figures.active = true;
      if (figures.meals.add(row)) figures.cost -= money;
      if (row.type == LunchTransType::Transfer) figures.transfers += money;
      if (row.type != LunchTransType::Deposit) continue;
      figures.payments += money;
      creditUser(row);
      if (row.status == PaidByCheck && !account.isCash()) figures.check = ++checks > 1 ? "Mult" : Str_Trim(row.check);
    }
    return figures;
  }

  void creditUser(const LunchRow& deposit) {
    auto& users = summary_.paymentsByUser;
    const auto user =
        std::ranges::find_if(users, [&](const auto& each) { return each.first == deposit.location.view(); });
    if (user != users.end())
      user->second += deposit.amount;
    else if (users.size() < LunchSummary::MostUsers)
      users.emplace_back(deposit.location.str(), deposit.amount);
    else
      summary_.moreUsers = true;
  }

  SummaryLine studentLine(const StudentSummaryRecord& student, const StudentLunchRecord& record) {
    const int grade = GradeCodeK12Value(student.Grade);
    for (const LunchRow& row : ledger_.of(student)) {
      if (row.deleted) continue;
      if (row.priceGroup >= options_.groups) summary_.undefinedGroup = true;
      if (!inRange(row) || !IsPurchaseTransaction(row.type)) continue;
      if (row.status == 'A')
        summary_.adults[std::min<int>(row.priceGroup, options_.groups)].add(row);
      else
        summary_.students[{student.DbBuildingNumber, row.priceGroup, grade}].add(row);
    }
    const AccountKey account = studentAccount(student);
    return {account,
            student.LastName.str(),
            student.FirstName.str(),
            figuresOf(account),
            &student,
            student.Grade == AdultGrade || record.LunchStatus == 'A'};
  }

  SummaryLine familyLine(std::uint32_t famRefNum) {
    const ContactRecord* contact = contacts_.contact(famRefNum);
    return {familyAccount(famRefNum), contact ? contact->LastName.str() : "Unknown family lunch account",
            contact ? contact->FirstName.str() : "", figuresOf(familyAccount(famRefNum))};
  }

  void list(Block block) {
    if (options_.paymentsOnly) std::erase_if(block, [](const SummaryLine& line) { return line.figures.payments == 0; });
    for (const SummaryLine& line : block) {
      for (const auto sum : {&AccountFigures::beginning, &AccountFigures::cost, &AccountFigures::payments,
                             &AccountFigures::transfers, &AccountFigures::ending})
        summary_.totals.*sum += line.figures.*sum;
      summary_.totals.meals += line.figures.meals;
    }
    if (!block.empty()) summary_.blocks.push_back(std::move(block));
  }

  const LunchSummary::Options& options_;
  const LunchLedger& ledger_;
  LoadedContacts& contacts_;
  LunchSummary summary_;
};
}  // namespace

std::optional<LunchSummary> LunchSummary::load(const Options& options) {
  Progress progress("Summary report: analyzing data...", 3);
  const OneMoment together;
  std::vector<StudentLunchRecord> records;
  if (!ReadStudentLunchRecords(records)) return {};
  SqlErrorList e;
  std::optional<LoadedContacts> contacts = LoadedContacts::load(e);
  if (!contacts) {
    DisplaySqlError("Error reading the contacts.", e);
    return {};
  }
  progress.Set(1);
  const std::optional<LunchLedger> ledger = LunchLedger::load();
  if (!ledger) return {};
  progress.Set(2, "Sorting...");
  return Analysis(options, *ledger, *contacts).run(records);
}
}  // namespace foodservice
