#pragma once
// How lists and labels compare values: the key that a value has, and the range that two typed texts stand for.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "platform/dates.h"

struct StudentSummaryRecord;

// Keys of one field compare with < and ==. Where letter case does not count they are in capitals.
using FieldKey = std::variant<double, std::string>;

enum class FieldKind : std::uint8_t {
  None,       // every value passes
  Text,       // each bound counts over its own length: S to S is all that begins with S
  Name,       // the same of a NameKey, but that one measures: From alone is that name and all behind it
  WholeText,  // the whole text lies between the bounds
  Contains,   // the text holds From
  Number,     // the whole number that a bound begins with; 0: none
  Decimal,
  YesNo,        // key 1 and 0; a bound is yes when it begins with Y or y, else no
  IsYes,        // the same, but equal to From
  Letter,       // the first character
  LunchStatus,  // the same, in the order free, reduced, paying
  Date,         // DateKey
  Day,          // the number of a school day; 0: none
  Grade,        // GradeKey
  Active,       // "A" and "I"; bounds also Y and N, and of adults C and D
  Chosen        // the code whose number is From
};

// Nothing typed is no limit; one value alone is meant; backwards is turned round.
// From alone means just that where one looks for something, as a bus or a city, and all from there on where one
// measures: names, decimals, dates and days. Neither of a number, date or day means who has none.
class KeyRange {
 public:
  KeyRange(FieldKind, std::string_view from, std::string_view to);
  bool holds(const FieldKey&) const;
  // As headings show the bounds: grades by name, dates as "03/15/18", all else as typed.
  const std::string& fromText() const { return fromText_; }
  const std::string& toText() const { return toText_; }

 private:
  FieldKind kind_;
  std::optional<FieldKey> from_, to_;  // none: no limit
  std::string fromText_, toText_;
};

bool IsNumber(FieldKind);

// With which From begins where somebody chooses a field: "Y" for a yes or no. To stays empty, so that N alone is N.
const char* FirstBound(FieldKind);

// Whether a text that is not empty is read as it was meant: "1o" would count as 1. For numbers and grades.
bool IsBound(FieldKind, std::string_view typed);

constexpr double NoDateKey = 19040101, InvalidDateKey = 0;  // the second lies in no range
double DateKey(int year, int month, int day);               // 20180315; NoDateKey without month or day
double DateKey(Seconds1904);
double DateKeyOfText(std::string_view);        // NoDateKey: empty, or no date
double MonthFirstDateKey(double key);          // 03152018: birthdays through the year
std::string NameKey(std::string_view name);    // "Moore, Ann": as names are sorted, last name first
double GradeKey(const StudentSummaryRecord&);  // KA to KG 0 to 6, then the grades; adults above all

// A date as it is typed into a criterion: without a year it lies in the school year's first, and 2/30 is 3/2.
DateRule CriterionDateRule();
std::optional<Seconds1904> CriterionDate(std::string_view typed);  // blank: 0; no date: none

std::optional<double> LeadingNumber(std::string_view);  // "3.5 A" is 3.5; none: it begins with no number
