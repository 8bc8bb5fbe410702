#include "platform/fields.h"
#include "platform/typed_number.h"

namespace {
constexpr IntRange anyNumber{std::numeric_limits<int>::min(), std::numeric_limits<int>::max()};
}  // namespace

void FieldText_Show(ItemId item, std::string_view text) {
  if (DlgItem_GetText(item) != text) DlgItem_SetTextNoFocus(item, text);
}

void FieldText_Show(ItemId item, std::string_view text, int longest) {
  DlgItem_LimitText(item, longest);
  FieldText_Show(item, text);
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
  const std::string text = Str_Trim(DlgItem_GetText(item));
  return text.empty() ? 0 : Num_FromDecimal(text, decimals, true);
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
  if (result == Typed::NotStorable) return DateNotStorableText;
  if (result == Typed::OtherYear && !otherYear.empty()) return otherYear;
  if (!refused.empty()) return refused;
  if (result == Typed::OtherYear) return Fmt("Enter a date from %d to %d.", rule.first, rule.last ? rule.last : 2040);
  return rule.longYear ? "Enter a date as month/day/year, such as 9/15/2017."
                       : "Enter a date as month/day/year, such as 9/15/17.";
}

std::string FieldText_RangesRefusal(std::span<const IntRange> ranges, int decimals) {
  const auto text = [=](int n) { return decimals ? Num_DecimalText(n, decimals) : std::to_string(n); };
  std::string allowed;
  for (const IntRange& each : ranges)
    Str_AppendTo(allowed, &each == &ranges.back() ? " or " : ", ",
                 each.low == each.high ? text(each.low) : text(each.low) + " to " + text(each.high));
  if (ranges.size() > 1) return "Enter " + allowed + ".";
  return (decimals ? "Enter a number from " : "Enter a whole number from ") + allowed + ".";
}
