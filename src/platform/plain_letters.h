#pragma once
#include <string_view>

// The letter without its accent, and a word processor's apostrophe as the plain one. The programs on this database find
// names by their plain letters, so they are stored like that; other programs, and the files of a state, may write the
// accents.
inline char PlainLetter(char letter) {
  if (letter == '\x92') return '\'';
  static constexpr std::string_view plain =
      "AAAAA\xC5\xC6\xC7"
      "EEEEIIII"
      "\xD0"
      "NOOOOO"
      "\xD7\xD8"
      "UUUUY"
      "\xDE\xDF"
      "aaaaa\xE5\xE6\xE7"
      "eeeeiiii"
      "\xF0"
      "nooooo"
      "\xF7\xF8"
      "uuuuy"
      "\xFE"
      "y";
  static_assert(plain.size() == 64);
  const auto code = static_cast<unsigned char>(letter);
  return code < 192 ? letter : plain[code - 192u];
}
