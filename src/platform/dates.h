#pragma once
// Dates and times as records and columns keep them: seconds since 1 January 1904, local time.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

using Seconds1904 = std::int64_t;  // 0: no date; negative: before 1904

struct DateTimeFields {
  std::int16_t year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
  std::int16_t weekday = 0;  // 1: Sunday
};
DateTimeFields Date_SecondsToRecord(Seconds1904);
Seconds1904 Date_RecordToSeconds(const DateTimeFields&);  // carries over: 2/30 is 3/2

Seconds1904 Date_Now();
Seconds1904 Date_Today();                                        // its first second
std::string Date_ToText(Seconds1904, bool longYear = false);     // "03/15/18" or "03/15/2018"; no date: empty
std::string Time_ToText(Seconds1904, bool withSeconds = false);  // "01:30 PM"
int Date_DayOfWeek(int month, int day, int year);                // 0: Sunday; all three 0: today
int Date_AgeInYears(int month, int day, int year);               // birthdays up to today; 0 for a future date

// A two-digit year is at most 14 years after the open school year begins: in 2017-18, from 1932 to 2031.
void Date_SetSchoolYear(int firstYear);
int Date_FullYear(int year);  // 100 and up stay as they are
// What a field shows: four digits where two would mean another year.
std::string Date_FieldText(Seconds1904, bool longYear = false);

// Dates as people type them: month, day and an optional year, separated by "/", "-" or ".". Without a year, a date is
// in the school year (January to June: in its second calendar year), or is refused, or has a month and year but no day:
// "3/18" is then March 1, 2018.
enum class NoYear { SpringOrFall, Refused, MonthAndYear };
struct DateRule {
  int year;  // in which the school year begins
  NoYear noYear = NoYear::SpringOrFall;
  bool blank = true;        // an empty field is accepted too
  bool rollOver = false;    // 2/30 is 3/2
  int first = 0, last = 0;  // the years accepted; 0: any
  bool longYear = false;    // the field then shows mm/dd/yyyy
  bool past = false;        // no day after today is accepted
};
inline constexpr DateRule BirthDateRule{.year = 0, .noYear = NoYear::Refused, .past = true};
enum class Typed { None, Valid, Refused, OtherYear, ToCome };  // the first two are accepted
constexpr int LastTypedYear = 2099;                            // a later one is a typo, such as 2206
// Rewrites the text as a field shows it.
Typed Date_FromField(std::string& text, const DateRule&, Seconds1904&);
// The same for plain text. Blank: 0; none: not a date.
std::optional<Seconds1904> Date_FromTyped(std::string_view, int schoolYear, NoYear = NoYear::SpringOrFall);

void Sys_WaitTicks(int ticks);  // sixtieths of a second, during which no event is handled

// All of this gets the time from here. Tests use a clock of their own.
class Clock {
 public:
  virtual ~Clock() = default;
  virtual Seconds1904 Now() const;
  virtual std::int64_t Milliseconds() const;  // since some moment
  virtual void Wait(int milliseconds);
};
extern Clock* clock_;
