#include "foodservice/lunch_rows.h"

#include <tuple>

#include "platform/days.h"
#include "session/session.h"

using namespace LunchTransType;

const char* const NonDiscriminationStatement =
    "In accordance with federal law and U.S. Department of Agriculture policy, this institution is prohibited from "
    "discriminating on the basis of race, color, national origin, sex, age, or disability.  To file a complaint of "
    "discrimination, write USDA, Director, Office of Adjudication, 1400 Independence Avenue SW, Washington, D.C. "
    "20250-9410 or call toll free (866) 632-9992 (voice).  Individuals who are hearing impaired or have speech "
    "disabilities may contact USDA through the Federal Relay Service at (800) 877-8339; or (800) 845-6136 (Spanish).  "
    "USDA is an equal opportunity provider and employer.";

bool IsDeterminationTransaction(int type) {
  return (type >= ApprovedForFree && type <= DeniedOther) ||
         (type >= DirectCertification && type <= ApprovedForReducedLastYear);
}

std::string GetLunchTransTypeName(int type) {
  switch (type) {
    case Deposit: return "Deposit";
    case Transfer: return "Transfer";
    case StatusChange: return "Status Change";
    case ApplicationReceived: return "Application Received";
    case ApprovedForFree: return "Determination Made - Approved for Free";
    case ApprovedForReduced: return "Determination Made - Approved for Reduced";
    case DeniedDueToEarnings: return "Determination Made - Denied Due to Earnings";
    case DeniedOther: return "Determination Made - Denied - Other";
    case LetterGenerated: return "Eligibility Letter Generated";
    case LetterSent: return "Eligibility Letter Sent";
    case DirectCertification: return "Direct Certification - Approved for Free";
    case ApprovedForFreeLastYear: return "Determination Made - Approved for Free Last Year";
    case ApprovedForReducedLastYear: return "Determination Made - Approved for Reduced Last Year";
    case DeclinedHawki: return "Declined hawk-i Information";
    default: return "???";
  }
}

std::string GetLunchStatusName(char status) {
  switch (status) {
    case 'F': return "Free Student";
    case 'R': return "Reduced Student";
    case 'A': return "Paying Adult";
    default: return "Paying Student";
  }
}

std::string FormatLunchPaymentKind(const LunchRow& row) {
  if (row.status == PaidCash) return "Cash";
  if (row.status == CarriedOver) return "Carryover";
  if (row.status != PaidByCheck) return row.status ? std::string(1, row.status) : "";
  return Str_Trim(row.check).empty() ? "Check" : "Check # " + Str_TrimTrailing(row.check);
}

bool lunchRowBefore(const LunchRow& a, const LunchRow& b) {
  if (a.date != b.date) return a.date < b.date;
  const auto key = [](const LunchRow& row) {
    const bool deposit = row.type == Deposit;
    return std::tuple(!deposit, deposit ? -std::int64_t{row.amount} : row.type, row.sequence == 0, row.sequence);
  };
  return key(a) < key(b);
}

std::int64_t balanceOf(std::span<const LunchRow> rows) {
  std::int64_t sum = 0;
  for (const LunchRow& row : rows)
    if (!row.deleted && IsMoneyTransaction(row.type)) sum += row.amount;
  return sum;
}

char statusOn(std::span<const LunchRow> rows, Seconds1904 day, char before) {
  char status = before;
  for (const LunchRow& row : rows) {
    if (row.date > Day_End(day)) break;
    if (row.type == StatusChange && !row.deleted && Date_SecondsToRecord(row.date).year >= CurrentSchoolYear)
      status = row.status ? row.status : 'P';
  }
  return status;
}
