#include "students/grad_standards.h"

#include <utility>

#include "platform/text.h"

namespace {
constexpr std::pair<int, const char*> mcaLevels[] = {{1, "1"},   {2, "2"},   {3, "3"},   {4, "4"},
                                                     {104, "D"}, {105, "E"}, {113, "M"}, {116, "P"}};
constexpr std::string_view bstResults[] = {"  ", "PS", "XS", "PT", "XT", "PI", "XI", "EX", "NT", "NO", "PL", "NP"};
constexpr MainResultKind mainResults[] = {{"99880001", BstRecord, 'M'}, {"99880002", BstRecord, 'R'},
                                          {"99880003", BstRecord, 'W'}, {"99990001", McaRecord, 'M'},
                                          {"99990002", McaRecord, 'R'}, {"99990003", McaRecord, 'W'},
                                          {"99990004", McaRecord, 'S'}};
}  // namespace

const MainResultKind* FindMainResultKind(std::string_view testCode) {
  for (const MainResultKind& kind : mainResults)
    if (kind.code == testCode) return &kind;
  return nullptr;
}

std::string FormatScoreTenths(int tenths, bool always) {
  return tenths > 1000 && !always ? Fmt("%.0f", tenths / 10.) : Num_DecimalText(tenths, 1);
}

std::string McaLevelToText(int level) {
  for (const auto& [code, text] : mcaLevels)
    if (code == level) return text;
  return " ";
}

std::optional<int> TextToMcaLevel(std::string_view typed) {
  for (const auto& [code, text] : mcaLevels)
    if (typed == text) return code;
  return {};
}

std::string BstResultToText(int result) {
  return std::string(bstResults[result > 0 && result < std::ssize(bstResults) ? result : 0]);
}

std::optional<int> TextToBstResult(std::string_view typed) {
  const std::string capitals = Str_UpperCopy(typed);
  for (int result = 1; result < std::ssize(bstResults); ++result)
    if (capitals == bstResults[result] && capitals != "NO") return result;
  return {};
}
