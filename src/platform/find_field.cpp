#include "platform/find_field.h"

#include <algorithm>
#include <cctype>

#include "platform/text.h"

namespace {
// What the letters of Windows-1252 from 0xC0 on are without their accents. "?" is no letter.
constexpr std::string_view plainLetters = "AAAAAAACEEEEIIIIDNOOOOO?OUUUUYTSAAAAAAACEEEEIIIIDNOOOOO?OUUUUYTY";

std::string lettersOf(std::string_view text) {
  std::string letters;
  for (const char c : text) {
    const auto code = static_cast<unsigned char>(c);
    const char plain = code >= 0xC0 ? plainLetters[code - 0xC0] : c;
    if (std::isalnum(static_cast<unsigned char>(plain))) letters += plain;
  }
  return Str_UpperCopy(letters);
}
}  // namespace

int Find_Name(int count, const std::function<std::string(int)>& key, std::string_view typed) {
  const std::string exact = Str_UpperCopy(typed), letters = lettersOf(typed);
  int similar = -1;
  for (int n = 0; n < count && !letters.empty(); ++n) {
    const std::string name = key(n);
    if (name.starts_with(exact)) return n;
    if (similar < 0 && lettersOf(name).starts_with(letters)) similar = n;
  }
  return similar;
}

bool Find_IsOnly(int found, int count, const std::function<std::string(int)>& key, std::string_view typed) {
  const auto fits = [&](int n) {
    return Find_Name(
               1, [&](int) { return key(n); }, typed) == 0;
  };
  const auto isWhole = [&](int n) {
    const std::string name = key(n);
    return name.size() <= typed.size() || lettersOf(name.substr(typed.size(), 1)).empty();
  };
  if (found < 0) return false;
  const bool foundIsWhole = isWhole(found);
  for (int n = 0; n < count; ++n)
    if (n != found && fits(n) && (isWhole(n) || !foundIsWhole)) return false;
  return true;
}

std::string Find_NobodyText(std::string_view typed) {
  return Fmt("\"%s\" was not found among those shown.", std::string(typed).c_str());
}
