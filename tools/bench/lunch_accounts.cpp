// The food service's reports over the whole district and year, from the command to the preview, and its account window.
#include <cstdlib>

#include "bench.h"
#include "foodservice/accounts/student_lunch_window.h"
#include "foodservice/balances/balance_sheet.h"
#include "foodservice/balances/notices.h"
#include "foodservice/reports/items_served.h"
#include "foodservice/reports/lunch_summary.h"
#include "platform/days.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "user.h"
#include "whole_district.h"

namespace {
using namespace foodservice;

void prepare() { LoadAllTeachersAndRooms(); }

template <auto Run>
void overTheYear() {
  const WholeDistrict open;
  std::optional<LunchReport> report = LunchReport::begin();
  if (!report) std::exit(1);
  report->start = Date_RecordToSeconds({CurrentSchoolYear, 7, 1});
  report->end = Day_End(report->start + 364 * SecondsPerDay);
  report->include = {false, true};  // the lunches' summary, and not only payments
  const BenchUser clerk(closePreview);
  Run(*report);
}

void balanceSheet() {
  const WholeDistrict open;
  const BenchUser clerk(closePreview);
  RunBalanceSheet({BalanceChoice::Days, 10});
}

void notices() {
  const WholeDistrict open;
  NoticeOptions options{{BalanceChoice::Days, 10}};
  options.formHeight = NoticeOptions::WithAddress;
  options.message = "Please send money for your child's lunch account.\rThank you!";
  const BenchUser clerk(closePreview);
  BuildLowBalanceNotices(options);
}

void readTables(std::initializer_list<const TableName*> tables) {
  bareTables(tables);
  previewOneWord();
}
void readAccounts() {
  readTables({&names::StudentLunchTransactions, &names::ContactLunchTransactions, &names::StudentLunch,
              &names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
}

void stepThroughAccounts(int further) {
  EditStudentPosition = 0;
  const BenchUser clerk([&] {
    if (further-- <= 0) return Dlg_Front()->findChild<QPushButton*>("done_1")->click();
    QKeyEvent pageDown(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &pageDown);
  });
  StudentLunchWin_Open();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"lunch accounts: Balance Sheet", balanceSheet, readAccounts, prepare});
  cases.push_back({"lunch accounts: Low Balance Notices", notices, readAccounts, prepare});
  cases.push_back({"lunch accounts: Summary", overTheYear<RunLunchSummary>, readAccounts, prepare});
  cases.push_back({"lunch accounts: Meals Served", overTheYear<RunMealsServedReport>,
                   [] { readTables({&names::StudentLunchTransactions}); }, prepare});
  cases.push_back({.name = "lunch accounts: the window opens and closes",
                   .work = [] { stepThroughAccounts(0); },
                   .before = prepare});
  cases.push_back({.name = "lunch accounts: the window, with 10 steps between",
                   .work = [] { stepThroughAccounts(10); },
                   .before = prepare});
}
}  // namespace

const BenchCases announced{addCases};
