#include "foodservice/payments/deposit_files.h"

#include <charconv>
#include <cstdlib>

#include "platform/files.h"
#include "platform/text.h"
#include "session/session.h"

namespace foodservice {
namespace {
constexpr DepositFormat revTrak{.prompt = "Please open a RevTrak file:",
                                .mark = "RevT",
                                .date = 2,
                                .amount = 7,
                                .kind = 27,
                                .family = 27,
                                .student = 27,
                                .name = 6,
                                .firstName = 0,
                                .lastNeeded = 27};
constexpr DepositFormat rSchoolToday{.prompt = "Please open a rSchoolToday file:",
                                     .mark = "rST",
                                     .date = 1,
                                     .amount = 3,
                                     .kind = 4,
                                     .family = 5,
                                     .student = 6,
                                     .name = 7,
                                     .firstName = 8,
                                     .lastNeeded = 6};

constexpr std::int64_t largestAmount = 9'999'999;  // as in the Deposit dialog; more is another field's number
constexpr std::size_t longestName = 41;

std::vector<std::string> fieldsOf(std::string_view line) {
  std::vector<std::string> fields;
  TextReader values{std::string(line)}, asWritten{std::string(line)};
  for (std::string value, written; values.field(value, ',') && asWritten.field(written, ',', false);)
    if (!written.empty()) fields.push_back(value);
  const bool quotedAsAWhole = fields.size() == 1 && fields[0].size() < line.size();
  return quotedAsAWhole ? fieldsOf(fields[0]) : fields;
}

// 0 unless all digits: part of a number could be someone else's.
std::uint32_t refNumOf(std::string_view text) {
  std::uint32_t number = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  return error == std::errc{} && end == text.end() ? number : 0;
}

std::int32_t centsOf(std::string_view text) {
  const std::int64_t cents = Num_FromDecimal(text, 2).value_or(0);
  return std::abs(cents) <= largestAmount ? static_cast<std::int32_t>(cents) : 0;
}

Typed readDate(std::string_view field, Seconds1904& date) {
  std::string day = Str_Split(Str_Trim(field), ' ').front();  // a time of day may follow
  return Date_FromField(day, {.year = CurrentSchoolYear, .first = 1995, .last = 3000}, date);
}

void readLine(std::string_view line, int number, bool hasLineEnd, const DepositFormat& format, DepositFile& file) {
  const std::vector<std::string> fields = fieldsOf(line);
  const int count = static_cast<int>(fields.size());
  const auto field = [&](int n) -> std::string_view {
    return n >= 1 && n <= count ? std::string_view(fields[static_cast<std::size_t>(n - 1)]) : "";
  };
  const bool numberFollowsKind = format.kind == format.student;
  if (count < format.lastNeeded || (numberFollowsKind && field(format.kind).size() < 2))
    return file.skippedLines.push_back(number);

  Deposit deposit{.line = number, .isFamily = field(format.kind).starts_with('F')};
  const int account = deposit.isFamily ? format.family : format.student;
  const std::string_view digits = field(account).substr(numberFollowsKind);
  // If the kind is a number, an extra comma (as in 1,250.00) or an empty field has moved the others.
  const bool fieldsMoved = Num_FromDecimal(field(format.kind), 2).has_value() || Str_IsDigits(field(format.kind));
  if (deposit.isFamily)
    deposit.refNum = refNumOf(Str_Trim(digits));
  else if (!fieldsMoved && !digits.starts_with('0'))
    deposit.refNum = refNumOf(digits);
  deposit.refNumMayBeCut = !hasLineEnd && account == count && line.ends_with(digits);

  deposit.cents = centsOf(field(format.amount));
  if (readDate(field(format.date), deposit.date) == Typed::OtherYear) file.linesOfOtherYears.push_back(number);
  deposit.nameInFile = field(format.name);
  Str_AppendTo(deposit.nameInFile, ", ", field(format.firstName));
  deposit.nameInFile.resize(std::min(deposit.nameInFile.size(), longestName));
  deposit.name = deposit.nameInFile;
  file.deposits.push_back(std::move(deposit));
}
}  // namespace

const DepositFormat& depositFormatOf(PaymentService service) {
  return service == PaymentService::RevTrak ? revTrak : rSchoolToday;
}

DepositFile readDeposits(std::string_view rest, const DepositFormat& format) {
  DepositFile file;
  for (int number = 1; !rest.empty(); ++number) {
    const std::string_view line = rest.substr(0, rest.find_first_of("\r\n"));
    rest.remove_prefix(line.size());
    if (!Str_Trim(line).empty()) readLine(line, number, !rest.empty(), format, file);
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : !rest.empty());
  }
  return file;
}

}  // namespace foodservice
