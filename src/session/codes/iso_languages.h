#pragma once
// The languages of ISO 639-2, one row a code, in the order of their names.
#include "session/codes/code_table.h"

// What stands for a language in a student's row while the state's number for it is unknown. The states' numbers have
// four digits, so it is never one of them: it is neither shown nor filed.
constexpr int FirstLanguageKey = 10000;
constexpr std::int16_t LanguageKey(std::string_view isoCode) {  // of three small letters
  int key = 0;
  for (const char letter : isoCode) key = key * 26 + (letter - 'a');
  return static_cast<std::int16_t>(FirstLanguageKey + key);
}

// The code is the key, the text the ISO code, the second text an older code of two letters. Iowa shows ISO's own names.
extern const CodeTable IsoLanguages;
