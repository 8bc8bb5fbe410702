#pragma once
// What the rows of a lunch account mean, be it a student's, a family's or a cash account. Money is whole cents.
#include <span>
#include <string>

#include "sql/tables/Sql_StudentLunch.h"

// LunchRow::type. Every other number is a purchase: the code of what was sold (meal_prices.h).
namespace LunchTransType {
enum : std::int16_t {
  Deposit,  // also a refund, which is negative, and last year's balance
  Transfer,
  StatusChange,  // this one and all that follow are notes without money
  ApplicationReceived,
  ApprovedForFree,
  ApprovedForReduced,
  DeniedDueToEarnings,
  DeniedOther,
  LetterGenerated,
  LetterSent,
  DirectCertification,
  ApprovedForFreeLastYear,
  ApprovedForReducedLastYear,
  DeclinedHawki = 20
};
}
// LunchRow::status of a deposit. Elsewhere it is a student's status: 'F' free, 'R' reduced, 'P' paying, 'A' adult.
constexpr char PaidCash = 'C', PaidByCheck = 'K', CarriedOver = 'I';
constexpr int CheckNumberLength = 5;

constexpr bool IsPurchaseTransaction(int type) {
  return type < 0 || (type > LunchTransType::ApprovedForReducedLastYear && type != LunchTransType::DeclinedHawki);
}
constexpr bool IsMoneyTransaction(int type) { return type <= LunchTransType::Transfer || IsPurchaseTransaction(type); }
bool IsDeterminationTransaction(int type);
constexpr int AllPricingGroups = 99;
inline bool ItemInPricingGroup(const LunchRow& row, int group) {
  return group == AllPricingGroups || row.priceGroup == group;
}

constexpr char statusLetter(char status) { return status == 'F' || status == 'R' || status == 'A' ? status : 'P'; }
std::string GetLunchTransTypeName(int type);
std::string GetLunchStatusName(char status);          // "Free Student"
std::string FormatLunchPaymentKind(const LunchRow&);  // "Cash", "Check # 1234", "Carryover"; otherwise the letter
inline std::string moneyText(std::int64_t cents) { return Num_DecimalText(cents, 2); }  // "-12.50"

// The order of all lists: by date, then deposits (larger ones first), then by type, then as they were entered.
bool lunchRowBefore(const LunchRow&, const LunchRow&);
std::int64_t balanceOf(std::span<const LunchRow>);  // the money of the rows that are not deleted
// The letter of the last status change up to the end of that day; if none, `before`. The rows are sorted by
// lunchRowBefore. Changes from before the school year's first calendar year don't count.
char statusOn(std::span<const LunchRow>, Seconds1904 day, char before);

// Ends every paper and e-mail that goes to a family.
extern const char* const NonDiscriminationStatement;
