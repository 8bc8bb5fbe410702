#include "attendance/daily/edited_year.h"

#include <algorithm>

namespace attendance {
namespace {
constexpr std::size_t mostCodes = std::tuple_size_v<decltype(AttendanceRec::AttCodes)>;
constexpr int storedEntry = 200, storedWithdrawal = 100;  // plus the code

std::vector<std::uint8_t> storedCodes(const EditedYear& year) {
  std::vector<std::uint8_t> codes;
  for (const EditedDay& day : year.days) {
    if (day.entry) codes.push_back(static_cast<std::uint8_t>(storedEntry + *day.entry));
    if (day.withdrawal) codes.push_back(static_cast<std::uint8_t>(storedWithdrawal + *day.withdrawal));
  }
  return codes;
}
}  // namespace

EditedYear::EditedYear(const AttendanceRec& record) : lastLocation(record.LastLocation) {
  for (int day = 0; day < SchoolDayCount; ++day) days[day].code = record.AttendanceValue[day];
  std::vector<EnrollmentStatusChange> changes = statusChanges(record);
  changes.resize(std::min(changes.size(), mostCodes));
  for (const EnrollmentStatusChange& change : changes) {
    EditedDay& day = days[change.dayNumber - 1];
    (change.entry ? day.entry : day.withdrawal) = change.code;
  }
}

AttendanceRec EditedYear::record() const {
  AttendanceRec record{.LastLocation = lastLocation};
  std::ranges::transform(days, record.AttendanceValue.begin(), &EditedDay::code);
  const std::vector<std::uint8_t> codes = storedCodes(*this);
  std::copy_n(codes.begin(), std::min(codes.size(), mostCodes), record.AttCodes.begin());
  return record;
}

void EditedYear::mark(int dayIndex, Halves halves) {
  EditedDay& day = days[dayIndex];
  day.code = ComposeAttDayCode(halves, day.code);
  if (!isMemberDay(day.code)) day.entry = day.withdrawal = std::nullopt;
}

std::vector<std::string> EditedYear::statusChangeProblems() const {
  const std::size_t codes = storedCodes(*this).size();
  const std::vector<EnrollmentStatusChange> changes = statusChanges(record());
  const auto hasCode = [this](const EnrollmentStatusChange& change) {
    const EditedDay& day = days[change.dayNumber - 1];
    return (change.entry ? day.entry : day.withdrawal).has_value();
  };
  std::vector<std::string> problems;
  if (codes > mostCodes) problems.push_back("There are more than 20 status change codes.");
  if (codes != changes.size() || !std::ranges::all_of(changes, hasCode)) {
    problems.push_back("Status changes don't match status change codes.");
    if (changes.size() > mostCodes) problems.push_back("There are more than 20 status changes.");
  }
  return problems;
}
}  // namespace attendance
