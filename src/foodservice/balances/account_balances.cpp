#include "foodservice/balances/account_balances.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/days.h"
#include "platform/progress.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/Sql_SysInfo.h"
#include "students/records/lunch_records.h"
#include "students/student_values.h"

namespace {
TableName::Switch districtSettings() {
  return {names::SysInfo_AdminInfo, names::SysInfo_AdminInfo.made(CurrentSchoolYear, 0)};
}
}  // namespace

std::optional<std::int32_t> ReadLowBalanceLimit() {
  const TableName::Switch district = districtSettings();
  std::int32_t cents = 0;
  return SqlFetchAll_Extra_SysInfo_AdminInfo(cents) ? std::optional(cents) : std::nullopt;
}

bool WriteLowBalanceLimit(std::int32_t cents) {
  const TableName::Switch district = districtSettings();
  return SqlUpdateLowBalanceLimit_SysInfo_AdminInfo(cents);
}

namespace foodservice {
bool byAccountName(const BalanceAccount& a, const BalanceAccount& b) {
  const auto namesOf = [](const BalanceAccount& account) {
    if (account.family) return std::pair(account.family->LastName.view(), account.family->FirstName.view());
    const StudentSummaryRecord& student = MemoryList[account.students.front()];
    return std::pair(student.LastName.view(), student.FirstName.view());
  };
  const int byLastName = Str_CompareNoCase(namesOf(a).first, namesOf(b).first);
  return (byLastName ? byLastName : Str_CompareNoCase(namesOf(a).second, namesOf(b).second)) < 0;
}

std::int64_t ProjectedLunchNeed(const LunchPurchases& purchases, int days, std::int32_t priceOfOneLunch) {
  constexpr int enoughToJudge = 10;
  if (purchases.spent <= 0) return 0;
  const Seconds1904 end = Day_End(Date_Now());
  const std::int64_t daysUsed = (end - std::min(purchases.earliest, end)) / SecondsPerDay + 1;
  const std::int64_t need = purchases.spent / daysUsed * days;
  return purchases.count < enoughToJudge && need < priceOfOneLunch ? 0 : need;
}

std::optional<AccountBalances> AccountBalances::load(const BalanceChoice& choice) {
  Progress progress("Reading the lunch accounts...", 2);
  const OneMoment together;
  AccountBalances balances;
  balances.choice_ = choice;
  if (!MemList_Follow() || !ReadMealPrices(balances.prices_) || !ReadStudentLunchRecords(balances.records_)) return {};
  SqlErrorList e;
  std::optional<LoadedContacts> contacts = LoadedContacts::load(e);
  progress.Set(1);
  std::vector<FamilyLunchAccount> families;
  if (!contacts || !SqlSucceeded(SqlFetchAll_ContactLunch(e, families)) ||
      (choice.selectBy <= BalanceChoice::Balances &&
       !SqlSucceeded(SqlSumPurchases_StudentLunchTrans(e, balances.purchases_)))) {
    DisplaySqlError("Error reading the lunch accounts.", e);
    return {};
  }
  balances.contacts_ = std::move(*contacts);
  for (const FamilyLunchAccount& family : families) balances.families_[family.FamRefNum] = family.Balance;
  return balances;
}

bool AccountBalances::isAdult(int student) const {
  return MemoryList[student].Grade == AdultGrade || record(student).LunchStatus == 'A';
}

std::int32_t AccountBalances::lowest() const { return std::min({0, choice_.minimum, choice_.reducedMinimum}); }

std::int64_t AccountBalances::wanted(int student) const {
  const StudentSummaryRecord& summary = MemoryList[student];
  const char status = isAdult(student) ? 'A' : record(student).LunchStatus;
  const auto purchases = purchases_.find(summary.StuRefNum);
  if (choice_.selectBy == BalanceChoice::Balances)
    return purchases == purchases_.end() || status == 'F' ? lowest()
           : status == 'R'                                ? choice_.reducedMinimum
                                                          : choice_.minimum;
  if (purchases == purchases_.end()) return 0;
  const int lunch = MealCodeForStatus(mealCode(LunchTime, PaidMeal), status);
  return ProjectedLunchNeed(purchases->second, choice_.days,
                            GetStatusMealPrice(lunch, GetPricingGroupIndex(summary, prices_), prices_));
}

bool AccountBalances::isChosen(const BalanceAccount& account, bool ofFamily) const {
  if (choice_.selectBy == BalanceChoice::AllAccounts) return true;
  const bool nonzero = choice_.selectBy == BalanceChoice::Nonzero;
  if (!ofFamily) return nonzero ? account.balance != 0 : account.balance < wanted(account.students.front());
  std::int64_t left = account.balance;  // plus the students' money, or minus what they lack
  for (const int student : account.students)
    left += nonzero ? record(student).Balance : std::min<std::int64_t>(record(student).Balance - wanted(student), 0);
  return nonzero ? left != 0 : left < (choice_.selectBy == BalanceChoice::Days ? 0 : lowest());
}

std::optional<std::vector<BalanceAccount>> AccountBalances::select(std::span<const int> students, bool unused) {
  std::vector<BalanceAccount> chosen;
  std::map<std::uint32_t, std::vector<int>> families;
  for (const auto& [famRefNum, balance] : families_)
    if (unused && balance && contacts_.contact(famRefNum)) families[famRefNum];
  for (const int student : students) {
    if (const std::uint32_t famRefNum = LunchContactOf(contacts_.student(StuRefNumOf(student))))
      families[famRefNum].push_back(student);
    else if (BalanceAccount own{nullptr, record(student).Balance, {student}}; isChosen(own, false))
      chosen.push_back(std::move(own));
  }
  for (auto& [famRefNum, members] : families) {
    std::ranges::sort(members, StudentListOrder);
    BalanceAccount shared{contacts_.contact(famRefNum), families_[famRefNum], std::move(members)};
    if (!isChosen(shared, true)) continue;
    if (!shared.family) {
      WarningBox(Fmt("The lunch contact of %s no longer exists.  Please choose another in Edit Student Data.",
                     FormatStudentName_LastFirst(MemoryList[shared.students.front()]).c_str()));
      return {};
    }
    chosen.push_back(std::move(shared));
  }
  std::ranges::stable_sort(chosen, byAccountName);
  return chosen;
}
}  // namespace foodservice
