#include "../lunch_office.h"
#include "attendance/special_days.h"
#include "foodservice/claims/claims_edit_check.h"
#include "foodservice/claims/reimbursables.h"
#include "platform/days.h"

using testing::Contains;
using testing::IsSupersetOf;

namespace {
class Claims : public LunchOffice {
 protected:
  Claims() : LunchOffice(TestDistrict::District) {
    TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::DayNames});
    for (const int building : {5, 12, 0}) {
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_AdminInfo});
      for (TableName* table : AllTableNames())
        if (std::string_view(table->base()).starts_with("SysInfo_SpecialAtt")) TestDatabase_Make({table});
    }
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(errors, *CurrentAdminInfo)));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, {on(9, 11), on(9, 12), on(9, 13), on(9, 14)})));

    const Seconds1904 end = Day_End(on(9, 14));
    std::vector<LunchRow> sevenBreakfasts(7, sale(on(9, 11), 102, 0));
    enroll(TestStudent(1, "Kinder", 0), 'F', sevenBreakfasts);
    enroll(TestStudent(2, "Third", 3), 'F',
           {sale(on(9, 11), 200, 260),
            sale(on(9, 11), 223, 175),
            sale(on(9, 11), 203, 45),
            sale(on(9, 11), 221, 340),
            {.date = on(9, 12), .type = 2, .status = 'F'},
            sale(on(9, 12), 202, 0, 1),
            {.date = on(9, 12), .type = 202, .deleted = true},
            sale(end, 202, 0),
            sale(end + 1, 202, 0)});
    StudentSummaryRecord ninth = TestStudent(3, "Ninth");
    ninth.DbBuildingNumber = 12;
    enroll(ninth, 'P', {sale(on(9, 11), 200, 260)});
    enroll(TestStudent(4, "Adult", AdultGrade), 'A', {sale(on(9, 13), 204, 370)});
    EXPECT_TRUE(SqlSucceeded(SqlSaveRowsOfCashAccount(
        errors, std::vector{sale(on(9, 11), 200, 260), sale(end, 200, 260), sale(end + 1, 200, 260)},
        {AccountKey::StudentCash, 12})));
  }

  static LunchRow sale(Seconds1904 date, std::int16_t code, int cents, std::uint8_t group = 0) {
    return {.date = date, .amount = -cents, .type = code, .priceGroup = group};
  }
};

TEST_F(Claims, ReimbursablesCountWhatWasSoldInTheGroup) {
  const auto discrepancies = [&] {
    ui.answer("outside of the pricing group")
        .check([&] { EXPECT_EQ(ui.rows(2601).at(0), "Grade: 9  Student: Ninth, Jo  ID: 3"); })
        .click(OK);
  };
  ui.type(1103, "9/11").type(1104, "9/14").click(OK);
  discrepancies();
  print().check([&] {
    EXPECT_THAT(allPrinted(),
                IsSupersetOf({"From 09/11/17 to 09/14/17. | Grades 0 to 5 | All Buildings",
                              "Free Breakfast | 7 | . | 2.31 | . | 2.31", "Lunch | 3 | 7.80 | 0.37 | 1.11 | 9.28",
                              "Free Lunch | 1 | . | . | 3.31 | 3.31", "Adult Lunch | 1 | 3.70 | . | . | 3.70",
                              "Student Second Lunch | 1 | 3.40 | 3.40", "Total | 6 | 14.90 | 0.37 | 4.42 | 19.69",
                              "Miscellaneous | . | . | .", "Pizza | 1 | 1.75 | 1.75",
                              "Grand Totals | 15 | 17.10 | 2.68 | 4.42 | 24.20",
                              "Lunches | . | . | . | 3 | . | . | . | . | . | . | . | . | . | 3 | 1 | 2 | 6",
                              "Breakfasts | . | . | . | . | . | . | 7"}));
    ui.printed.clear();
  });
  ui.type(1102, "3").click(OK);
  discrepancies();
  print().check([&] {
    EXPECT_THAT(allPrinted(), IsSupersetOf({"Total | 3 | 6.00 | 0.12 | 3.68 | 9.80", "0 | 1 | 2 | 3 | Subtot",
                                            PartOfPricingGroupNote}));
    ui.printed.clear();
  });
  ui.type(1102, "5").pick(2702, "Cash Accounts").click(OK);
  print().click(Cancel);
  LaunchReimbursablesReport();
  EXPECT_THAT(allPrinted(), Contains("Grand Totals | 2 | 5.20 | 0.25 | 0.74 | 6.19"));
}

TEST_F(Claims, OneSchoolClaimsByResidentStatus) {
  DistrictNumber = 71;
  StudentSummaryRecord guest = MemoryList[2];
  guest.ResidentStatus = 2;
  ASSERT_TRUE(SqlSucceeded(SqlSave_Students(errors, guest, 2)));
  prices->AlaCarte[0][LunchTime].fill({"Item", 100});
  std::fill_n(prices->AlaCarte[0][Breakfast].begin(), 20, AlaCarteDef{"Item", 100});
  ASSERT_TRUE(WriteMealPrices(*prices));
  ui.type(1103, "9/11").type(1104, "9/14").pick(2702, "5").click(OK).click(Cancel);
  print().click(Cancel).click(Cancel);
  LaunchReimbursablesReport();
  EXPECT_THAT(allPrinted(), IsSupersetOf({"Res Status 2", "Grand Totals | 5 | 8.20 | 0.12 | 3.68 | 12.00",
                                          "Lunch A La Cartes (cont.) | # | Individual | State | Federal | Total"}));
}

TEST_F(Claims, TheEditCheckSetsMealsBesideThoseEntitled) {
  AttendanceRec late;
  late.AttendanceValue[0] = NonmemberDay;
  EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, 1, late)));
  RegisterSysInfoTables(5, CurrentSchoolYear);
  SpecialDaysGrid grid{};
  grid[2][GradeLevelIndex(MemoryList[2])] = NoSchool;
  EXPECT_TRUE(WriteSpecialAtt(grid));
  RegisterSysInfoTables(0, CurrentSchoolYear);

  ui.type(1101, "9/10").type(1102, "9/14").check([&] { EXPECT_EQ(ui.text(1103), "94.00"); }).click(OK);
  ui.answer("valid serving date for the From date").type(1101, "9/11").type(1103, "50").click(1001).click(OK);
  print().click(Cancel);
  LaunchClaimsEditCheck();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_THAT(ui.printed[0], Contains("09/11/17 | 1 | 0.5 | . | . | 0.0 | . | . | 0.0 | 7 | 1"));
  EXPECT_THAT(
      ui.printed[1],
      IsSupersetOf({"Number of Serving Days this Span 3 | Attendance Factor 50.00% | Average Daily Attendance 1.5 *",
                    "09/11/17 | 1 | 0.5 | 3 | . | 0.0 | . | . | 0.0 | . | 1",
                    "09/13/17 | 1 | 0.5 | . | . | 0.0 | . | . | 0.0 | . | 1",
                    "09/14/17 | 1 | 0.5 | 1 | . | 0.0 | . | 1 | 0.5 | 1 | 2",
                    "Totals | 3 | 1.5 | 4 | . | 0.0 | . | 1 | 0.5 | 1 | 4",
                    "Averages | 1.0 | 0.5 | 1.3 | 0.0 | 0.0 | 0.0 | 0.3 | 0.2 | 0.3 | 1.3",
                    "Average Daily Attendance (High School Gr  3) | 1.00  (3.0 days)"}));

  RegisterSysInfoTables(5, CurrentSchoolYear);
  grid[2].fill(NoSchool);  // the other school has one more day, but nobody in these grades
  EXPECT_TRUE(WriteSpecialAtt(grid));
  EXPECT_TRUE(SqlSucceeded(
      SqlSaveRows_StudentLunchTrans(errors, std::vector<LunchRow>{{.stuRef = 2, .date = on(9, 13), .type = 202}})));
  RegisterSysInfoTables(0, CurrentSchoolYear);
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.printed.clear();
  ui.type(1101, "9/12").type(1102, "9/14").type(1103, "800").click(OK).answer("to 100.00");
  ui.type(1103, "80").pick(2702, "5").click(OK);
  print().click(Cancel);
  LaunchClaimsEditCheck();
  EXPECT_THAT(ui.printed.at(1),
              IsSupersetOf(
                  {"Number of Serving Days this Span 2 | Attendance Factor 80.00% | Average Daily Attendance 2.0",
                   "09/14/17 | 1 | 0.8 | . | . | 0.0 | . | 1 | 0.8 | 1 | 2",
                   "No school for these grades on 09/13/17: no student was eligible for the meals that were served."}));
  ui.check([&] { EXPECT_EQ(ui.text(1103), "50.00"); }).click(Cancel);
  LaunchClaimsEditCheck();

  const TestDistrict highSchool;  // the other school's meals are not counted
  ui.printed.clear();
  ui.type(1101, "9/11").type(1102, "9/14").click(OK);
  print().click(Cancel);
  LaunchClaimsEditCheck();
  EXPECT_THAT(ui.printed.at(1), Contains("09/11/17 | 1 | 0.9 | 1 | . | 0.0 | . | . | 0.0 | . | 1"));
}
}  // namespace
