#pragma once
// The languages of ISO 639-2, one row per code, sorted by name.
#include "session/codes/code_table.h"

// Stored in a student's row for a language while the state's number for it is unknown. The states' numbers have at most
// four digits, so it is never one of them. It is neither shown nor filed.
constexpr int FirstLanguageKey = 10000;
constexpr std::int16_t LanguageKey(std::string_view isoCode) {  // three lowercase letters
  int key = 0;
  for (const char letter : isoCode) key = key * 26 + (letter - 'a');
  return static_cast<std::int16_t>(FirstLanguageKey + key);
}

// The code is the key, the text the ISO code, the second text an older two-letter code. Iowa shows ISO's own names.
extern const CodeTable IsoLanguages;
