#include "foodservice/accounts/account_documents.h"

#include "foodservice/accounts/paper.h"
#include "foodservice/lunch_ledger.h"
#include "platform/days.h"
#include "reports/options.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/records/lunch_records.h"
#include "students/student_values.h"

using namespace foodservice;

namespace {
void previewNotice(const NoticeHead& head, const ContactRecord& addressee, const std::function<void()>& drawBalances) {
  if (!MayRead(Right::Lunch)) return;
  PrintJob_Preview(
      [&] {
        PrintJob.lineY += inches(2.25);
        down(3);
        drawNoticeHead(head);
        drawBalances();
        down(2);
        PrintLunchUsdaStatement(column(4));
        drawAddressAndFoldMark(addressee);
      },
      {.title = head.title});
}

void drawReceipt(std::string_view account, std::string_view payer, const LunchRow& deposit) {
  const auto label = [](std::string_view text) {
    down(2);
    textAt(column(20), text, Align::Right);
  };
  down(3);
  textAt(column(1), districtLine());
  textAt(fromRight(1), account, Align::Right);
  label("Date:");
  textAt(column(22), Date_ToText(deposit.date, true));
  label("Received of:");
  textAt(column(22), payer);
  label("Amount of:");
  textAt(column(22), "$");
  textAt(column(32), moneyText(deposit.amount), Align::Right);
  if (deposit.status == PaidCash || deposit.status == PaidByCheck) textAt(column(38), FormatLunchPaymentKind(deposit));
  down(4);
  ruleAt(column(25), column(65), 0.45);  // for a signature
  down(1);
}

// Where a list's columns begin on paper, except the last two, which end at amountsEnd.
constexpr int columnStarts[] = {2, 4, 15, 27, 53, 72}, textsEnd = 78, amountsEnd[] = {88, 100};

// A text may run on into the empty cells to its right.
void drawCells(const std::vector<std::string>& cells) {
  const std::size_t texts = cells.size() - std::size(amountsEnd);
  for (std::size_t n = 0; n < texts; ++n) {
    std::size_t next = n + 1;
    while (next < texts && cells[next].empty()) ++next;
    textWithin(column(columnStarts[n]), column(next < texts ? columnStarts[next] - 0.5 : textsEnd), cells[n]);
  }
  for (std::size_t n = texts; n < cells.size(); ++n) textAt(column(amountsEnd[n - texts]), cells[n], Align::Right);
  down(1);
}

struct History {
  std::string_view title;
  const LunchAccount& account;
  AccountColumns columns;
  std::function<void()> drawOwner;  // on the line of the balance, and perhaps below it
};

void drawHistoryHead(const History& history, Seconds1904 start, Seconds1904 end) {
  textAt(column(1), districtLine());
  textAt(fromRight(1), TodayDateText(), Align::Right);
  down(2);
  textAt(column(1), history.title);
  down(2);
  textAt(fromRight(30), "Current Balance: $ " + moneyText(history.account.balance()));
  history.drawOwner();
  down(1.5);
  textAt(column(20), Fmt("Transactions from %s to %s", Date_ToText(start).c_str(), Date_ToText(end).c_str()));
  down(1);
  ruleAt(column(0), fromRight(1), 0.45);
  down(1.5);
  std::vector<std::string> titles;
  for (const auto& each : history.columns) titles.push_back(each.title);
  drawCells(titles);
  ruleAt(column(4), fromRight(1), 0.2);
  down(0.5);
}

void previewHistory(const History& history) {
  Seconds1904 end = Date_Now(), start = end - 14 * SecondsPerDay;
  if (!MayRead(Right::Lunch) || !DateRangeDialog("Print Transactions in Date Range", start, end)) return;
  const std::vector<AccountLine> lines = linesOf(history.account);
  PrintJob_Preview(
      [&] {
        drawHistoryHead(history, start, end);
        for (const AccountLine& line : lines) {
          if (line.date < start || line.date > end) continue;
          if (PrintJob.pageHeight - PrintJob.lineY < (StatementLines + 2) * PrintJob.lineHeight) {
            drawStatementAtFoot(column(3));
            ReportLine_Next();
            drawHistoryHead(history, start, end);
          }
          std::vector<std::string> cells;
          for (const auto& each : history.columns) cells.push_back(each.text(line));
          Text_SetFace(line.deleted ? Italic : Plain);
          drawCells(cells);
          Text_SetFace(Plain);
        }
        drawStatementAtFoot(column(3));
      },
      {.title = history.title});
}
}  // namespace

void PrintLunchAccountNotice(const StudentSummaryRecord& student, std::string_view message,
                             const LunchAccount& account) {
  if (!LoadAllTeachersAndRooms()) return;
  SqlErrorList e;
  SqlContacts contacts(e);
  const std::optional<FoundContact> parent = nthContact(contacts, student.StuRefNum, {.type = 1}, 1);
  if (!e.state.empty()) return DisplaySqlError("", e);
  const bool adult = student.Grade == AdultGrade || account.record().LunchStatus == 'A';
  previewNotice({"Lunch Account Notice", greetingOf(student, adult), message},
                parent ? parent->contact : ContactRecord(),
                [&] { drawStudentBalance(student, adult, account.balance()); });
}

void PrintFamilyLunchNotice(const ContactRecord& contact, std::string_view message, const LunchAccount& account) {
  std::vector<StudentLunchRecord> records;
  if (!ReadStudentLunchRecords(records)) return;
  SqlErrorList e;
  SqlContacts contacts(e);
  const std::vector<int> students = StudentsOfContact(contacts, contact.FamRefNum, LunchContactType);
  if (!e.state.empty()) return DisplaySqlError("", e);
  previewNotice({"Family Lunch Account Notice", "Dear " + FormatContactName(contact), message}, contact, [&] {
    const int third = PrintJob.pageWidth / 3;
    textAt(column(4), "Family Account Balance: $ " + moneyText(account.balance()));
    for (const int student : students) {
      down(1);
      textWithin(column(7), third - PrintJob.charWidth, FormatStudentName_Full(MemoryList[student]));
      textAt(third, "Individual Balance: $");
      textAt(third + 28 * PrintJob.charWidth, moneyText(records[student].Balance), Align::Right);
    }
  });
}

void PrintLunchDepositReceipt(const StudentSummaryRecord& student, const LunchRow& deposit) {
  PrintJob_Preview(
      [&] {
        drawReceipt("Lunch Account", FormatStudentName_LastFirst(student), deposit);
        PrintLunchUsdaStatement(column(3));
      },
      {.title = "Receipt"});
}

void PrintFamilyReceipt(const ContactRecord& contact, const LunchRow& deposit) {
  PrintJob_Preview(
      [&] {
        drawReceipt("Family Lunch Account", FormatContactName(contact), deposit);
        drawStatementAtFoot(column(3));
      },
      {.title = "Receipt"});
}

void PrintLunchTransactionHistory(const StudentSummaryRecord& student, const LunchAccount& account,
                                  const MealPricesRecord& prices, const ContactRecord& lunchContact,
                                  const LunchAccount* family) {
  previewHistory({"Lunch Transactions", account, purchaseColumns(prices), [&] {
                    textAt(column(1), Fmt("Student #: %d", student.StudentID));
                    textAt(column(20), "Name: " + FormatStudentName_LastFirst(student));
                    textAt(fromRight(40), "Grade: " + GradeLevelText(student));
                    if (!family) return;
                    down(1.5);
                    textAt(column(20),
                           Fmt("Lunch Contact: %s, %s", lunchContact.LastName.c_str(), lunchContact.FirstName.c_str()));
                    textAt(fromRight(30), "Lunch Contact Balance: $ " + moneyText(family->balance()));
                  }});
}

void PrintCashTransactions(const LunchAccount& account, const MealPricesRecord& prices) {
  previewHistory({"Lunch Transactions", account, purchaseColumns(prices),
                  [&] { textAt(column(1), CashAccountName(account.key())); }});
}

void PrintFamilyTransactions(const ContactRecord& contact, const LunchAccount& account) {
  previewHistory(
      {"Family Lunch Transactions", account, familyColumns(), [&] { textAt(column(20), FormatContactName(contact)); }});
}
