// The food service's October claims, new prices since New Year, and a payment service's file, for the whole district.
#include <cstdlib>

#include "attendance/special_days.h"
#include "bench.h"
#include "foodservice/claims/claims_edit_check.h"
#include "foodservice/claims/reimbursables.h"
#include "foodservice/payments/deposit_posting.h"
#include "foodservice/prices/price_change.h"
#include "platform/days.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "user.h"
#include "whole_district.h"

namespace {
using namespace foodservice;

std::string rowsTable() { return SqlName(names::StudentLunchTransactions); }
std::string balancesTable() { return SqlName(names::StudentLunch); }

LunchReport october() {
  const SchoolCalendar calendar = SchoolCalendar::load().value();
  LunchReport report = LunchReport::begin().value();
  report.start = calendar.date(calendar.onOrAfter(Date_RecordToSeconds({CurrentSchoolYear, 10, 1})));
  report.end = Day_End(calendar.date(calendar.onOrBefore(Date_RecordToSeconds({CurrentSchoolYear, 10, 31}))));
  report.include = {true, true};
  report.attendanceFactor = 9400;
  return report;
}

void reimbursables() {
  const WholeDistrict open;
  const BenchUser clerk(closePreview);
  RunReimbursablesReport(october());
}

void editCheck() {
  const WholeDistrict open;
  const BenchUser clerk(closePreview);
  if (!LoadSpecialAttAllGrades()) std::exit(1);
  RunClaimsEditCheck(october(), SchoolCalendar::load().value());
}

void readSales() {
  bareLoop(
      Fmt("SELECT StuRefNum,TransactionDate,Amount,TransactionType,LunchStatus,PriceGroup FROM %s WHERE "
          "IsBeenDeleted=0 AND "
          "TransactionType>=100 AND TransactionDate BETWEEN '%d-10-01' AND '%d-11-01'",
          rowsTable().c_str(), CurrentSchoolYear, CurrentSchoolYear));
  previewOneWord();
}

void readSalesAndStudents() {
  readSales();
  bareLoop("SELECT * FROM " + rowsTable() + " WHERE IsBeenDeleted=0 AND TransactionType IN (2,4,5,6,7,10,11,12)");
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
}

// Up and down again, so that the district stays as it was.
void changePrices() {
  LunchReport report = LunchReport::begin().value();
  for (const int cents : {15, -15}) {
    for (auto& group : report.prices.Meals) group[LunchTime][PaidMeal].StuCost += cents;
    if (!WriteMealPrices(report.prices) ||
        !RecalculateLunchBalances(PricesOf::Meals,
                                  Date_RecordToSeconds({static_cast<std::int16_t>(CurrentSchoolYear + 1), 1, 1})))
      std::exit(1);
  }
}

void changeAmounts() {
  const std::string lunches = Fmt(" WHERE TransactionType=200 AND TransactionDate>='%d-01-01'", CurrentSchoolYear + 1);
  for (const int cents : {15, -15}) {
    bareLoop("START TRANSACTION");
    bareLoop(Fmt("UPDATE %s SET Amount=Amount-(%d)%s", rowsTable().c_str(), cents, lunches.c_str()));
    bareLoop(
        Fmt("UPDATE %s JOIN (SELECT StuRefNum,COUNT(*) n FROM %s%s GROUP BY StuRefNum) t USING(StuRefNum) SET "
            "Balance=Balance-n*(%d)/100",
            balancesTable().c_str(), rowsTable().c_str(), lunches.c_str(), cents));
    bareLoop("COMMIT");
  }
}

constexpr int depositCount = 1000;
std::uint32_t payer(int n) { return MemoryList[1 + static_cast<std::size_t>(n) % (MemoryList.size() - 1)].StuRefNum; }

void takeDepositsBack() {
  bareLoop("UPDATE " + balancesTable() + " JOIN (SELECT StuRefNum,SUM(Amount) cents FROM " + rowsTable() +
           " WHERE POSLocation='rST' GROUP BY StuRefNum) t USING(StuRefNum) SET Balance=Balance-cents/100");
  bareLoop("DELETE FROM " + rowsTable() + " WHERE POSLocation='rST'");
}

void importDeposits() {
  const WholeDistrict open;
  std::string text;
  for (int n = 0; n < depositCount; ++n) text += Fmt("10/2,%d,%d,S,0,%u\r\n", n, n + 1, payer(n));
  const DepositFormat& format = depositFormatOf(PaymentService::RSchoolToday);
  DepositFile file = readDeposits(text, format);
  findAccounts(file.deposits);
  PostPaymentDeposits(file.deposits, format);
  if (file.deposits.back().status != Deposit::Status::Updated) std::exit(1);
}

void insertDeposits() {
  const std::string day = Fmt("'%d-10-03'", CurrentSchoolYear);
  bareLoop("START TRANSACTION");
  bareLoop("SELECT StuRefNum FROM " + balancesTable() + " FOR UPDATE");
  bareLoop("SELECT StuRefNum,Amount FROM " + rowsTable() + " WHERE TransactionType=0 AND TransactionDate=" + day);
  for (int n = 0; n < depositCount; ++n) {
    bareLoop(
        Fmt("INSERT INTO %s (StuRefNum,TransactionDate,Amount,TransactionType,IsBeenDeleted,POSLocation,RecordID) "
            "VALUES (%u,%s,100,0,0,'rST',0)",
            rowsTable().c_str(), payer(n), day.c_str()));
    bareLoop(Fmt("UPDATE %s SET Balance=Balance+1 WHERE StuRefNum=%u", balancesTable().c_str(), payer(n)));
  }
  bareLoop("COMMIT");
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"lunch claims: Reimbursables", reimbursables, readSales});
  cases.push_back({"lunch claims: Claims Edit Check", editCheck, readSalesAndStudents});
  cases.push_back({"lunch claims: new prices for past meals", changePrices, changeAmounts});
  cases.push_back({"lunch claims: 1,000 deposits", importDeposits, insertDeposits, takeDepositsBack, takeDepositsBack});
}
}  // namespace

const BenchCases announced{addCases};
