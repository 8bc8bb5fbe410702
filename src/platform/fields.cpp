#include "platform/fields.h"

#include <charconv>

void FieldText_Show(ItemId item, std::string_view text) {
  if (DlgItem_GetText(item) != text) DlgItem_SetTextNoFocus(item, text);
}

bool FieldText_Number(ItemId item, std::int64_t& number) {
  const std::string text = DlgItem_GetText(item);
  const auto first = text.find_first_not_of(" +"), last = text.find_last_not_of(' ');
  number = 0;
  if (first == std::string::npos) return true;
  const auto [end, error] = std::from_chars(text.data() + first, text.data() + last + 1, number);
  return error == std::errc() && end == text.data() + last + 1;
}

Typed FieldText_Date(ItemId item, const DateRule& rule, Seconds1904& date) {
  std::string text = DlgItem_GetText(item);
  Seconds1904 typed = 0;
  const Typed result = Date_FromField(text, rule, typed);
  if (result <= Typed::Valid) date = typed;
  return result;
}
