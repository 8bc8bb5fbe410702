#pragma once
// Minnesota's results of the tests that count for graduation.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum : std::uint8_t { BstRecord = 2, McaRecord = 3 };  // the record types of Standards_Basic

// The main score of a state test is kept with the graduation standards, not with the other test scores.
struct MainResultKind {
  std::string_view code;
  std::uint8_t recordType;
  char subject;
};
const MainResultKind* FindMainResultKind(std::string_view testCode);  // null: an ordinary test

std::string FormatScoreTenths(int tenths, bool always = false);  // "72.5"; above 100 without decimal, unless always
std::string McaLevelToText(int level);                           // "3", "M"; a blank: no such level
std::optional<int> TextToMcaLevel(std::string_view);             // capitals only
std::string BstResultToText(int result);                         // "PS"; two blanks: none
std::optional<int> TextToBstResult(std::string_view);            // of those that users may enter, in any case
