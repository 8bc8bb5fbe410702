#include "foodservice/accounts/account_lines.h"

#include "session/rights.h"
#include "session/student_index.h"

namespace foodservice {
namespace {
using Line = const AccountLine&;

std::string typeText(Line line) {
  if (IsPurchaseTransaction(line.type)) return "";
  if (line.type == LunchTransType::StatusChange) return "Status Change to " + GetLunchStatusName(line.status);
  if (line.type == LunchTransType::Transfer && !line.partner.empty()) return "Transfer: " + line.partner;
  if (line.type != LunchTransType::Deposit) return GetLunchTransTypeName(line.type);
  if (line.status == CarriedOver) return "Carryover from last year";
  std::string text = line.amount < 0 ? "Refund" : "Deposit";
  Str_AppendTo(text, "   ", FormatLunchPaymentKind(line));
  return text;
}

// Both the name of a student's meal and the letter tell who is free or reduced.
std::string purchaseText(Line line, const MealPricesRecord& prices) {
  if (!IsPurchaseTransaction(line.type)) return "";
  if (IsStudentMealItem(line.type) && !MayRead(Right::Sensitive))
    return soldItem(line.type)->time == Breakfast ? "Breakfast" : "Lunch";
  return GetLunchItemName(line.type, line.priceGroup, prices);
}
std::string statusText(Line line) {
  return IsStudentMealItem(line.type) && MayRead(Right::Sensitive) ? FormatLunchPaymentKind(line) : "";
}

std::string studentText(Line line) {
  const int student = line.type == LunchTransType::Transfer ? MemList_FindStudent(line.stuRef) : 0;
  return student ? MemoryList[student].FirstName.str() + " " + MemoryList[student].LastName.str() : "";
}

std::string amountText(Line line) { return IsMoneyTransaction(line.type) ? "$ " + moneyText(line.amount) : ""; }
std::string balanceText(Line line) {
  return IsMoneyTransaction(line.type) && !line.deleted ? "$ " + moneyText(line.balance) : "";
}

AccountColumns columnsAround(const AccountColumns& middle) {
  AccountColumns columns{{"", 2, Align::Left, [](Line line) { return line.deleted ? "D" : ""; }},
                         {"Date", 11, Align::Left, [](Line line) { return Date_ToText(line.date, true); }},
                         {"User", 12, Align::Left, [](Line line) { return line.location.str(); }}};
  columns.insert(columns.end(), middle.begin(), middle.end());
  return columns;
}
const ListColumn<AccountLine> typeColumn{"Transaction Type", 0, Align::Left, typeText},
    amountColumn{"Amount", 11, Align::Right, amountText}, balanceColumn{"Balance", 11, Align::Right, balanceText};
}  // namespace

std::vector<AccountLine> linesOf(const LunchAccount& account) {
  const bool withNotes = MayRead(Right::Sensitive);
  std::vector<AccountLine> lines;
  std::int64_t balance = 0;
  for (std::size_t at = 0; at < account.rows().size(); ++at) {
    const LunchRow& row = account.rows()[at];
    balance += balanceOf({&row, 1});
    if (withNotes || IsMoneyTransaction(row.type)) lines.push_back({row, at, balance});
  }
  return lines;
}

AccountColumns purchaseColumns(const MealPricesRecord& prices) {
  return columnsAround({typeColumn,
                        {"Purchase", 21, Align::Left, [&prices](Line line) { return purchaseText(line, prices); }},
                        {"Status", 6, Align::Left, statusText},
                        amountColumn,
                        balanceColumn});
}

AccountColumns familyColumns() {
  return columnsAround({typeColumn, {"Student", 26, Align::Left, studentText}, amountColumn, balanceColumn});
}

AccountColumns statusColumns() { return columnsAround({{"Status Change", 0, Align::Left, typeText}}); }
}  // namespace foodservice
