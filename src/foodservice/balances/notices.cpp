#include "foodservice/balances/notices.h"

#include <algorithm>
#include <set>

#include "attendance/reports/report_options.h"
#include "foodservice/accounts/paper.h"
#include "foodservice/balances/balance_choice_fields.h"
#include "mail/mail_message.h"
#include "platform/ask_options.h"
#include "platform/print_question.h"
#include "platform/print_stop.h"
#include "platform/progress.h"
#include "reports/unreached.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/mailing.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
using Options = NoticeOptions;
constexpr int form = 314, ways = 3;
constexpr ItemId firstSelectBy = 2408, firstSortBy = 2405, replyTo = 1104;
constexpr std::size_t mostStudentsTwoUp = 15;

bool LowBalanceNoticesDialog(Options& options) {
  const DlgScope dialog(form);
  std::vector<std::string> buildings;
  for (int index = 0; index < BuildingCount; ++index) buildings.push_back(BuildingTable[index].Name.str());
  std::vector<Field<Options>> fields = balanceChoiceFields<Options>(firstSelectBy, ways);
  fields.insert(fields.end(),
                {Field_Radio(2401, 3, &Options::formHeight), Field_Radio(firstSortBy, 3, &Options::sortBy),
                 Field_Choice(2701, &Options::building, buildings, 0), Field_Check(1001, &Options::email),
                 Field_Check(1002, &Options::includeInactive),
                 Field_Text(replyTo, &Options::replyTo).when([](const Options& o) { return o.email; })});
  return Dlg_AskOptions(
      dialog, std::move(fields), options, [&](ItemId) { SortByGradeChoice = options.sortBy == Options::ByGrade; },
      [&] {
        const bool complete = !options.email || mail::isAddress(Str_Trim(options.replyTo));
        if (!complete) DlgItem_Refuse(replyTo, mail::NoReplyToAddress);
        return complete;
      });
}

// A family's notice goes home with its youngest student. Adults count as grade 0.
const StudentSummaryRecord& carrierOf(const BalanceAccount& account) {
  const auto order = [](int student) { return std::pair(GradeCodeK12Value(MemoryList[student].Grade), student); };
  return MemoryList[std::ranges::min(account.students, {}, order)];
}

std::optional<std::vector<BalanceAccount>> accountsFor(const Options& options, AccountBalances& balances) {
  std::vector<int> students = StudentsWithAccounts();
  std::erase_if(students,
                [&](int n) { return !(options.includeInactive || MemoryList[n].IsMember || balances.isAdult(n)); });
  std::optional<std::vector<BalanceAccount>> accounts = balances.select(students);
  if (!accounts) return {};
  std::erase_if(*accounts, [&](const BalanceAccount& account) {
    return options.building && carrierOf(account).DbBuildingNumber != BuildingNumberAt(options.building);
  });
  if (options.sortBy == Options::ByGrade)
    std::ranges::stable_sort(*accounts, {},
                             [](const BalanceAccount& a) { return GradeCodeK12Value(carrierOf(a).Grade); });
  if (options.sortBy == Options::ByAdvisor)
    std::ranges::stable_sort(*accounts, {}, [](const BalanceAccount& a) {
      return carrierOf(a).Homeroom ? Str_UpperCopy(AdvisorText(carrierOf(a))) : "";
    });
  return accounts;
}

std::vector<Notice> noticesOf(const std::vector<BalanceAccount>& accounts, ContactSource& contacts) {
  std::vector<Notice> notices;
  for (const BalanceAccount& account : accounts) {
    if (account.family) {
      notices.push_back({&account, *account.family});
      continue;
    }
    for (const ContactRecord& parent : AddresseesOf(contacts, StuRefNumOf(account.students.front())))
      notices.push_back({&account, parent});
  }
  return notices;
}

void drawFamily(const NoticeRun& run, const BalanceAccount& account) {
  textAt(column(4), "Family Account Balance: $ " + moneyText(account.balance));
  const int label = fromPaperEdge(3.7), amount = label + 8 * PrintJob.charWidth;
  const std::span<const int> students = account.students;
  const std::size_t listed =
      run.options.formHeight == Options::TwoUp ? std::min(students.size(), mostStudentsTwoUp) : students.size();
  for (const int student : students.first(listed)) {
    const StudentSummaryRecord& summary = MemoryList[student];
    down(1);
    textWithin(column(7), label - Text_PixelWidth(" Individual Balance: $"), FormatStudentName_Full(summary));
    textAt(label, "Individual Balance: $", Align::Right);
    textAt(amount, moneyText(run.balances.record(student).Balance), Align::Right);
    textAt(amount + 4 * PrintJob.charWidth, "Advisor: " + AdvisorText(summary));
    textAt(fromRight(21), "Gr: " + GradeLevelText(summary));
    textAt(fromRight(13), Fmt("Bldg: %d", summary.DbBuildingNumber));
  }
  if (listed == students.size()) return;
  down(1);
  textAt(column(7), Fmt("%zu more students totaling", students.size() - listed));
  textAt(amount, "$ " + moneyText(run.sumOf(students.subspan(listed))), Align::Right);
}

int messageLines() { return District_HasLongBalanceMessage() ? 12 : 8; }

bool fitsBelow(int top, const NoticeRun& run, const Notice& notice) {
  constexpr int otherLines = 15;  // the head, the balance and the statement
  const std::size_t students = notice.account->family ? notice.account->students.size() : 0;
  const int lines = otherLines + messageLines() + static_cast<int>(students) + (run.options.email ? 2 : 0);
  return top + lines * PrintJob.lineHeight <= PrintJob.pageHeight;
}

void PrintLowBalanceNotice(const NoticeRun& run, const Notice& notice) {
  const BalanceAccount& account = *notice.account;
  if (run.options.email && !run.willBeEmailed(notice)) {
    textAt(column(4), "*Unable To Email Notice");
    down(2);
  }
  drawNoticeHead({"Lunch Account Notice", run.greeting(account), run.options.message, 2, messageLines()});
  if (const int student = account.students.front(); account.family)
    drawFamily(run, account);
  else
    drawStudentBalance(MemoryList[student], run.balances.isAdult(student), account.balance);
  down(1.5);
  if (run.options.formHeight == Options::OneUp) return drawStatementAtFoot(column(4));
  PrintLunchUsdaStatement(column(4));
  if (run.options.formHeight == Options::WithAddress) drawAddressAndFoldMark(notice.addressee);
}

void PrintLowBalanceNotices(const NoticeRun& run) {
  constexpr double halfPage = 5.5, halfPageTop = 0.51, letterTop = 2.25;
  constexpr int manyNotices = 500;
  const int count = static_cast<int>(run.notices.size());
  Progress progress("Preparing the notices...", count >= manyNotices ? count : 0, !run.options.email);
  if (run.options.email) drawEmailSummary(run);
  bool pageIsUsed = run.options.email, lowerHalfIsFree = false;
  for (int n = 0; n < count; ++n) {
    if (run.notices[n].emailed) continue;
    if (n % 50 == 0 && !progress.Set(n)) return PrintJob_Stop();
    const bool twoUp = run.options.formHeight == Options::TwoUp;
    if (lowerHalfIsFree) lowerHalfIsFree = fitsBelow(fromFormTop(halfPageTop + halfPage), run, run.notices[n]);
    if (pageIsUsed && !lowerHalfIsFree) ReportLine_Next();
    pageIsUsed = true;
    if (!lowerHalfIsFree) ReportPage_SetHeader([] {});  // not the titles of the list of e-mails
    PrintJob.lineY = !twoUp ? PrintJob.lineY + inches(letterTop) + PrintJob.lineHeight
                            : fromFormTop(halfPageTop + (lowerHalfIsFree ? halfPage : 0));
    PrintLowBalanceNotice(run, run.notices[n]);
    lowerHalfIsFree = twoUp && PrintJob.lineY <= fromFormTop(halfPageTop + halfPage);  // a large family needs the page
  }
}

std::set<std::uint32_t> familiesWithEmail(const NoticeRun& run) {
  std::set<std::uint32_t> families;
  for (const Notice& notice : run.notices)
    if (!Str_Trim(notice.addressee.Email).empty()) families.insert(notice.addressee.FamRefNum);
  return families;
}

bool confirmEmail(const NoticeRun& run) {
  const auto families = static_cast<int>(familiesWithEmail(run).size());
  return Alert_Question(
             Alert::YesNo,
             {Fmt(families == 1 ? "The notice will be sent to %d family by e-mail.  Do you wish to proceed?"
                                : "The notices will be sent to %d families by e-mail.  Do you wish to proceed?",
                  families)}) == Answer::Yes;
}

// The paper notices can be printed only in this run: a new one would e-mail all others again.
bool confirmUnprinted(const NoticeRun& run) {
  const auto onPaper = static_cast<int>(std::ranges::count(run.notices, false, &Notice::emailed));
  if (onPaper == 0 || onPaper == std::ssize(run.notices)) return true;
  const std::string count =
      onPaper == 1 ? "1 notice that was not e-mailed has" : Fmt("%d notices that were not e-mailed have", onPaper);
  return Alert_Question(Alert::YesNo, {count + " not been printed.  To print them later, you would have to e-mail all "
                                               "families again.\n\nDo you wish to leave without printing?"}) ==
         Answer::Yes;
}
}  // namespace

std::string NoticeRun::greeting(const BalanceAccount& account) const {
  if (account.family) return Fmt("Dear %s %s", account.family->FirstName.c_str(), account.family->LastName.c_str());
  return greetingOf(MemoryList[account.students.front()], balances.isAdult(account.students.front()));
}

std::int64_t NoticeRun::sumOf(std::span<const int> students) const {
  std::int64_t sum = 0;
  for (const int student : students) sum += balances.record(student).Balance;
  return sum;
}
}  // namespace foodservice

using namespace foodservice;

void BuildLowBalanceNotices(const NoticeOptions& options) {
  std::optional<AccountBalances> balances = AccountBalances::load(options);
  const auto accounts = balances ? accountsFor(options, *balances) : std::nullopt;
  if (!accounts) return;
  if (accounts->empty()) return WarningBox("No account matches the selection.");
  NoticeRun run{options, *balances, noticesOf(*accounts, balances->contacts())};
  const PrintOptions print{.setup = {.narrow = true, .bodyPoints = 10}, .title = "Low Balance Notices"};
  const auto draw = [&] { PrintLowBalanceNotices(run); };
  if (options.email && !familiesWithEmail(run).empty()) {
    run.isProposal = true;
    if (!PrintJob_Show(draw, print, "&Email...") || !confirmEmail(run)) return;
    run.isProposal = false;
    emailNotices(run);
  }
  Printed printed = Printed::No;
  do printed = PrintJob_Preview(draw, print);
  while (printed != Printed::Yes && !confirmUnprinted(run));
  if (options.formHeight != NoticeOptions::WithAddress) return;
  std::vector<Addressee> addressees;
  for (const Notice& notice : run.notices)
    if (!notice.emailed) addressees.push_back({&carrierOf(*notice.account), notice.addressee});
  PreviewUnreached(printed, "Low Balance Notices", addressees);
}

void LaunchLowBalanceNotices() {
  if (!OpenFoodService()) return;
  if (!Login_IsDistrictLevel()) return WarningBox("Please log into the district to access Low Balance Notices.");
  NoticeOptions options{lastBalanceChoice(BalanceChoice::Balances)};  // a letter to everybody is never proposed
  options.formHeight = std::clamp<int>(Preferences.LowBalanceFormHeight, NoticeOptions::OneUp, NoticeOptions::TwoUp);
  options.sortBy = SortByGradeChoice ? NoticeOptions::ByGrade : NoticeOptions::ByName;
  options.includeInactive = Preferences.LowBalanceIncludeInactive;
  options.replyTo = Preferences.ReplyToAddress;
  if (!LowBalanceNoticesDialog(options)) return;
  Preferences.LowBalanceFormHeight = static_cast<std::int16_t>(options.formHeight);
  Preferences.LunchDays = static_cast<std::int16_t>(options.days);
  Preferences.LowBalanceIncludeInactive = options.includeInactive;
  Preferences.ReplyToAddress = options.replyTo;
  if (options.selectBy != BalanceChoice::AllAccounts)
    Preferences.LunchSelectBy = static_cast<std::int16_t>(options.selectBy);
  const std::optional<std::string> message = LunchNoticeMessageDialog();
  if (!message || !LoadForReport()) return;
  options.message = *message;
  BuildLowBalanceNotices(options);
}
