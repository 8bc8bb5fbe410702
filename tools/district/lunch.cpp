// A year of lunches: what the cash register sold, and the money that families sent.
#include <memory>
#include <ranges>

#include "sample.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_MealPrices.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_SysInfo.h"
#include "students/records/district_defaults.h"

namespace {
// Meals by status: paying, reduced, free; then milk, an adult's meal and milk.
constexpr int prices[2][2][6] = {
    {{140, 30, 0, 45, 200, 45}, {255, 40, 0, 45, 370, 45}},   // breakfast and lunch to grade 5
    {{150, 30, 0, 45, 200, 45}, {275, 40, 0, 45, 370, 45}}};  // from grade 6
constexpr const char* meals[2][6] = {
    {"Student Breakfast", "Reduced Breakfast", "Free Breakfast", "Breakfast Milk", "Adult Breakfast", "Adult Milk"},
    {"Student Lunch", "Reduced Lunch", "Free Lunch", "Extra Milk", "Adult Lunch", "Adult Milk"}};
// What the federal government repays for a breakfast and a lunch, in 1/10000 dollar.
constexpr int repaid[2][3] = {{3'000, 14'500, 17'500}, {3'700, 29'100, 33'100}};
struct Item {
  const char* name;
  int cents;
};
constexpr Item items[] = {{"Pizza Slice", 175}, {"Cookie", 60},    {"Chips", 85},
                          {"Water", 100},       {"Fruit Cup", 75}, {"Sandwich", 225}};
constexpr Item breakfastItems[] = {{"Juice", 65}, {"Muffin", 90}, {"Yogurt", 80}};
constexpr int lowBalance = 500;
constexpr int firstItem = 2;  // the two before it are second and program lunches

std::unique_ptr<MealPricesRecord> priceList() {
  auto list = std::make_unique<MealPricesRecord>();
  list->PricingGroups = {{0, 5, "K", "5"}, {6, 12, "6", "12"}};
  for (std::size_t group = 0; group < 2; ++group) {
    for (std::size_t time = 0; time < 2; ++time)
      for (std::size_t meal = 0; meal < 6; ++meal)
        list->Meals[group][time][meal] = {meals[time][meal], prices[group][time][meal], time && meal < 3 ? 1'250 : 0,
                                          meal < 3 ? repaid[time][meal] : 0};
    list->AlaCarte[group][1][0] = {"Student Second Lunch", 340};
    list->AlaCarte[group][1][1] = {"Program Lunch", 255};
    for (std::size_t n = 0; n < std::size(items); ++n)
      list->AlaCarte[group][1][firstItem + n] = {items[n].name, items[n].cents};
    for (std::size_t n = 0; n < std::size(breakfastItems); ++n)
      list->AlaCarte[group][0][n] = {breakfastItems[n].name, breakfastItems[n].cents};
  }
  return list;
}

// Days without school, by building. 1: no school in the morning; 3: none all day.
using SpecialDays = std::map<std::int32_t, SpecialDaysGrid>;
bool eats(const SpecialDaysGrid& days, int day, int gradeColumn, int time) {
  const int code = days[static_cast<std::size_t>(day)][static_cast<std::size_t>(gradeColumn)];
  return code != 3 && (time || code != 1);
}

struct Account {
  const StudentsRow& student;
  std::uint32_t family;  // whose account pays; 0: none
  StudentLunchRecord record{};
  std::vector<LunchRow>& rows;

  void add(LunchRow row) {
    row.stuRef = student.StuRefNum;
    record.Balance += row.amount;
    rows.push_back(std::move(row));
  }
};

class Lunches {
 public:
  Lunches(Sample& sample, SpecialDays& specialDays)
      : sample_(sample), random_(sample.random), specialDays_(specialDays) {}

  bool write() {
    for (std::size_t n = 1; n < sample_.students.size(); ++n) {
      year(n);
      if (rows_.size() > 100'000 && !flush()) return false;
    }
    return flush() && SqlSucceeded(SqlSaveAll_StudentLunch(sample_.errors, records_)) &&
           SqlSucceeded(SqlSaveRows_ContactLunchTrans(sample_.errors, familyRows_));
  }

 private:
  bool flush() {
    const bool written = SqlSucceeded(SqlSaveRows_StudentLunchTrans(sample_.errors, rows_));
    rows_.clear();
    return written;
  }

  void year(std::size_t n) {
    const StudentsRow& s = sample_.students[n];
    const Stay stay = sample_.stays[n];
    Account account{s, 0, {}, rows_};
    for (const ContactSlot& link : sample_.contacts[n].Slots)
      if (link.RecordType == 7) account.family = link.FamRefNum;
    const char* letters = sample_.order.state == Minnesota ? "PRF" : "PFR";  // the states number them differently
    account.record.LunchStatus = letters[s.MN_EconomicIndicator];
    account.record.NoCharges = random_.percent(4);
    start(account, stay.first);
    const char status = account.record.LunchStatus;
    const int hungry = random_.percent(12) ? 4 : random_.from(40, 95);  // some bring their lunch
    const int early = status == 'P' ? 3 : 35, least = status == 'F' ? 0 : 300;
    const SpecialDaysGrid& special = specialDays_[s.BuildingNumber];
    const int column = GradeLevelIndex({.Grade = s.Grade, .KindergartenGroup = s.KindergartenGroup});
    for (int day = stay.first; day <= stay.last; ++day) {
      if (account.record.Balance < least && random_.percent(45)) pay(account, day);
      if (random_.percent(early) && eats(special, day, column, 0)) buy(account, day, 0);
      if (random_.percent(hungry) && eats(special, day, column, 1)) buy(account, day, 1);
    }
    records_[s.StuRefNum] = account.record;
  }

  void start(Account& account, int day) {
    const Seconds1904 first = sample_.days[static_cast<std::size_t>(day)];
    const char status = account.record.LunchStatus;
    if (status != 'P') {
      account.add({.date = first, .type = static_cast<std::int16_t>(status == 'F' ? 4 : 5), .location = "Office"});
      account.add({.date = first, .type = 2, .status = status, .location = "Office"});
    }
    if (account.student.Grade > 0 && random_.percent(70))
      account.add({.date = first, .amount = random_.from(-12, 90) * 25, .status = 'I', .location = "Office"});
  }

  void pay(Account& account, int day) {
    static constexpr int amounts[] = {5'000, 2'500, 10'000, 2'000, 4'000};
    const LunchRow money{
        .date = Sample_Time(sample_, day, 7, 9), .amount = random_.commonOf(amounts), .location = "Office"};
    account.add(account.family ? transfer(account, money) : deposit(money));
  }

  LunchRow deposit(LunchRow money) {
    money.status = random_.percent(70) ? 'K' : 'C';
    if (money.status == 'K') money.check = Fmt("%d", random_.from(1'001, 9'800));
    return money;
  }

  LunchRow transfer(const Account& account, LunchRow money) {
    std::int32_t& balance = families_[account.family];
    LunchRow side = money;
    side.famRef = account.family;
    if (balance < money.amount) {
      side.amount = 15'000;
      balance += side.amount;
      familyRows_.push_back(deposit(side));
    }
    balance -= money.amount;
    money.type = side.type = 1;
    side.amount = -money.amount;
    side.stuRef = account.student.StuRefNum;
    familyRows_.push_back(side);
    return money;
  }

  void buy(Account& account, int day, int time) {
    const std::size_t group = account.student.Grade > 5;
    const char status = account.record.LunchStatus;
    const int meal = status == 'F' ? 2 : status == 'R' ? 1 : 0;
    const Seconds1904 at = time ? Sample_Time(sample_, day, 11, 13) : Sample_Time(sample_, day, 7, 8);
    const auto sell = [&](int code, int cents) {
      account.add({.date = at,
                   .amount = -cents,
                   .type = static_cast<std::int16_t>(code),
                   .status = status,
                   .priceGroup = static_cast<std::uint8_t>(group),
                   .posProcessed = true,
                   .location = "Cafeteria"});
    };
    const int* cost = prices[group][time];
    sell((time + 1) * 100 + meal, cost[meal]);
    if (!time && account.record.Balance > 500 && random_.percent(20)) {
      const int item = random_.below(static_cast<int>(std::size(breakfastItems)));
      sell(121 + item, breakfastItems[item].cents);
    }
    if (time && random_.percent(5)) sell(203, cost[3]);
    if (time && account.record.Balance > 500 && random_.percent(group ? 10 : 3)) {
      const int item = random_.below(static_cast<int>(std::size(items)));
      sell(221 + firstItem + item, items[item].cents);
    }
  }

  Sample& sample_;
  Random& random_;
  SpecialDays& specialDays_;
  std::vector<LunchRow> rows_, familyRows_;
  std::unordered_map<std::uint32_t, std::int32_t> families_;  // their balances
  std::unordered_map<std::uint32_t, StudentLunchRecord> records_;
};

// Teachers, visitors and students who pay at the register.
bool cashSales(Sample& sample, const School& school, CashAccount account, const SpecialDaysGrid& special) {
  const bool adult = account == CashAccount::Adult;
  const std::uint8_t group = school.lowest > 5;
  const int meal = adult ? 4 : 0, cents = prices[group][1][meal];
  std::vector<LunchRow> rows;
  for (int day = 0; day < static_cast<int>(sample.days.size()); ++day)
    for (int n = adult ? sample.random.from(1, 4) : sample.random.below(3); n > 0; --n) {
      if (!adult && !eats(special, day, school.lowest + 6, 1)) continue;
      const LunchRow sale{.date = Sample_Time(sample, day, 11, 13),
                          .amount = -cents,
                          .type = static_cast<std::int16_t>(200 + meal),
                          .status = adult ? 'A' : 'P',
                          .priceGroup = group,
                          .posProcessed = true,
                          .location = "Cafeteria"};
      LunchRow paid = sale;
      paid.amount = cents;
      paid.type = 0;
      paid.status = 'C';
      rows.insert(rows.end(), {paid, sale});
    }
  return SqlSucceeded(SqlSaveRows_CashAccounts(sample.errors, rows, account));
}

bool addNoticeMessage(Sample& sample) {
  return SqlSucceeded(
      SqlUpdate_SysInfo_LunchNoticeMsg(sample.errors, "Please send money for your child's lunch account.\rThank you!"));
}
}  // namespace

static bool addLunch(Sample& sample) {
  AllOrNothing writing;
  if (!SqlSucceeded(SqlWriteAll_MealPrices(sample.errors, *priceList()))) return false;
  RegisterSysInfoTables(0, sample.order.year);
  if (!addNoticeMessage(sample) || !SqlUpdateLowBalanceLimit_SysInfo_AdminInfo(lowBalance)) return false;
  SpecialDays specialDays;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    RegisterSysInfoTables(school.number, sample.order.year);
    SpecialDaysGrid& special = specialDays[school.number];
    if (!SqlSucceeded(LoadAll_SysInfo_SpecialAtt(sample.errors, special)) ||
        !cashSales(sample, school, CashAccount::Adult, special) ||
        !cashSales(sample, school, CashAccount::Student, special) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_LunchCounts(sample.errors, {3, {"Hot Lunch", "Salad Bar", "Milk Only"}})) ||
        !addNoticeMessage(sample))
      return false;
  }
  return Lunches(sample, specialDays).write() && SqlSucceeded(writing.commit(sample.errors));
}

// One for each building, numbered after the students. The other steps do not know about them.
static bool addAdults(Sample& sample) {
  static constexpr const char* names[][2] = {{"Ruth", "Zimmer"}, {"Carol", "Yoder"}, {"Joan", "Wendt"}};
  std::vector<StudentsRow> adults;
  std::vector<LunchRow> rows;
  std::unordered_map<std::uint32_t, StudentLunchRecord> records;
  std::vector<StudentContactRef> contacts;
  for (const School& school : sample.schools | std::views::take(std::size(names))) {
    StudentsRow s;
    s.QELRecordNumber = static_cast<std::int32_t>(sample.students.size() + adults.size());
    if (!NewStudentRefNum(s.QELRecordNumber, s.StuRefNum)) return false;
    s.StudentID = 90'000 + school.number;
    s.FirstName = names[adults.size()][0];
    s.LastName = names[adults.size()][1];
    s.Gender = 'F';
    s.Grade = AdultGrade;
    s.AdultPriceGroupID = school.lowest > 5;
    s.IsInUse = s.IsMember = true;
    s.DbBuildingNumber = s.BuildingNumber = school.number;
    Account account{s, 0, {.LunchStatus = 'A'}, rows};
    const int cents = prices[s.AdultPriceGroupID][1][4];
    for (int day = 0; day < std::ssize(sample.days); day += sample.random.from(1, 4)) {
      if (account.record.Balance < cents)
        account.add({.date = Sample_Time(sample, day, 7, 9), .amount = 4'000, .status = 'C', .location = "Office"});
      account.add({.date = Sample_Time(sample, day, 11, 13),
                   .amount = -cents,
                   .type = 204,
                   .status = 'A',
                   .priceGroup = s.AdultPriceGroupID,
                   .posProcessed = true,
                   .location = "Cafeteria"});
    }
    records[s.StuRefNum] = account.record;
    contacts.push_back({.StuRefNum = s.StuRefNum});
    adults.push_back(s);
  }
  return SqlSucceeded(StudentsTable.insert(sample.errors, adults)) &&
         SqlSucceeded(SqlInsert_StudentContactRef(sample.errors, contacts)) &&
         SqlSucceeded(SqlSaveRows_StudentLunchTrans(sample.errors, rows)) &&
         SqlSucceeded(SqlSaveAll_StudentLunch(sample.errors, records));
}

const SampleStep step{"lunch", {"attendance"}, addLunch};
const SampleStep adultsStep{"lunch adults", {"lunch", "marss", "other states"}, addAdults};
