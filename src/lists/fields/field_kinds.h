#pragma once
// How lists and labels compare values: each value has a key, and two typed texts give a range.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "platform/dates.h"

struct StudentSummaryRecord;

// Keys of one field compare with < and ==. Where letter case doesn't matter, they are in capitals.
using FieldKey = std::variant<double, std::string>;

enum class FieldKind : std::uint8_t {
  None,       // every value passes
  Text,       // compares as many letters as the bound has: S to S is all that begins with S
  Name,       // the same with a NameKey, but From without To is that name and all after it
  WholeText,  // the whole text is between the bounds
  Contains,   // the text contains From
  Number,     // the whole number that a bound begins with, or 0
  Decimal,
  YesNo,        // keys 1 and 0; a bound is yes if it begins with Y or y, otherwise no
  IsYes,        // the same, but only From counts
  Letter,       // the first character
  LunchStatus,  // the same, in the order free, reduced, paying
  Date,         // DateKey
  Day,          // the number of a school day; 0: none
  Grade,        // GradeKey
  Active,       // "A" and "I"; bounds may also be Y and N, or for adults C and D
  Chosen        // the code whose number is From
};

// If nothing is typed, there is no limit; for a number, date or day, it means those with none. Reversed bounds are
// swapped. From without To is only that value, as for a bus or a city. For names, decimals, dates and days, it is that
// value and all after it.
class KeyRange {
 public:
  KeyRange(FieldKind, std::string_view from, std::string_view to);
  bool holds(const FieldKey&) const;
  // The bounds as headings show them: grades by name, dates as "03/15/18", everything else as typed.
  const std::string& fromText() const { return fromText_; }
  const std::string& toText() const { return toText_; }

 private:
  FieldKind kind_;
  std::optional<FieldKey> from_, to_;  // none: no limit
  std::string fromText_, toText_;
};

bool IsNumber(FieldKind);

// What From contains when a field is chosen: "Y" for a yes or no. To stays empty, so that N is only N.
const char* FirstBound(FieldKind);

// Whether a number or grade, if not empty, is read as it was meant: "1o" would count as 1.
bool IsBound(FieldKind, std::string_view typed);

constexpr double NoDateKey = 19040101, InvalidDateKey = 0;  // InvalidDateKey is in no range
double DateKey(int year, int month, int day);               // 20180315; NoDateKey without month or day
double DateKey(Seconds1904);
double DateKeyOfText(std::string_view);        // NoDateKey: empty, or not a date
double MonthFirstDateKey(double key);          // 03152018: sorts birthdays through the year
std::string NameKey(std::string_view name);    // of "Moore, Ann": sorts by last name, then first
double GradeKey(const StudentSummaryRecord&);  // KA to KG are 0 to 6, then come the grades; adults last

// A date typed into a criterion: without a year, it is in the open school year, and 2/30 is 3/2.
DateRule CriterionDateRule();
std::optional<Seconds1904> CriterionDate(std::string_view typed);  // blank: 0; none: not a date

std::optional<double> LeadingNumber(std::string_view);  // "3.5 A" is 3.5; none: it begins with no number
