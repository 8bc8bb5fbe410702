#pragma once
// Names are written with accents and signs, or without: by users, by other programs and in the files of a state.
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

// As it is stored: the programs on this database find names by their plain letters. These are letters of their own
// there. A word processor's apostrophe is the plain one.
inline char PlainLetter(char letter) {
  constexpr std::string_view own = "\xC5\xC6\xC7\xD0\xD7\xD8\xDE\xDF\xE5\xE6\xE7\xF0\xF7\xF8\xFE";
  if (letter == '\x92') return '\'';
  return own.find(letter) == own.npos ? WithoutAccent(letter) : letter;
}

// What names are compared by: "OBRIEN" is "O'Brien".
inline std::string NameLetters(std::string_view name) {
  std::string letters;
  for (const char c : name)
    if (const char plain = WithoutAccent(c); std::isalnum(static_cast<unsigned char>(plain))) letters += plain;
  return Str_UpperCopy(letters);
}
