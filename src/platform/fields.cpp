#include "platform/fields.h"

namespace {
constexpr IntRange anyNumber{std::numeric_limits<int>::min(), std::numeric_limits<int>::max()};
}  // namespace

void FieldText_Show(ItemId item, std::string_view text, int longest) {
  DlgItem_LimitText(item, longest);
  DlgItem_SetTextNoFocus(item, text);
}

bool FieldText_Number(ItemId item, std::int64_t& number) {
  const std::optional<int> typed = Num_FromTyped(DlgItem_GetText(item), anyNumber);
  number = typed.value_or(0);
  return typed.has_value();
}

std::optional<int> FieldText_InRanges(ItemId item, std::span<const IntRange> ranges) {
  const std::optional<int> number = Num_FromTyped(DlgItem_GetText(item), anyNumber);
  return number && InRanges(ranges, *number) ? number : std::nullopt;
}

std::optional<std::int64_t> FieldText_Decimal(ItemId item, int decimals) {
  return Num_FromTyped(DlgItem_GetText(item), decimals);
}

// Something was inserted after the first decimal. A newly typed number has no more decimals than the old one.
bool FieldText_GoesOn(std::string_view decimals, std::string_view typed) {
  const auto [rest, other] = std::ranges::mismatch(decimals, typed);
  return typed.size() > decimals.size() && rest > decimals.begin() + decimals.find('.') + 1 &&
         typed.ends_with(std::string_view(rest, decimals.end()));
}

Typed FieldText_Date(ItemId item, const DateRule& rule, Seconds1904& date) {
  std::string text = DlgItem_GetText(item);
  Seconds1904 typed = 0;
  const Typed result = Date_FromField(text, rule, typed);
  if (result <= Typed::Valid) date = typed;
  return result;
}

std::string FieldText_DateRefusal(ItemId item, const DateRule& rule, std::string refused, std::string otherYear) {
  Seconds1904 ignored = 0;
  const Typed result = FieldText_Date(item, rule, ignored);
  if (result == Typed::ToCome)
    return "This date is in the future.  Enter the year with four digits, such as 9/15/1964.";
  if (result == Typed::OtherYear && !otherYear.empty()) return otherYear;
  if (!refused.empty()) return refused;
  if (result == Typed::OtherYear)
    return Fmt("Enter a date from %d to %d.", rule.first, rule.last ? rule.last : LastTypedYear);
  return rule.longYear ? "Enter a date as month/day/year, such as 9/15/2017."
                       : "Enter a date as month/day/year, such as 9/15/17.";
}

std::string FieldText_RangesRefusal(std::span<const IntRange> ranges, int decimals) {
  constexpr int unlimited = 1'000'000'000;  // a bound beyond it only keeps the number storable
  const auto text = [=](int n) { return decimals ? Num_DecimalText(n, decimals) : std::to_string(n); };
  std::vector<IntRange> allowed;
  for (const IntRange& each : ranges)
    if (!allowed.empty() && each.low == allowed.back().high + 1)
      allowed.back().high = each.high;
    else
      allowed.push_back(each);
  const std::string enter = decimals ? "Enter a number" : "Enter a whole number";
  if (const auto [low, high] = allowed.front(); allowed.size() == 1) {
    if (high < unlimited) return enter + " from " + text(low) + " to " + text(high) + ".";
    if (low > -unlimited) return enter + ", " + text(low) + " or more.";
    return enter + ", such as " + text(1'250) + ".";
  }
  std::string choices;
  for (const IntRange& each : allowed)
    Str_AppendTo(choices, &each == &allowed.back() ? " or " : ", ",
                 each.low == each.high ? text(each.low) : text(each.low) + " to " + text(each.high));
  return "Enter " + choices + ".";
}
