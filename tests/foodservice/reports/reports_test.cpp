#include "../lunch_office.h"
#include "foodservice/reports/items_served.h"
#include "foodservice/reports/lunch_status_report.h"
#include "foodservice/reports/lunch_summary.h"
#include "sql/tables/Sql_Attendance.h"

using namespace LunchTransType;
using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

namespace {
// Two buildings; a family of two, a student without one, an adult, a family whose children have left, and a cash sale.
class LunchReports : public LunchOffice {
 protected:
  LunchReports() : LunchOffice(TestDistrict::District) {
    StudentSummaryRecord younger = TestStudent(2, "Vang", 7), left = TestStudent(3, "Adams", 8);
    younger.FirstName = "Al";
    younger.DbBuildingNumber = 12;
    left.IsMember = false;
    enroll(TestStudent(1, "Vang"), 'P',
           {deposit(on(9, 1), 13'107'201, "1"),
            sale(on(9, 11) - 1, 200, 260),
            sale(on(9, 11), 200, 260),
            sale(on(9, 13) - 1, 203, 45),
            sale(on(9, 13), 200, 260),
            {.date = on(9, 11), .amount = -260, .type = 200, .deleted = true}});
    enroll(younger, 'R',
           {{.date = on(9, 11), .amount = 1000, .type = Transfer},
            {.date = on(9, 5), .type = ApprovedForReduced},
            {.date = on(9, 12), .type = StatusChange, .status = 'R'},
            sale(on(9, 12), 201, 40, 'R'),
            sale(on(9, 12), 223, 175, 'R'),
            sale(on(9, 12), 101, 30, 'R')});
    enroll(left, 'F',
           {deposit(on(9, 11), 500, "2"), deposit(on(9, 12), -200, "3"), sale(on(9, 12), SecondLunchCode, 340)});
    enroll(TestStudent(4, "Teacher", AdultGrade), 'A', {sale(on(9, 11), 204, 370, 'A')});
    addFamily(70, "Vang",
              {deposit(on(9, 11), 3000, "4"), {.stuRef = 2, .date = on(9, 11), .amount = -1000, .type = Transfer}});
    addFamily(71, "Gone", {deposit(on(8, 1), 700, "5")});
    for (const std::uint32_t child : {1, 2}) link(child, {{70, LunchContactType}});
    const LunchRow cash = sale(on(9, 12), 204, 370, 'A');
    EXPECT_TRUE(SqlSucceeded(SqlSaveRowsOfCashAccount(errors, {&cash, 1}, {AccountKey::AdultCash, 12})));
  }

  static LunchRow sale(Seconds1904 date, std::int16_t code, int cents, char status = 'P') {
    return {.date = date, .amount = -cents, .type = code, .status = status, .priceGroup = 1};
  }
  static LunchRow deposit(Seconds1904 date, int cents, const char* check) {
    return {.date = date, .amount = cents, .status = PaidByCheck, .location = "Office", .check = check};
  }
  std::string bySql(const char* sum, const std::string& where) {  // over the rows of all four kinds of accounts
    std::string rows;
    for (const std::string& table : {names::StudentLunchTransactions.text(), names::ContactLunchTransactions.text(),
                                     names::CashAccounts.made(2017, 5), names::CashAccounts.made(2017, 12)})
      Str_AppendTo(
          rows, " UNION ALL ",
          "SELECT Amount,TransactionType AS t,TransactionDate AS d FROM " + SqlName(table) + " WHERE IsBeenDeleted=0");
    std::int64_t cents = 0;
    EXPECT_TRUE(SqlSucceeded(
        SqlGetOneLong(errors, Fmt("SELECT %s FROM (%s) r WHERE %s", sum, rows.c_str(), where.c_str()), cents)));
    return moneyText(cents);
  }
  const std::string inRange = "d>='2017-09-11' AND d<'2017-09-13'";

  UiScript& askForServed() { return ui.pick(2703, "Grades 6 to 12").type(1103, "9/12").type(1104, "9/11"); }
};

TEST_F(LunchReports, MealsServedCountsEachSaleOnce) {
  askForServed().click(OK).answer("Please select the appropriate").click(1002).click(1003).click(OK);
  print().click(Cancel);
  LaunchMealsServedReport();
  ASSERT_EQ(ui.printed.size(), 4u);
  EXPECT_THAT(ui.printed[0],
              IsSupersetOf({"09/11/17 | 1 | . | . | 1 | . | . | 2", "09/12/17 | . | 1 | . | 1 | 1 | . | 3",
                            "Totals | 1 | 1 | . | 2 | 1 | . | 5"}));
  EXPECT_EQ(ui.printed[1].back(), "Totals | 2.60 | 0.40 | . | 7.40 | 3.40 | . | $ " +
                                      bySql("-SUM(Amount)", inRange + " AND t IN (200,201,202,204,221,222)"));
  EXPECT_EQ(ui.printed[2].back(), "Totals | . | . | . | 1 | . | 1 | 1");
}

TEST_F(LunchReports, MealsServedInDetailHidesWhoIsReducedFromThoseWithoutTheRight) {
  SessionPrivileges.Sensitive = Rights_AllAt(RightLevel::NoAccess).Sensitive;
  askForServed().pick(2702, "12").type(1101, "2").click(1005).answer("grade in the pricing group").type(1101, "8");
  ui.type(1102, "6").click(1005).click(OK);
  print().click(Cancel);
  LaunchMealsServedReport();
  EXPECT_THAT(allPrinted(), IsSupersetOf({"09/12/17 | 1 | . | . | . | 1"}));
  EXPECT_THAT(allPrinted(), Contains(HasSubstr("1 | . | . | . | Vang, Al")));
  EXPECT_THAT(allPrinted(), Contains(HasSubstr("data is not included")));
  EXPECT_THAT(allPrinted(), Not(Contains(HasSubstr("Reduced"))));
  EXPECT_THAT(allPrinted(), Not(Contains(HasSubstr("Adams")))) << "of the other building";
}

TEST_F(LunchReports, ALaCarteItemsAreCountedInPiecesAndMoney) {
  askForServed().pick(2702, "12").click(OK);
  print().click(Cancel);
  LaunchAlaCarteItemsServedReport();
  EXPECT_THAT(allPrinted(), IsSupersetOf({"Pizza | 1 | 1 | . | 1", "Pizza | 1.75 | 1.75 | . | 1.75",
                                          "Total Lunch Items | 1.75 | $ 1.75"}));
}

TEST_F(LunchReports, TheSummaryAgreesWithTheRows) {
  ui.type(1101, "9/11").type(1102, "9/12").click(OK);
  print();
  LaunchLunchSummaryReport();
  EXPECT_THAT(allPrinted(),
              Contains("Totals: | " + bySql("SUM(Amount)", "d<'2017-09-11'") + " | 1 | 5 | 1 | 1.75 | " +
                       bySql("-SUM(Amount)", inRange + " AND t>=100") + " | " +
                       bySql("SUM(Amount)", inRange + " AND t=0") + " | " + bySql("SUM(Amount)", "d<'2017-09-13'")));
  EXPECT_THAT(allPrinted(), IsSupersetOf({"Grades 6-12 | 2 | 1", "7 | 1 | 1 | 1.75", "Grades 6-12 | 1",
                                          "Cash Adult - Bldg #12 | 1"}));

  ui.type(1101, "9/11").type(1102, "9/12").click(OK).system("print", "text");
  chooseFile().click(OK);
  LaunchLunchSummaryReport();
  const std::string nothing = "\t\t\t\t0.00\t0\t0\t0.00\t0\t0\t0.00\t0.00\t0.00\t\t0.00\t0.00\r";
  EXPECT_EQ(written(),
            "NumID\tStatus\tLast\tFirst\tBeg_Bal\tBrk_Number\tBrk_Ex_Milk\tBrk_Alacarte\tLun_Number\tLun_Ex_Milk\t"
            "Lun_Alacarte\tCost\tPayments\tCheck_Num\tTransfer\tEnd_Bal\r"
            "Family\t\tGone\tJane\t7.00\t\t\t\t\t\t\t\t0.00\t\t0.00\t7.00\r"
            "Cash Adult - Bldg #5" +
                nothing +
                "Cash Adult - Bldg #12\t\t\t\t0.00\t0\t0\t0.00\t1\t0\t0.00\t3.70\t0.00\t\t0.00\t-3.70\r"
                "Cash Student - Bldg #5" +
                nothing + "Cash Student - Bldg #12" + nothing +
                "3\tI\tAdams\tJo\t0.00\t0\t0\t0.00\t1\t0\t0.00\t3.40\t3.00\tMult\t0.00\t-0.40\r"
                "Adult\tA\tTeacher\tJo\t0.00\t0\t0\t0.00\t1\t0\t0.00\t3.70\t0.00\t\t0.00\t-3.70\r"
                "Family\t\tVang\tJane\t0.00\t\t\t\t\t\t\t\t30.00\t4\t-10.00\t20.00\r"
                "1\tA\tVang\tJo\t131069.41\t0\t0\t0.00\t1\t1\t0.00\t3.05\t0.00\t\t0.00\t131066.36\r"
                "2\tA\tVang\tAl\t0.00\t1\t0\t0.00\t1\t0\t1.75\t2.45\t0.00\t\t10.00\t7.55\r");
}

TEST_F(LunchReports, TheSummaryOfPaymentsListsThemByUser) {
  ui.type(1101, "9/11")
      .type(1102, "")
      .click(OK)
      .answer("Please fill in an ending date.")
      .type(1102, "9/12")
      .click(1001)
      .click(OK);
  print();
  LaunchLunchSummaryReport();
  EXPECT_THAT(allPrinted(), IsSupersetOf({"Total Payments: | 33.00", "Office | 33.00"}));
  EXPECT_THAT(allPrinted(), Not(Contains(HasSubstr("Teacher"))));
}

TEST_F(LunchReports, TheStatusReportListsEachStatusAndWhatLacksItsRecord) {
  TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::DayNames});
  DayNames days{};
  for (int day = 0; day < 5; ++day) days[day] = on(9, static_cast<std::int16_t>(11 + day));
  EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
  AttendanceRec leaving;
  leaving.AttendanceValue[4] = 0x80;
  EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, 3, leaving)));
  ui.check([&] { EXPECT_EQ(ui.text(1101), "09/15/17"); })  // the latest school day: today is not one
      .type(1101, "9/16")
      .type(1102, "9/11")
      .click(OK)
      .answer("later than the end date")
      .type(1101, "9/11")
      .type(1102, "9/16")
      .click(OK);
  print().click(Cancel);
  Office_StatusReport();
  ASSERT_EQ(ui.printed.size(), 4u);  // the records show nobody as free
  EXPECT_THAT(ui.printed[0], Contains(HasSubstr("7 | 09/05/17  Determination Made - Approved for Reduced")));
  EXPECT_THAT(ui.printed[0], Contains("Status changed to R on 09/12/17"));
  EXPECT_THAT(ui.printed[1].back(), HasSubstr("2 students.  ( 1 enrolled for entire date span / 1 not enrolled"));
  EXPECT_EQ(ui.printed[2].back(), "Total: | 1 adult.");
  EXPECT_THAT(ui.printed[3], Contains(HasSubstr("8 | Lunch status is F but no status change record exists")));

  SessionPrivileges.Sensitive = Rights_AllAt(RightLevel::NoAccess).Sensitive;
  Office_StatusReport();  // opens nothing
}
}  // namespace
