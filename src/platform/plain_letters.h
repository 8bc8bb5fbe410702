#pragma once
// Users, other programs and state files write names with or without accents and punctuation.
#include <cctype>
#include <string>
#include <string_view>

#include "platform/text.h"

inline char WithoutAccent(char letter) {
  static constexpr std::string_view plain = "AAAAAAACEEEEIIIIDNOOOOO?OUUUUYTSaaaaaaaceeeeiiiidnooooo?ouuuuyty";
  static_assert(plain.size() == 64);
  const auto code = static_cast<unsigned char>(letter);
  return code < 192 ? letter : plain[code - 192u];
}

// The letter as it is stored: the programs on this database find names by plain letters. Those in `own` are separate
// letters there, and stay. A curly apostrophe becomes a plain one.
inline char PlainLetter(char letter) {
  constexpr std::string_view own = "\xC5\xC6\xC7\xD0\xD7\xD8\xDE\xDF\xE5\xE6\xE7\xF0\xF7\xF8\xFE";
  if (letter == '\x92') return '\'';
  return own.find(letter) == own.npos ? WithoutAccent(letter) : letter;
}

// Names are compared by these: "OBRIEN" equals "O'Brien".
inline std::string NameLetters(std::string_view name) {
  std::string letters;
  for (const char c : name)
    if (const char plain = WithoutAccent(c); std::isalnum(static_cast<unsigned char>(plain))) letters += plain;
  return Str_UpperCopy(letters);
}
