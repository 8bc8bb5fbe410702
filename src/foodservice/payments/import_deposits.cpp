#include "foodservice/payments/import_deposits.h"

#include "foodservice/lunch_account.h"
#include "foodservice/payments/deposit_posting.h"
#include "platform/alerts.h"
#include "platform/files.h"
#include "reports/table_report.h"
#include "session/rights.h"
#include "session/student_index.h"

namespace {
using namespace foodservice;
using Status = Deposit::Status;

std::string statusText(const Deposit& deposit) {
  switch (deposit.status) {
    case Status::Updated: return "Updated";
    case Status::Error: return "*Error";
    case Status::Duplicate: return "*Duplicate";
    case Status::Locked: return "*Locked";
    default: return "*Other";
  }
}

std::string nameText(const Deposit& deposit) {
  if (!deposit.name.empty()) return deposit.name;
  return deposit.isFamily ? Fmt("Unknown Contact Ref # %u", deposit.refNum) : "Unknown Student";
}

const std::vector<ListColumn<Deposit>> columns{
    {"Status", 13, Align::Left, statusText},
    {"Date", 11, Align::Left, [](const Deposit& deposit) { return Date_ToText(deposit.date); }},
    {"Family/Student Name", 32, Align::Left, nameText},
    {"Name in the File", 28, Align::Left, [](const Deposit& deposit) { return deposit.nameInFile; }},
    {"Amount", 12, Align::Right, [](const Deposit& deposit) { return "$ " + moneyText(deposit.cents); }},
    {"Line", 8, Align::Right, [](const Deposit& deposit) { return std::to_string(deposit.line); }}};

constexpr const char* definitions[] = {
    "Status Definitions:", "    Updated - The deposit was successfully recorded.",
    ("    *Duplicate - An existing deposit with the same date and amount already existed.  A new deposit was not "
     "recorded."),
    "    *Locked - The deposit was not recorded because the lunch data was busy by another user.",
    "    *Error - The deposit was not recorded because an error occurred accessing the lunch data."};

// At the foot of each page; everything else ends above them.
void putDefinitionsOnEveryPage() {
  PrintJob.pageHeight -= 7 * PrintJob.lineHeight;
  ReportPage_SetHeader([] {
    const int top = std::exchange(PrintJob.lineY, PrintJob.pageHeight + PrintJob.lineHeight / 2);
    ReportLine_Rule();
    for (const char* line : definitions) {
      PrintJob.lineY += PrintJob.lineHeight;
      ReportText_At(PrintJob.textLeft, Align::Left, line);
    }
    PrintJob.lineY = top;
  });
}

std::string linesText(const std::vector<int>& lines) {  // "line 3", "lines 3, 7"
  constexpr std::size_t named = 12;
  std::string numbers;
  for (std::size_t n = 0; n < std::min(lines.size(), named); ++n) Str_AppendTo(numbers, ", ", std::to_string(lines[n]));
  return (lines.size() == 1 ? "line " : "lines ") + numbers + (lines.size() > named ? ", ..." : "");
}

void ImportDepositsReport(DepositFile file, const std::string& fileName) {
  std::ranges::stable_sort(file.deposits, [](const Deposit& a, const Deposit& b) {
    if (a.status != b.status) return a.status < b.status;
    return a.date != b.date ? a.date < b.date : Str_CompareNoCase(a.name, b.name) < 0;
  });
  const std::vector<int>& skipped = file.skippedLines;
  TableReport<Deposit> report(columns, {.name = "Import Deposits",
                                        .titles = {{{fileName, 0, Align::Left, Plain, 70}},
                                                   {Fmt("Transactions Processed : %zu", file.deposits.size()), 2},
                                                   {skipped.empty() ? ""
                                                                    : Fmt("Lines Skipped (too few fields) : %zu   (%s)",
                                                                          skipped.size(), linesText(skipped).c_str()),
                                                    2}},
                                        .none = "The file contains no deposits."});
  for (const auto sameStatus : Groups_Of(file.deposits, &Deposit::status)) {
    report.add(sameStatus);
    report.gap();
  }
  const auto draw = [&] {
    putDefinitionsOnEveryPage();
    report.draw();
  };
  PrintJob_Preview(draw, {.title = "Import Deposits"});
}
}  // namespace

void ImportPaymentDeposits(PaymentService service) {
  if (!MayChange(Right::Lunch))
    return WarningBox("You don't have the necessary privileges to update student lunch information.");
  if (!OpenFoodService()) return;
  const DepositFormat& format = depositFormatOf(service);
  const std::optional<fs::path> path = AskInputFile(format.prompt);
  std::string text;
  if (!path || !File_ReportOSError(File_ReadText(*path, text))) return;

  DepositFile file = readDeposits(text, format);
  if (file.deposits.empty() && text.find_first_of("\r\n") == text.npos)
    return WarningBox("Unexpected line endings.  Call QEL.");
  if (!file.linesOfOtherYears.empty())
    WarningBox("Date contains an inappropriate year.\n\nSee " + linesText(file.linesOfOtherYears) + " of the file.");
  if (!MemList_Follow()) return;
  findAccounts(file.deposits);
  if (const std::size_t limit = MemoryList.size(); file.deposits.size() >= limit) {
    WarningBox(Fmt(
        "There are more than %zu deposits in this import file.  Please split the file into two smaller files.", limit));
    file.deposits.resize(limit);
  } else {
    PostPaymentDeposits(file.deposits, format);
  }
  ImportDepositsReport(std::move(file), Text_FromUtf8(path->filename().string()));
}
