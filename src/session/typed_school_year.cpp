#include "session/typed_school_year.h"

#include "platform/text.h"

std::optional<int> SchoolYear_FromTyped(std::string_view typed) {
  const std::string text = Str_Trim(typed);
  if (!Str_IsDigits(text.substr(0, 2)) || (text.size() != 2 && text.size() != 5)) return {};
  const int first = Num_FromText(text.substr(0, 2));
  if (text.size() == 2) return first;
  const std::string next = text.substr(3);
  if (Str_IsDigits(text.substr(2, 1)) || !Str_IsDigits(next) || Num_FromText(next) != (first + 1) % 100) return {};
  return first;
}
