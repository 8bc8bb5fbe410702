// Checks the food service's claims for the sample against plain SQL.
#include <gtest/gtest.h>

#include "attendance/special_days.h"
#include "foodservice/claims/claims_figures.h"
#include "foodservice/claims/reimbursable_totals.h"
#include "platform/days.h"
#include "session/school_calendar.h"
#include "shell/shell.h"
#include "sql/queries.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class SampleClaims : public testing::Test {
 protected:
  void SetUp() override {
    const std::string source = TestDatabase_Login().dataSourceName.str();
    const std::filesystem::path folder = std::filesystem::path(std::getenv("QEL_TEST_FOLDER")) / "lunch-claims";
    TestDatabase_Run("DROP DATABASE " + source);
    TestDatabase_Run("CREATE DATABASE " + source + " CHARACTER SET latin1");
    const std::string tool =
        Fmt("\"$QEL_DISTRICT_TOOL\" create --students 60 --year 2017 --data-source %s --settings '%s' >/dev/null",
            source.c_str(), folder.c_str());
    ASSERT_EQ(std::system(tool.c_str()), 0);
    UiScript ui;
    ui.pick(2701, 1).click(OK);
    ASSERT_TRUE(ShellStart({folder, TestDatabase_Login()}));
  }
  void TearDown() override { ShellQuit(); }

  static std::int64_t ask(const std::string& query) {
    SqlErrorList e;
    std::int64_t value = 0;
    EXPECT_TRUE(SqlSucceeded(SqlGetOneLong(e, query, value))) << e.message;
    return value;
  }

  static std::int64_t ofSales(const char* sum, int code, int group, const LunchReport& report) {
    const auto of = [](const std::string& table) {
      return "SELECT TransactionDate,TransactionType,Amount,PriceGroup,IsBeenDeleted FROM " + SqlName(table);
    };
    std::string rows = of(names::StudentLunchTransactions.text());
    for (const int building : report.buildings) rows += " UNION ALL " + of(names::CashAccounts.made(2017, building));
    return ask(
        Fmt("SELECT %s FROM (%s) r WHERE IsBeenDeleted=0 AND TransactionType=%d AND PriceGroup=%d AND "
            "TransactionDate>='2017-10-02' AND TransactionDate<'2017-11-01'",
            sum, rows.c_str(), code, group));
  }
};

TEST_F(SampleClaims, AgreeWithTheTables) {
  ASSERT_TRUE(LoadSpecialAttAllGrades());
  const Seconds1904 lastDay = Date_RecordToSeconds({2017, 10, 31});
  const SchoolCalendar calendar = SchoolCalendar::load().value();
  const int lastDayNumber = calendar.onOrAfter(lastDay);
  for (const int group : {0, 1}) {
    CurrentPricingGroupIndex = group;
    LunchReport report = LunchReport::begin().value();
    report.start = Date_RecordToSeconds({2017, 10, 2});
    report.end = Day_End(lastDay);
    const foodservice::ReimbursableTotals totals = foodservice::tallyReimbursables(report).value();
    for (const int code : {100, 101, 102, 200, 201, 202, 203, 204, 223}) {
      EXPECT_EQ(totals.byCode[code].count, ofSales("COUNT(*)", code, group, report)) << code;
      EXPECT_EQ(totals.byCode[code].individual, -ofSales("SUM(Amount)", code, group, report)) << code;
    }
    EXPECT_GT(totals.byCode[202].federal, 0);
    EXPECT_EQ(totals.byCode[202].federal, ofSales("COUNT(*)*331", 202, group, report));

    const foodservice::ClaimsFigures claims = foodservice::tallyClaims(report, calendar).value();
    for (const MealSlot price : {PaidMeal, ReducedMeal, FreeMeal}) {
      int served = 0;
      for (const auto& [date, meals] : claims.served[LunchTime]) served += meals[price];
      EXPECT_EQ(served, ofSales("COUNT(*)", 200 + price, group, report));
      EXPECT_EQ(claims.eligible.at(lastDay)[price],
                ask(Fmt("SELECT COUNT(*) FROM %s s JOIN %s l USING(StuRefNum) WHERE l.LunchStatus='%c' AND s.Grade "
                        "BETWEEN %d AND %d AND s.IncludeInAttendance=0 "
                        "AND NOT EXISTS (SELECT 1 FROM %s a WHERE a.StuRefNum=s.StuRefNum AND DayNumber=%d AND "
                        "AttendanceValue&128)",
                        SqlName(names::Students).c_str(), SqlName(names::StudentLunch).c_str(), "PRF"[price],
                        report.fromGrade, report.toGrade, SqlName(names::Attendance).c_str(), lastDayNumber)));
    }
  }
}
}  // namespace
