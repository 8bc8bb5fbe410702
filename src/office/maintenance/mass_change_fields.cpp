#include "office/maintenance/mass_change_fields.h"

#include <algorithm>
#include <limits>

#include "session/codes/student_codes.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "students/records/district_defaults.h"

namespace {
std::optional<Value> numberOf(const std::string& typed, IntRange range) {
  const std::string digits = Str_Trim(typed);
  const auto number = digits.empty() ? 0 : Str_IsDigits(digits) ? Num_FromDecimal(digits, 0).value_or(-1) : -1;
  return number >= range.low && number <= range.high ? std::optional(Arg(number)) : std::nullopt;
}

std::optional<Value> dateOf(std::string& typed) {
  Seconds1904 date = 0;
  const DateRule rule{.year = CurrentSchoolYear};
  return Date_FromField(typed, rule, date) <= Typed::Valid ? std::optional(Arg_Date(date)) : std::nullopt;
}

std::optional<Value> credentialOf(std::string& typed) {  // accepts its letter, or the name that replaces it
  const auto rows = DiplomaCategory().rows;
  const auto row = std::ranges::find_if(
      rows, [&](const CodeRow& r) { return typed == r.text || typed == DiplomaCategory().desc(r.code); });
  if (typed.empty() || typed == " ") return Arg(0);
  if (row == rows.end()) return {};
  typed = DiplomaCategory().desc(row->code);
  return Arg(row->code);
}

// Never after the first day of school, or students would lack their first days.
std::string entryDate() {
  const Seconds1904 september = Date_RecordToSeconds({CurrentSchoolYear, 9, 1});
  const auto calendar = SchoolCalendar::load();
  const Seconds1904 first = calendar ? calendar->date(1) : 0;
  return Date_ToText(first ? std::min(first, september) : september, true);
}
}  // namespace

std::optional<Value> MassChangeField::valueOf(std::string& typed) const {
  if (kind == Number) return numberOf(typed, range);
  if (kind == Date) return dateOf(typed);
  if (kind == Credential) return credentialOf(typed);
  return std::ssize(typed) <= range.high ? std::optional(Arg(typed)) : std::nullopt;
}

bool MassChangeField::isEmpty(const Value& value) const {
  if (kind == Text) return Str_Trim(value.s).empty();
  return !hasDefault && (kind == Date ? value.t == 0 : value.i == 0);
}

std::vector<MassChangeField> MassChangeFields() {
  using enum MassChangeField::Kind;
  const TableName *students = &names::Students, *personal = &names::StuContactRefOther, *lines = &names::Marss;
  const int year = CurrentSchoolYear;
  const bool all = true, notIowa = StateSelector != Iowa, nebraska = StateSelector == Nebraska,
             marss = StateSelector == Minnesota && StateDataWritableFlag;
  const std::string entry = entryDate();
  const char* const dateText = "Enter a date as month/day/year, such as 9/15/17.";
  constexpr IntRange anyDistrict{0, std::numeric_limits<std::int32_t>::max()};
  // clang-format off
  const std::pair<bool, MassChangeField> fields[] = {
      {all, {"Building Number", "Building numbers", students, "BuildingNumber", Number, LoggedInBuildingText,
             {0, 99999}, "Building numbers must be between 0 & 99999, inclusive (5 digits)."}},
      {notIowa, {"Resident District Number", "Resident District Numbers", students, "ResidentDistrict", Number,
                 std::to_string(StudentDataRuleValue()), anyDistrict, "Please enter a number.", true}},
      {notIowa, {"Attending District Number", "Attending District Numbers", students, "AttendingDistrict", Number,
                 std::to_string(OwnDistrict()), anyDistrict, "Please enter a number.", true}},
      {all, {"Graduation Date", "Graduation Dates", personal, "GraduationDate", Date, Fmt("06/01/%d", year + 1), {}, dateText,
             false, nullptr, true}},
      {all, {"Entry Date Into District", "Entry Dates - district", personal, "EntryDateDistrict", Date,
             entry, {}, dateText}},
      {all, {"Entry Date Into School", "Entry Dates - school", personal, "EntryDateSchool", Date,
             entry, {}, dateText}},
      {StateSelector == Wisconsin,
       {"HS Completion Credential", "HS Completion Credential", students, "IA_DiplomaCategory", Credential, "", {},
        "Valid HS Completion Credential values are ' ', 'R', 'E', and 'C'."}},
      {all, {"Resident", "Resident numbers", students, "ResidentStatus", Number, "0",
             {0, 9}, "Resident numbers must be between 0 and 9."}},
      {notIowa && !nebraska, {"County", "County numbers", students, "County", Number, "0",
                              {0, 99}, "County numbers must be between 0 and 99."}},
      {nebraska, {"FTE %", "FTE percentages", students, "County", Number, "100",
                  {0, 100}, "FTE percentages must be between 0 and 100."}},
      {all, {"Locker", "Lockers", students, "LockerNumber", Text, "", {0, 5}, "The specified Locker was too long."}},
      {all, {"Locker Combination", "Locker Combinations", students, "LockerCombination", Text, "",
             {0, 6}, "The specified Combination was too long."}},
      {all, {"Advisor", "Advisor", students, "Homeroom", Number, "0", {0, 99}, "Advisor must be between 0 & 99."}},
      {marss, {"MARSS Percent Enrolled", "MARSS Percent Enrolled", lines, "PercentEnrolled", Number, "100",
               {0, 999}, "Percent Enrolled must be between 0 & 999."}},
      {marss, {"MARSS State Aid Category", "MARSS State Aid Category", lines, "StateAidCategory", Number, "0",
               {0, 99}, "State Aid Category must be between 0 & 99."}},
      {marss, {"MARSS Resident District", "MARSS Resident District", lines, "ResidentDistrictNumber", Number, "0",
               {0, 9999}, "Resident Dist must be between 0 & 9999."}},
      {marss, {"MARSS Resident District Type", "MARSS Resident District Type", lines, "DistrictType", Number, "1",
               {0, 99}, "Resident Dist Type must be between 0 & 99."}},
      {marss, {"MARSS Transporting District", "MARSS Transporting District", lines, "TransportingDistNum", Number, "0",
               {0, 9999}, "Transporting Dist must be between 0 & 9999.", false, "TransportationDistrictNumber"}},
      {marss, {"MARSS Transporting District Type", "MARSS Transporting District Type", lines, "TransportingDistType",
               Number, "0", {0, 99}, "Transporting Dist Type must be between 0 & 99.", false,
               "TransportationDistrictType"}},
      {nebraska,
       {"Graduation Year", "Graduation Year", personal, "GradYear", Number, std::to_string(year + 1), {year, year + 20},
        Fmt("Grad Year values must be between %d and %d, inclusive.", year, year + 20)}}};
  // clang-format on
  std::vector<MassChangeField> offered;
  for (const auto& [isOffered, field] : fields)
    if (isOffered) offered.push_back(field);
  return offered;
}
