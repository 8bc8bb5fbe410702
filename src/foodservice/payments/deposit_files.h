#pragma once
// The files in which a payment service reports what parents have paid: one line per deposit, fields between commas.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/dates.h"

namespace foodservice {

enum class PaymentService { RevTrak, RSchoolToday };

// Field numbers start at 1 and skip fields without text or quotes. 0: the format has no such field.
struct DepositFormat {
  const char* prompt;
  const char* mark;  // stored on the account instead of a user and a check number
  int date, amount;
  int kind;             // begins with "F" for a family
  int family, student;  // their reference numbers; in the `kind` field, they follow its letter
  int name, firstName;
  int lastNeeded;
};
const DepositFormat& depositFormatOf(PaymentService);

struct Deposit {
  enum class Status { NoAccount, Waiting, Duplicate, Error, Locked, Updated };  // in the order of the report

  int line = 0;  // from 1
  bool isFamily = false;
  std::uint32_t refNum = 0;      // 0: the field holds none
  bool refNumMayBeCut = false;   // the file ends with its last digit
  Seconds1904 date = 0;          // 0: none, or refused
  std::int32_t cents = 0;        // 0: no amount
  std::string nameInFile, name;  // the payer's, as the service wrote it; the account's, if there is one
  Status status = Status::NoAccount;
};

struct DepositFile {
  std::vector<Deposit> deposits;
  std::vector<int> skippedLines;  // with too few fields; not counting empty lines
  std::vector<int> linesOfOtherYears;
};
DepositFile readDeposits(std::string_view file, const DepositFormat&);

}  // namespace foodservice
