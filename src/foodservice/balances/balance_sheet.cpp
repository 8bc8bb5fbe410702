#include "foodservice/balances/balance_sheet.h"

#include <algorithm>

#include "foodservice/accounts/paper.h"
#include "foodservice/balances/balance_choice_fields.h"
#include "platform/ask_options.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
constexpr int form = 307, ways = 4;
constexpr ItemId firstSelectBy = 2401;

struct Sheet {
  const BalanceChoice& choice;
  AccountBalances& balances;
  std::vector<BalanceAccount> accounts;

  bool isAdult(const BalanceAccount& account, int student) const {
    return account.family ? MemoryList[student].Grade == AdultGrade : balances.isAdult(student);
  }
  std::string idOf(const BalanceAccount& account, int student) const {
    return isAdult(account, student) ? "Adult" : std::to_string(MemoryList[student].StudentID);
  }
};

std::vector<ReportLine> titlesOf(const BalanceChoice& choice) {
  constexpr int titleAt = 20, choiceAt = 35;
  const auto title = [](std::string chosen) {
    return ReportLine{{"Balance Sheet", titleAt}, {std::move(chosen), choiceAt}};
  };
  if (choice.selectBy == BalanceChoice::Days) return {title(Fmt("Accounts that will run out in %d days", choice.days))};
  if (choice.selectBy == BalanceChoice::Nonzero) return {title("Accounts with a nonzero balance")};
  if (choice.selectBy == BalanceChoice::AllAccounts) return {title("All Accounts")};
  return {title(Fmt("$%s - Minimum Balance", moneyText(choice.minimum).c_str())),
          ReportLine(Fmt("$%s - Minimum Balance (Reduced)", moneyText(choice.reducedMinimum).c_str()), choiceAt)};
}

// Accounts run down the left half of a page, then down the right half.
class Halves {
 public:
  Halves() { beginPage(); }

  void need(std::size_t lines) {
    const int room = (PrintJob.pageHeight - PrintJob.lineY) / PrintJob.lineHeight - linesOfTotal;
    if (room >= static_cast<int>(lines) || PrintJob.lineY == top_) return;
    if (shift_) {
      ReportLine_Next();
      return beginPage();
    }
    shift_ = width();
    PrintJob.lineY = top_;
  }

  void line(std::string_view id, std::string_view balance, std::string_view name, int indent = 0) {
    need(1);
    draw(id, balance, name, indent);
    down(1);
  }

  static void total(std::int64_t cents) {
    PrintJob.lineY = PrintJob.pageHeight - (linesOfTotal - 1) * PrintJob.lineHeight;
    ruleAt(column(2), fromRight(2), 0.2);
    down(1);
    Text_SetFace(Bold);
    textAt(column(7), "Total:", Align::Right);
    textAt(column(19), "$ " + moneyText(cents), Align::Right);
    Rect_Frame({column(8), PrintJob.lineY - PrintJob.lineHeight / 4, column(20),
                PrintJob.lineY + PrintJob.lineHeight * 5 / 4});
  }

 private:
  static constexpr int linesOfTotal = 4;
  static int width() { return (PrintJob.pageWidth - PrintJob.leftMargin) / 2; }

  void draw(std::string_view id, std::string_view balance, std::string_view name, int indent = 0) const {
    textAt(shift_ + column(9), id, Align::Right);
    textAt(shift_ + column(18), balance, Align::Right);
    textWithin(shift_ + column(20 + indent), shift_ + column(0) + width(), name);
  }

  void beginPage() {
    down(0.5);
    for (const int shift : {width(), 0}) {
      shift_ = shift;
      draw("ID", "Balance", "Name");
    }
    ruleAt(column(2), fromRight(2), 1.2);
    down(1.6);
    top_ = PrintJob.lineY;
  }

  int top_ = 0, shift_ = 0;
};

void drawSheet(const Sheet& sheet) {
  ReportPage_SetTitles("Balance Sheet Report", titlesOf(sheet.choice));
  Halves halves;
  if (sheet.accounts.empty()) return textAt(column(2), "No account matches the selection.");
  std::int64_t total = 0;
  for (const BalanceAccount& account : sheet.accounts) {
    if (account.family) {
      halves.need(account.students.size() + 1);
      halves.line("Family", moneyText(account.balance),
                  account.family->LastName.str() + ", " + account.family->FirstName.str());
      total += account.balance;
    }
    for (const int student : account.students) {
      const bool active = MemoryList[student].IsMember;
      const std::int32_t balance = sheet.balances.record(student).Balance;
      halves.need(1);
      Text_SetFace(active ? Plain : Italic);
      halves.line(sheet.idOf(account, student), moneyText(balance),
                  (active ? "" : "*") + FormatStudentName_Full(MemoryList[student]), account.family ? 2 : 0);
      Text_SetFace(Plain);
      total += balance;
    }
  }
  Halves::total(total);
}

std::string phoneOf(const ContactRecord& contact) {
  const std::string home = GetContactPhoneOfKind(contact, HomePhone);
  return home.empty() ? contact.Phones.front().Number.str() : home;
}

void writeFile(const Sheet& sheet) {
  const std::optional<fs::path> path = AskOutputFile("Balance_Export", "Save Text file as:");
  if (!path) return;
  const bool activeOnly = District_ExportsActiveBalancesOnly();
  const auto isActive = [](int student) { return MemoryList[student].IsMember; };
  FileWriter file(Join::Tab, "\r");
  file.add({"Grade", "ID", "Balance", "Active", "Last Name", "First Name", "Phone1"});
  for (const BalanceAccount& account : sheet.accounts) {
    if (const bool active = std::ranges::any_of(account.students, isActive); account.family && (active || !activeOnly))
      file.add({"Family", "Family", moneyText(account.balance), active ? "Y" : "N", account.family->LastName.str(),
                account.family->FirstName.str(), phoneOf(*account.family)});
    for (const int student : account.students) {
      if (activeOnly && !isActive(student)) continue;
      const StudentSummaryRecord& summary = MemoryList[student];
      const std::optional<FoundContact> parent =
          nthContact(sheet.balances.contacts(), summary.StuRefNum, {.type = 1}, 1);
      file.add({sheet.isAdult(account, student) ? "Adult" : GradeCodeText(summary.Grade), sheet.idOf(account, student),
                moneyText(sheet.balances.record(student).Balance), isActive(student) ? "Y" : "N",
                summary.LastName.str(), summary.FirstName.str(), parent ? phoneOf(parent->contact) : ""});
    }
  }
  file.save(*path, ErrorCreatingTextFile);
}

bool BalanceSheetDialog(BalanceChoice& choice) {
  const DlgScope dialog(form);
  return Dlg_AskOptions(dialog, balanceChoiceFields<BalanceChoice>(firstSelectBy, ways), choice);
}
}  // namespace
}  // namespace foodservice

using namespace foodservice;

void RunBalanceSheet(const BalanceChoice& choice) {
  std::optional<AccountBalances> balances = AccountBalances::load(choice);
  auto accounts = balances ? balances->select(StudentsWithAccounts(), Login_IsDistrictLevel()) : std::nullopt;
  if (!accounts) return;
  const Sheet sheet{choice, *balances, std::move(*accounts)};
  if (PrintJob_Preview([&] { drawSheet(sheet); }, {.textFile = true, .title = "Balance Sheet"}) == Printed::TextFile)
    writeFile(sheet);
}

void LaunchBalanceSheet() {
  if (!OpenFoodService() || !MayReportOnAccounts("the Balance Sheet")) return;
  BalanceChoice choice = lastBalanceChoice(ways);
  if (!BalanceSheetDialog(choice)) return;
  Preferences.LunchSelectBy = static_cast<std::int16_t>(choice.selectBy);
  Preferences.LunchDays = static_cast<std::int16_t>(choice.days);
  RunBalanceSheet(choice);
}
