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

std::string Find_NobodyText(std::string_view typed) {
  return Fmt("\"%s\" was not found among those shown.", std::string(typed).c_str());
}
