#include "../lunch_office.h"
#include "foodservice/balances/balance_sheet.h"
#include "foodservice/balances/notices.h"
#include "support/peer.h"

using namespace foodservice;

namespace {
class Balances : public LunchOffice {
 protected:
  Balances() : LunchOffice(TestDistrict::District) {
    for (const int building : {5, 12, 0}) {
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle, &names::SysInfo_Teachers,
                         &names::SysInfo_Rooms, &names::SysInfo_LunchNoticeMsg,
                         &names::SysInfo_RestrictCAESubmissionDate});
    }
  }

  // Bought this many lunches on 09/11 and has this much left.
  void eater(const StudentSummaryRecord& who, int lunches, int cents, char status = 'P') {
    std::vector<LunchRow> rows(lunches, {.date = on(9, 11), .amount = -260, .type = 200});
    rows.push_back({.date = on(9, 1), .amount = cents + 260 * lunches});
    enroll(who, status, rows);
  }
  void familyOfTwo(std::uint32_t famRefNum, const char* name, int cents) {
    addFamily(famRefNum, name, {{.date = on(9, 1), .amount = cents}});
    eater(TestStudent(static_cast<int>(famRefNum), name, 3), 1, 0);
    eater(TestStudent(static_cast<int>(famRefNum) + 1, name, 9), 1, 200);
    for (const std::uint32_t child : {famRefNum, famRefNum + 1}) link(child, {{famRefNum, LunchContactType}});
  }
  static std::string chosen(const BalanceChoice& choice) {
    AccountBalances balances = AccountBalances::load(choice).value();
    const std::vector<BalanceAccount> accounts = balances.select(StudentsWithAccounts()).value();
    std::string names;
    for (const BalanceAccount& account : accounts) Str_AppendTo(names, " ", MemoryList[account.students[0]].LastName);
    return names;
  }
};

TEST_F(Balances, AreLowByWhatWasSpentOrByAMinimum) {
  eater(TestStudent(1, "Short"), 10, 1299);
  eater(TestStudent(2, "Enough"), 10, 1300);
  eater(TestStudent(3, "Seldom"), 1, 0);
  eater(TestStudent(4, "Never"), 0, 0);
  eater(TestStudent(5, "Free"), 1, 0, 'F');
  eater(TestStudent(6, "Reduced"), 1, 100, 'R');
  familyOfTwo(10, "Low", 799);
  familyOfTwo(20, "Fine", 800);
  EXPECT_EQ(chosen({BalanceChoice::Days, 5}), "Free Reduced Short");  // Free, Reduced: 1.30 is more than one lunch
  EXPECT_EQ(chosen({BalanceChoice::Days, 0}), "");
  EXPECT_EQ(chosen({BalanceChoice::Balances, 0, 500, 100}), "Low Seldom");
  EXPECT_EQ(chosen({BalanceChoice::Nonzero}), "Enough Fine Low Reduced Short");
}

TEST_F(Balances, TheSheetCountsEveryCentOnce) {
  StudentSummaryRecord left = TestStudent(1, "Adams");
  left.IsMember = false;
  eater(left, 0, 13'107'201);
  eater(TestStudent(2, "Teacher", AdultGrade), 1, -260);
  familyOfTwo(10, "Vang", 799);
  familyOfTwo(20, "Xiong", 1);
  link(10, {{10, LunchContactType}, {20, LunchContactType}, {20, 1}});  // the first one pays
  addFamily(30, "Yang", {{.date = on(9, 1), .amount = 5000}});          // its children use another account now
  ui.click(2403).click(OK);
  print();
  LaunchBalanceSheet();
  std::int64_t cents = 0;
  EXPECT_TRUE(
      SqlSucceeded(SqlGetOneLong(errors,
                                 "SELECT (SELECT SUM(Amount) FROM " + SqlName(names::StudentLunchTransactions) +
                                     ")+(SELECT SUM(Amount) FROM " + SqlName(names::ContactLunchTransactions) + ")",
                                 cents)));
  EXPECT_EQ(ui.printed.back().back(), "Total: | $ " + moneyText(cents));

  ui.click(OK).system("print", "text");
  chooseFile().click(OK);
  LaunchBalanceSheet();
  EXPECT_EQ(
      written(),
      "Grade\tID\tBalance\tActive\tLast Name\tFirst Name\tPhone1\r"
      "9\t1\t131072.01\tN\tAdams\tJo\t\r"
      "Adult\tAdult\t-2.60\tY\tTeacher\tJo\t\r"
      "Family\tFamily\t7.99\tY\tVang\tJane\t555-0100\r9\t11\t2.00\tY\tVang\tJo\t\r3\t10\t0.00\tY\tVang\tJo\t555-0100\r"
      "Family\tFamily\t0.01\tY\tXiong\tJane\t555-0100\r9\t21\t2.00\tY\tXiong\tJo\t\r3\t20\t0.00\tY\tXiong\tJo\t\r"
      "Family\tFamily\t50.00\tN\tYang\tJane\t555-0100\r");
}

TEST_F(Balances, ABuildingWithFamilyAccountsHasNoSheet) {
  familyOfTwo(10, "Vang", 799);
  const TestDistrict highSchool;
  ui.answer("Please log into the district to access the Balance Sheet.");
  LaunchBalanceSheet();
}

TEST_F(Balances, NoticesGoToEveryParentWhoGetsMail) {
  eater(TestStudent(1, "Adams", 12), 1, -260);
  addFamily(1, "Adams");
  addFamily(2, "Baker");
  link(1, {{1, 1}, {2, 1}});
  familyOfTwo(10, "Vang", 799);
  ui.click(2410).click(2402).click(2406).click(OK).type(1101, "Please pay.").click(OK);
  print();
  LaunchLowBalanceNotices();
  ASSERT_EQ(ui.printed.size(), 3u);
  EXPECT_THAT(ui.printed[0],
              testing::IsSupersetOf({"Dear Jane Vang", "Please pay.", "Family Account Balance: $ 7.99"}));
  EXPECT_THAT(ui.printed[2], testing::IsSupersetOf({"Dear parent or guardian of Jo Adams", "Jane Baker", "1 Main St"}));

  ui.click(2410).click(2403).click(2405).click(OK).click(OK);
  print();
  LaunchLowBalanceNotices();
  EXPECT_EQ(ui.printed.size(), 3u + 2u);

  for (int child = 30; child < 44; ++child) {  // too many for the lower half of a page
    eater(TestStudent(child, "Vang"), 1, 0);
    link(child, {{10, LunchContactType}});
  }
  link(1, {{1, 1}});
  ui.click(2410).click(OK).click(OK);
  print();
  LaunchLowBalanceNotices();
  ASSERT_EQ(ui.printed.size(), 5u + 2u);
  EXPECT_THAT(ui.printed.back(), testing::Contains("1 more students totaling | $ 0.00"));

  ui.click(2410).pick(2701, "Middle School").click(OK).click(OK).answer("No account matches the selection.");
  LaunchLowBalanceNotices();
}

TEST_F(Balances, NoticesAreMailedOnceAndTheRestIsPrinted) {
  Peer server({[text = false](const std::string& line) mutable -> std::string {
                 if (text && line != ".") return "";
                 text = line == "DATA";
                 return text ? "354 Go on\r\n" : "250 OK\r\n";
               },
               "220 Hello\r\n"});
  for (const int building : {5, 12, 0}) {
    RegisterSysInfoTables(building, CurrentSchoolYear);
    AdminInfoRow settings{.AdminPassword = "x", .SmtpServer = Fmt("localhost:%d", server.port())};
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(errors, settings)));
  }
  eater(TestStudent(1, "Adams"), 1, -260);
  familyOfTwo(10, "Vang", 799);
  ui.click(2410)
      .click(1001)
      .type(1104, " ")
      .click(OK)
      .answer("Replies need")
      .type(1104, "lunch@x.org")
      .click(OK)
      .click(OK);
  ui.click(OK).answer("sent to 1 family by e-mail", "Yes");
  ui.click(Cancel).answer("1 notice that was not e-mailed has not been printed.", "No");
  print();
  LaunchLowBalanceNotices();
  const Lines& heard = server.heard();
  EXPECT_EQ(std::ranges::count(heard, "DATA"), 1);
  EXPECT_THAT(heard,
              testing::IsSupersetOf({"Dear Jane Vang", "Family Account Balance: $ 7.99", "Individual Balance: $2.00"}));
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_EQ(ui.printed[0].back(), "Jo Vang | Jane Vang | j@x.org");
  EXPECT_EQ(ui.printed[1].front(), "*Unable To Email Notice");
}
}  // namespace
