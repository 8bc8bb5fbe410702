#include "attendance/daily/edited_year.h"

#include <algorithm>

namespace attendance {
namespace {
constexpr std::size_t mostCodes = std::tuple_size_v<decltype(AttendanceRec::AttCodes)>;

std::vector<std::uint8_t> storedCodes(const EditedYear& year) {  // 0: a change without a code
  std::vector<std::uint8_t> codes;
  for (std::size_t n = 0; n < year.days.size(); ++n) {
    const EditedDay& day = year.days[n];
    const bool begins = n > 0 && isMemberDay(day.code) && !isMemberDay(year.days[n - 1].code);
    const bool ends = n + 1 < year.days.size() && isMemberDay(day.code) && !isMemberDay(year.days[n + 1].code);
    if (begins || day.entry) codes.push_back(day.entry ? static_cast<std::uint8_t>(StoredEntry + *day.entry) : 0);
    if (ends || day.withdrawal)
      codes.push_back(day.withdrawal ? static_cast<std::uint8_t>(StoredWithdrawal + *day.withdrawal) : 0);
  }
  return codes;
}

bool hasSameChanges(const EditedYear& a, const EditedYear& b) {
  return std::ranges::equal(a.days, b.days, [](const EditedDay& one, const EditedDay& other) {
    return isMemberDay(one.code) == isMemberDay(other.code) && one.entry == other.entry &&
           one.withdrawal == other.withdrawal;
  });
}
}  // namespace

EditedYear::EditedYear(const AttendanceRec& record) : lastLocation(record.LastLocation), former(record) {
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
  if (hasSameChanges(*this, EditedYear(former))) {
    record.AttCodes = former.AttCodes;
    return record;
  }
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
  const std::vector<std::uint8_t> stored = storedCodes(*this);
  const std::size_t codes = stored.size() - static_cast<std::size_t>(std::ranges::count(stored, 0));
  const std::vector<EnrollmentStatusChange> changes = statusChanges(record());
  const auto hasCode = [this](const EnrollmentStatusChange& change) {
    const EditedDay& day = days[change.dayNumber - 1];
    return (change.entry ? day.entry : day.withdrawal).has_value();
  };
  std::vector<std::string> problems;
  if (codes > mostCodes) problems.push_back("There are more than 20 status change codes.");
  if (codes != changes.size() || !std::ranges::all_of(changes, hasCode)) {
    problems.push_back(
        "Status changes don't match status change codes.  To take back a drop, choose Re-enter Student for the next "
        "day.");
    if (changes.size() > mostCodes) problems.push_back("There are more than 20 status changes.");
  }
  return problems;
}
}  // namespace attendance
