#include "platform/dates.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>
#include <thread>
#include <vector>

#include "platform/text.h"

namespace {
using namespace std::chrono;
constexpr sys_days start = year{1904} / January / 1;
constexpr auto i16 = [](auto n) { return static_cast<std::int16_t>(n); };

// Carries over what goes beyond a month or a year.
sys_days dayOf(int y, int m, int d) {
  const int months = std::max(0, y * 12 + m - 1);
  return sys_days(year{months / 12} / month(months % 12 + 1) / 1) + days(d - 1);
}

// The parts between the separators: -1 for an empty one, none for a text that is not a date.
std::vector<int> partsOf(std::string_view text) {
  std::vector<int> parts;
  for (;;) {
    const std::size_t end = std::min(text.find_first_of("/-."), text.size());
    const std::string part = Str_TrimTrailing(Str_TrimLeading(text.substr(0, end)));
    int n = -1;
    const char* const last = part.data() + part.size();
    if (part.size() > 4 || (!part.empty() && (std::from_chars(part.data(), last, n).ptr != last || n < 0))) return {};
    parts.push_back(n);
    if (end == text.size()) return parts;
    text.remove_prefix(end + 1);
  }
}

Clock systemClock;
int schoolYearOpen = 2017;
}  // namespace

Clock* clock_ = &systemClock;

Seconds1904 Clock::Now() const {
  const std::time_t now = std::time(nullptr);
  std::tm t{};
  localtime_r(&now, &t);
  return Date_RecordToSeconds(
      {i16(t.tm_year + 1900), i16(t.tm_mon + 1), i16(t.tm_mday), i16(t.tm_hour), i16(t.tm_min), i16(t.tm_sec)});
}
std::int64_t Clock::Milliseconds() const {
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}
void Clock::Wait(int time) { std::this_thread::sleep_for(milliseconds(time)); }

DateTimeFields Date_SecondsToRecord(Seconds1904 date) {
  const sys_days day = start + floor<days>(seconds(date));
  const year_month_day ymd(day);
  const auto time = static_cast<int>((seconds(date) - (day - start)).count());
  return {.year = i16(int(ymd.year())),
          .month = i16(unsigned(ymd.month())),
          .day = i16(unsigned(ymd.day())),
          .hour = i16(time / 3600),
          .minute = i16(time / 60 % 60),
          .second = i16(time % 60),
          .weekday = i16(weekday(day).c_encoding() + 1)};
}

Seconds1904 Date_RecordToSeconds(const DateTimeFields& f) {
  return (dayOf(f.year, f.month, f.day) - start) / seconds(1) + f.hour * 3600 + f.minute * 60 + f.second;
}

Seconds1904 Date_Now() { return clock_->Now(); }

std::string Date_ToText(Seconds1904 date, bool longYear) {
  if (!date) return {};
  const DateTimeFields f = Date_SecondsToRecord(date);
  return longYear ? Fmt("%02d/%02d/%04d", f.month, f.day, f.year) : Fmt("%02d/%02d/%02d", f.month, f.day, f.year % 100);
}

std::string Time_ToText(Seconds1904 time, bool withSeconds) {
  const DateTimeFields f = Date_SecondsToRecord(time);
  const int hour = f.hour % 12 ? f.hour % 12 : 12;
  const char* const half = f.hour < 12 ? "AM" : "PM";
  return withSeconds ? Fmt("%02d:%02d:%02d %s", hour, f.minute, f.second, half)
                     : Fmt("%02d:%02d %s", hour, f.minute, half);
}

void Date_SetSchoolYear(int firstYear) { schoolYearOpen = firstYear; }

int Date_FullYear(int year) {
  constexpr int yearsAhead = 14;  // a child who starts school graduates in 13 years
  if (year >= 100) return year;
  return 2000 + year <= schoolYearOpen + yearsAhead ? 2000 + year : 1900 + year;
}

std::string Date_FieldText(Seconds1904 date, bool longYear) {
  const int year = Date_SecondsToRecord(date).year;
  return Date_ToText(date, longYear || Date_FullYear(year % 100) != year);
}

int Date_DayOfWeek(int month, int day, int year) {
  if (!month && !day && !year) return Date_SecondsToRecord(Date_Now()).weekday - 1;
  return static_cast<int>(weekday(dayOf(Date_FullYear(year), month, day)).c_encoding());
}

int Date_AgeInYears(int month, int day, int year) {
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  const bool birthdayToCome = today.month < month || (today.month == month && today.day < day);
  return std::max(0, today.year - year - birthdayToCome);
}

Typed Date_FromField(std::string& text, const DateRule& rule, Seconds1904& date) {
  if (text.find_first_not_of(' ') == text.npos) {
    text.clear();
    date = 0;
    return rule.blank ? Typed::None : Typed::Refused;
  }
  const std::vector<int> parts = partsOf(text);
  if (parts.size() < 2 || parts.size() > 3 || parts[0] < 0 || parts[1] < 0) return Typed::Refused;

  const bool three = parts.size() == 3, noDay = !three && rule.noYear == NoYear::MonthAndYear;
  if (!three && rule.noYear == NoYear::Refused) return Typed::Refused;

  const int m = parts[0], d = noDay ? 1 : parts[1], typedYear = three || noDay ? parts.back() : -1;
  int y = rule.year + (m < 7);
  if (typedYear >= 0) y = typedYear < 1900 ? Date_FullYear(typedYear % 100) : typedYear;
  if ((rule.first && y < rule.first) || (rule.last && y > rule.last)) return Typed::OtherYear;
  if (!rule.rollOver && (m > 12 || d > 31 || !(year{y} / m / d).ok())) return Typed::Refused;

  const Seconds1904 seconds = Date_RecordToSeconds({i16(y), i16(m), i16(d)});
  if (seconds <= 0 || Date_SecondsToRecord(seconds).year > LastTypedYear) return Typed::Refused;
  if (rule.past && seconds > Date_Today()) return Typed::ToCome;
  date = seconds;
  text = Date_FieldText(date, rule.longYear);
  return Typed::Valid;
}

std::optional<Seconds1904> Date_FromTyped(std::string_view typed, int schoolYear, NoYear noYear) {
  std::string text(typed);
  Seconds1904 date = 0;
  if (Date_FromField(text, {schoolYear, noYear}, date) > Typed::Valid) return {};
  return date;
}

void Sys_WaitTicks(int ticks) { clock_->Wait((ticks * 100 + 5) / 6); }

Seconds1904 Date_Today() {
  const DateTimeFields now = Date_SecondsToRecord(Date_Now());
  return Date_RecordToSeconds({now.year, now.month, now.day});
}
