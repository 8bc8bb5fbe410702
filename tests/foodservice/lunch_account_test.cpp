#include "foodservice/lunch_account.h"

#include <random>

#include "lunch_office.h"
#include "students/records/lunch_records.h"

using namespace LunchTransType;
using testing::ElementsAre;

namespace {
using Accounts = LunchOffice;

TEST(PricingGroups, TakeTheFirstThatFits) {
  const struct {
    std::vector<PricingGroup> groups;
    int grade, adultGroup, expected;
  } cases[] = {{{{0, 4}, {5, 8}, {9, 12}}, 5, 2, 1},  {{{0, 4}, {6, 12}}, 5, 0, 0},
               {{{0, 6}, {5, 12}}, 5, 0, 0},          {{{0, 4}, {5, 8}, {9, 12}}, 98, 2, 2},
               {{{0, 4}, {5, 8}, {9, 12}}, 98, 3, 0}, {{}, 7, 0, 0}};
  const auto prices = std::make_unique<MealPricesRecord>();
  for (const auto& c : cases) {
    prices->PricingGroups = c.groups;
    StudentSummaryRecord student = TestStudent(1, "Vang", c.grade);
    student.AdultPriceGroupID = static_cast<std::uint8_t>(c.adultGroup);
    EXPECT_EQ(GetPricingGroupIndex(student, *prices), c.expected) << c.grade;
  }
  prices->PricingGroups = {{3, 5}};
  EXPECT_EQ(GetPricingGroupGrades(0, *prices), (IntRange{0, 12}));
}

TEST(MealCodes, FollowTheStatus) {
  const std::pair<std::vector<std::int16_t>, std::array<int, 4>> cases[] = {
      {{100, 101, 102, 104}, {104, 102, 101, 100}}, {{103, 105}, {105, 103, 103, 103}}, {{106}, {106, 106, 106, 106}},
      {{200, 201, 202, 204}, {204, 202, 201, 200}}, {{203, 205}, {205, 203, 203, 203}}, {{221}, {221, 221, 221, 221}}};
  for (const auto& [codes, expected] : cases)
    for (const std::int16_t code : codes)
      for (int n = 0; n < 4; ++n) EXPECT_EQ(MealCodeForStatus(code, "AFRP"[n]), expected[n]) << code;
  for (const int code : {13, 99, 114, 119, 161, 199, 214, 261}) EXPECT_FALSE(soldItem(code)) << code;
}

TEST_F(Accounts, TheLockOfAllHoldsAStudentWithoutARecord) {
  TestStudent_Store(TestStudent(1, "Vang"));
  std::optional<AllOrNothing> locking(std::in_place);
  ASSERT_TRUE(LockAllStudentLunchRecords());
  Connection cashier;
  TestDatabase_Open(cashier);
  cashier.setLockWait(errors, 0);
  const std::string sale = "INSERT INTO " + SqlName(names::StudentLunch) + " (StuRefNum,Balance) VALUES (1,-2.60)";
  EXPECT_FALSE(SqlSucceeded(cashier.run(errors, sale)));
  locking.reset();
  EXPECT_TRUE(SqlSucceeded(cashier.run(errors, sale)));
}

TEST_F(Accounts, ANewStatusPricesTheMealsSinceThen) {
  enroll(TestStudent(1, "Vang"), 'P',
         {{.date = on(9, 1), .amount = 2000, .status = 'C'},
          {.date = on(9, 1), .type = StatusChange, .status = 'P'},
          {.date = on(9, 11) - 1, .amount = -260, .type = 200, .status = 'P'},
          {.date = on(9, 11), .amount = -260, .type = 200, .status = 'P'},
          {.date = on(9, 12), .amount = -45, .type = 203, .status = 'P'},
          {.date = on(9, 12), .amount = -125, .type = 223, .status = 'P'},
          {.date = on(9, 13), .amount = 260, .type = 200, .status = 'P'},
          {.date = on(9, 14), .amount = -260, .type = 200, .status = 'P', .deleted = true},
          {.date = on(9, 15), .type = StatusChange, .status = 'F'}});
  LunchAccount account = student(1);
  EXPECT_EQ(account.apply({'R', on(9, 11)}, *prices), 4);
  ASSERT_TRUE(saveAccounts(errors, {&account}));
  EXPECT_FALSE(saveAccounts(errors, {&account}));  // it would store the new row twice
  EXPECT_THAT(rowsOf(student(1)),
              ElementsAre("09/01/17 0 C 20.00", "09/01/17 2 P 0.00", "09/10/17 200 P -2.60", "09/11/17 2 R 0.00",
                          "09/11/17 201 R -0.40", "09/12/17 203 R -0.45", "09/12/17 223 R -1.25", "09/13/17 201 R 0.40",
                          "09/14/17 200 P -2.60 D", "09/15/17 2 F 0.00 D"));
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{'R', false, 1570}));
}

TEST_F(Accounts, AReturnedMealStaysACreditThroughAnyPrice) {
  enroll(TestStudent(1, "Vang"), 'P',
         {{.date = on(9, 11), .amount = -260, .type = 200},
          {.date = on(9, 12), .amount = 260, .type = 200},
          {.date = on(9, 13), .type = 202},
          {.date = on(9, 14), .type = 202, .check = GivenBack}});  // a free meal that was returned
  for (const char letter : {'F', 'P'}) {
    LunchAccount account = student(1);
    account.apply({letter, on(9, 11), false}, *prices);
    ASSERT_TRUE(saveAccounts(errors, {&account}));
    EXPECT_EQ(student(1).balance(), 0);
  }
  EXPECT_THAT(rowsOf(student(1)), ElementsAre("09/11/17 200 P -2.60", "09/12/17 200 P 2.60", "09/13/17 200 P -2.60",
                                              "09/14/17 200 P 2.60"));
}

// The office works on an account while the register keeps selling, and now and then a statement fails.
class BusyDay : public LunchOffice {
 protected:
  static constexpr int Students = 3;
  static constexpr std::uint32_t Family = 70;

  BusyDay() {
    std::vector<LunchRow> sides;
    TestStudent_Store(*TestStranger(TestStudent(1, "Vang")));  // without transfers
    for (std::uint32_t n = 1; n <= Students; ++n) {
      const LunchRow transfer{.stuRef = n, .date = on(9, 5), .amount = 1000, .type = Transfer};
      enroll(TestStudent(static_cast<int>(n), "Vang"), 'P', {transfer, transfer});  // two in the same second
      sides.insert(sides.end(), 2, {.stuRef = n, .date = on(9, 5), .amount = -1000, .type = Transfer});
    }
    addFamily(Family, "Vang", sides);
    TestDatabase_Open(pointOfSale);
  }

  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  Seconds1904 someDay() { return on(9, static_cast<std::int16_t>(5 + below(20))); }
  std::int64_t number(const std::string& query) {
    std::int64_t value = 0;
    EXPECT_TRUE(SqlSucceeded(SqlGetOneLong(errors, query, value, {}, pointOfSale))) << errors.message;
    return value;
  }

  // The row is added right away; the balance has to wait for the office's lock.
  void sell(int buyer) {
    const std::string sale = "INSERT INTO " + ownRows +
                             " (StuRefNum,TransactionDate,Amount,TransactionType,LunchStatus,IsBeenDeleted,PriceGroup,"
                             "RecordID,IsPOSBeenProcessed) VALUES (?,?,-260,200,'P',0,1,0,0)";
    ASSERT_TRUE(SqlSucceeded(pointOfSale.run(errors, sale, std::array{Arg(buyer), Arg_DateTime(someDay())})));
    ASSERT_TRUE(SqlSucceeded(pointOfSale.run(errors, "UPDATE " + ownRows + " SET IsPOSBeenProcessed=1")));
    owing.push_back(buyer);
    ++expectedRows;
  }
  void chargeSales() {
    for (const int buyer : std::exchange(owing, {}))
      ASSERT_TRUE(SqlSucceeded(pointOfSale.run(
          errors, "UPDATE " + records + " SET Balance=Balance-2.60 WHERE StuRefNum=?", std::array{Arg(buyer)})));
  }

  void change(LunchAccount& own, LunchAccount& shared) {
    const auto at = static_cast<std::size_t>(below(static_cast<int>(own.rows().size())));
    const LunchRow row = own.rows()[at];
    switch (below(4)) {
      case 0: return own.add({.date = someDay(), .amount = below(5000) - 1000, .status = PaidCash});
      case 1: return shared.add({.date = someDay(), .amount = below(5000), .status = PaidCash});
      case 2: own.apply({"PFRA"[below(4)], someDay()}, *prices); return;
    }
    own.setDeleted(at, !row.deleted);
    if (row.type != Transfer) return;
    const auto side = std::ranges::find_if(shared.rows(), [&](const LunchRow& other) {
      return other.stuRef == row.stuRef && other.deleted == row.deleted;
    });
    shared.setDeleted(static_cast<std::size_t>(side - shared.rows().begin()), !row.deleted);
  }

  void visit(int buyer) {
    AllOrNothing saving;
    ASSERT_TRUE(LockStudentLunchRecord(buyer));
    const LunchAccount ownBefore = student(buyer), sharedBefore = family(Family);
    LunchAccount own = ownBefore, shared = sharedBefore;
    for (int n = below(4); n >= 0; --n) change(own, shared);
    for (int n = 1 + below(2); n > 0; --n) sell(1 + below(Students));
    sqlFault = [left = below(25)](std::string_view) mutable { return left-- == 0; };
    const bool saved = saveAccounts(errors, {&own, &shared});
    sqlFault = nullptr;
    ++(saved ? saves : failures);
    saving.commit(errors);  // this would keep anything that a failure left behind
    if (saved)
      expectedRows += own.rows().size() - ownBefore.rows().size() + shared.rows().size() - sharedBefore.rows().size();
    const std::int64_t sold = 260 * std::ranges::count(owing, buyer);
    chargeSales();
    EXPECT_EQ(student(buyer).balance(), (saved ? own : ownBefore).balance() - sold);
    EXPECT_EQ(family(Family).balance(), (saved ? shared : sharedBefore).balance());
  }

  const std::string ownRows = SqlName(names::StudentLunchTransactions),
                    familyRows = SqlName(names::ContactLunchTransactions), records = SqlName(names::StudentLunch);
  Connection pointOfSale;
  std::mt19937 random;
  std::vector<int> owing;
  std::int64_t expectedRows = 4 * Students;
  int saves = 0, failures = 0;
};

TEST_F(BusyDay, EveryBalanceIsTheSumOfItsRowsAndNoRowIsLostOrDoubled) {
  for (const unsigned seed : {1, 2, 3}) {
    random.seed(seed);
    for (int step = 0; step < 40 && !HasFailure(); ++step) {
      SCOPED_TRACE(Fmt("seed %u, step %d", seed, step));
      visit(1 + below(Students));
      EXPECT_EQ(
          number("SELECT COUNT(*) FROM " + records + " l WHERE Balance*100<>(SELECT COALESCE(SUM(Amount),0) FROM " +
                 ownRows + " t WHERE t.StuRefNum=l.StuRefNum AND IsBeenDeleted=0)"),
          0);
      EXPECT_EQ(number("SELECT (SELECT COUNT(*) FROM " + ownRows + ")+(SELECT COUNT(*) FROM " + familyRows + ")"),
                expectedRows);
      const std::string transfers = " WHERE TransactionType=1 AND IsBeenDeleted=0";
      EXPECT_EQ(number("SELECT SUM(Amount) FROM " + ownRows + transfers),
                -number("SELECT SUM(Amount) FROM " + familyRows + transfers));
      EXPECT_EQ(number("SELECT COUNT(*) FROM " + ownRows + " WHERE TransactionType>=100 AND IsPOSBeenProcessed=0"), 0);
    }
  }
  EXPECT_GT(saves, 20);
  EXPECT_GT(failures, 20);
}
}  // namespace
