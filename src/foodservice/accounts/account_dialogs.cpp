#include "foodservice/accounts/account_dialogs.h"

#include <algorithm>
#include <map>

#include "platform/recent_date.h"
#include "reports/date_prompt.h"
#include "session/draft.h"
#include "session/session.h"
#include "sql/tables/Sql_SysInfo.h"

using namespace LunchTransType;

namespace {
constexpr ItemId dateField = 1101;

struct DepositEntry {
  enum { Cash = 1, Check };
  enum { ToFamily = 1, ToStudent };
  Seconds1904 date = 0;
  std::int32_t cents = 0;
  int paidBy = Check, target = ToFamily;
  std::string check = {};
  bool operator==(const DepositEntry&) const = default;
};
constexpr int depositForm = 310, familyDepositForm = 344;
constexpr ItemId amountField = 1102, checkField = 1103, cash = 2401, byCheck = 2402, lastChoice = 2404;
constexpr int mostUnaskedCents = 20'000;
constexpr IntRange acceptedCents{1, 9'999'999};

Field<DepositEntry> checkNumber() {
  Field<DepositEntry> field = Field_Text(checkField, &DepositEntry::check, 255);
  field.take = [take = field.take](DepositEntry& entry) {
    return DlgItem_GetText(checkField).size() <= CheckNumberLength && take(entry);
  };
  field.refused = "Check number cannot be longer than 5 characters.";
  return std::move(field).when([](auto& e) { return e.paidBy == DepositEntry::Check; });
}

bool confirmAmount(std::int32_t cents) {
  const std::string question =
      Fmt("The amount you entered is $%s.  Are you sure you want to proceed?", moneyText(cents).c_str());
  return cents <= mostUnaskedCents || Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}

std::optional<FamilyDeposit> askDeposit(int form, Money money) {
  static RecentDate lastDate;
  const DlgScope dialog(form);
  Win_SetTitle(dialog, money == Money::Deposit ? "Deposit" : "Refund");
  const std::string amountExpected = FieldText_RangesRefusal({&acceptedCents, 1}, 2);
  std::vector<Field<DepositEntry>> table{
      Field_Date(dateField, &DepositEntry::date, lunchDateRule(1), "", NotInSchoolYearText),
      Field_Cents(amountField, &DepositEntry::cents, {0, acceptedCents.high}, amountExpected),  // 0: nothing yet
      Field_Radio(cash, 2, &DepositEntry::paidBy), checkNumber()};
  if (form == familyDepositForm) table.push_back(Field_Radio(2403, 2, &DepositEntry::target));
  Fields<DepositEntry> fields(std::move(table));
  DepositEntry entry{lastDate.proposed()};
  fields.Show(entry);
  DlgItem_SelectText(amountField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (!fields.Accept(hit, entry)) continue;
    // Selects the field that the user types in next.
    if (hit >= cash && hit <= lastChoice && entry.cents == 0)
      DlgItem_SelectText(amountField);
    else if (hit == byCheck)
      DlgItem_SelectText(checkField);
    if (hit == OK && !fields.changed) return {};
    if (hit == OK && entry.cents == 0) {
      DlgItem_Refuse(amountField, "Please enter the amount.");
      continue;
    }
    if (hit == OK && confirmAmount(entry.cents)) break;
    if (hit == OK) DlgItem_SelectText(amountField);  // what is typed next replaces the amount
  }
  lastDate.choose(entry.date);  // only now: otherwise a date typed by mistake would be proposed from then on
  const bool isCheck = entry.paidBy == DepositEntry::Check;
  return FamilyDeposit{{.date = entry.date,
                        .amount = money == Money::Refund ? -entry.cents : entry.cents,
                        .type = Deposit,
                        .status = isCheck ? PaidByCheck : PaidCash,
                        .check = isCheck ? entry.check : ""},
                       entry.target == DepositEntry::ToFamily};
}

struct NoteEntry {
  Seconds1904 date = 0;
  int kind = 0;
  bool operator==(const NoteEntry&) const = default;
};

std::vector<std::int16_t> noteTypes(NoteFor owner) {
  std::vector<std::int16_t> types{
      ApplicationReceived, ApprovedForFree, ApprovedForFreeLastYear, ApprovedForReduced, ApprovedForReducedLastYear,
      DeniedDueToEarnings, DeniedOther,     LetterGenerated,         LetterSent};
  if (owner == NoteFor::Student)
    types.push_back(DirectCertification);
  else if (StateSelector == Iowa)
    types.push_back(DeclinedHawki);
  return types;
}

std::string noteChoice(std::int16_t type) {
  if (type == LetterGenerated) return "Eligibility Notification Letter Generated";
  if (type == LetterSent) return "Eligibility Notification Letter Sent";
  return GetLunchTransTypeName(type);
}

std::string withLineEnds(std::string text, char from, char to) {
  std::ranges::replace(text, from, to);
  return text;
}

std::optional<LunchNoticeMessage> readNoticeMessage(bool) {
  SqlErrorList e;
  LunchNoticeMessage message;
  if (SqlSucceeded(SqlFetchAll_SysInfo_LunchNoticeMsg(e, message))) return message;
  DisplaySqlError("Error reading SYSINFO Lunch Notice Message data.", e, SqlTextAlone);
  return {};
}

bool writeNoticeMessage(const LunchNoticeMessage& message, const LunchNoticeMessage&) {
  SqlErrorList e;
  if (SqlSucceeded(SqlUpdate_SysInfo_LunchNoticeMsg(e, message))) return true;
  DisplaySqlError("Error saving SYSINFO Lunch Notice Message data.", e);
  WarningBox("An error occurred updating the Lunch Notice Message.  Changes may not have been saved.");
  return false;
}
}  // namespace

DateRule lunchDateRule(int yearsBefore) {
  return {.year = CurrentSchoolYear,
          .blank = false,
          .first = CurrentSchoolYear - yearsBefore,
          .last = CurrentSchoolYear + 1};
}

std::optional<LunchRow> NewStudentDepositDialog(Money money) {
  const std::optional<FamilyDeposit> deposit = askDeposit(depositForm, money);
  return deposit ? std::optional(deposit->row) : std::nullopt;
}

std::optional<FamilyDeposit> NewFamilyDepositDialog() { return askDeposit(familyDepositForm, Money::Deposit); }

std::optional<Seconds1904> StatusChangeEffectiveDateDialog(const DateQuestion& question) {
  static RecentDate lastDate;
  DatePrompt prompt{std::string(question.title), std::string(question.prompt), lunchDateRule(question.yearsBefore), "",
                    NotInSchoolYearText};
  if (prompt.title.empty()) prompt.title = "Status Change Effective Date";
  if (prompt.text.empty())
    prompt.text =
        "Enter the date this status change became effective.  All transactions since the effective date will be "
        "updated to the new status and the account balance will be adjusted.";
  const std::optional<Seconds1904> date = PromptDate(prompt, question.date.value_or(lastDate.proposed()));
  if (date && !question.date) lastDate.choose(*date);
  return date;
}

std::optional<Seconds1904> LunchStatusChangeDateDialog() {
  return StatusChangeEffectiveDateDialog(
      {.title = "Lunch Status Change - Effective Date", .date = 0, .yearsBefore = 0});
}

std::optional<Seconds1904> AskDeterminationDate() {
  return StatusChangeEffectiveDateDialog(
      {"Determination Made", "Please enter the Determination Made date for this status change.", 0});
}

std::optional<LunchRow> LunchStatusRecordDialog(NoteFor owner) {
  static std::map<NoteFor, RecentDate> lastDates;  // a family's may be in a year that a student's may not
  RecentDate& lastDate = lastDates[owner];
  const DlgScope dialog(520);
  const std::vector<std::int16_t> types = noteTypes(owner);
  std::vector<std::string> choices;
  std::ranges::transform(types, std::back_inserter(choices), noteChoice);
  Fields<NoteEntry> fields({Field_Date(dateField, &NoteEntry::date, lunchDateRule(owner == NoteFor::Family ? 2 : 0), "",
                                       NotInSchoolYearText),
                            Field_Choice(2701, &NoteEntry::kind, choices, 0)});
  NoteEntry entry{lastDate.proposed()};
  fields.Show(entry);
  DlgItem_SelectText(dateField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (!fields.Accept(hit, entry)) continue;
    lastDate.choose(entry.date);
    if (hit == OK) return LunchRow{.date = entry.date, .type = types[entry.kind]};
  }
}

bool BalanceDiscrepancyDialog() {
  const DlgScope dialog(311);
  return Win_Asks(dialog);
}

// The user may print another text just for today, and locks nobody out: the stored one changes only with Save.
std::optional<std::string> LunchNoticeMessageDialog() {
  constexpr ItemId messageField = 1101, saveButton = 1061, readOnlyMark = 2702;
  Draft<LunchNoticeMessage> message({.what = "the text of the notices",
                                     .right = Right::Lunch,
                                     .tables = {&names::SysInfo_LunchNoticeMsg},
                                     .read = readNoticeMessage,
                                     .write = writeNoticeMessage});
  if (!message.open()) return {};
  const DlgScope dialog(312);
  message.showAccess(readOnlyMark);
  DlgItem_LimitText(messageField, LunchNoticeMessage::Max);
  const auto show = [&] {
    DlgItem_SetText(messageField, withLineEnds(message.now.str(), '\r', '\n'));
    DlgItem_SelectText(messageField, LunchNoticeMessage::Max, LunchNoticeMessage::Max);
  };
  show();
  for (;;) {
    DlgItem_Enable(saveButton, MayChange(Right::Lunch) && message.changed());
    const ItemId hit = Dlg_Modal();
    message.now = withLineEnds(DlgItem_GetText(messageField), '\n', '\r');
    if (hit == Cancel) return {};
    if (hit == OK) return message.now.str();
    if (hit != saveButton) continue;
    message.save();
    show();
  }
}
