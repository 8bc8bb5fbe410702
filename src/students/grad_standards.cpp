#include "students/grad_standards.h"

#include <utility>

#include "platform/text.h"

namespace {
constexpr std::pair<int, const char*> mcaLevels[] = {{1, "1"},   {2, "2"},   {3, "3"},   {4, "4"},
                                                     {104, "D"}, {105, "E"}, {113, "M"}, {116, "P"}};
}

std::string FormatScoreTenths(int tenths, bool always) {
  return tenths > 1000 && !always ? Fmt("%.0f", tenths / 10.) : Num_DecimalText(tenths, 1);
}

std::string McaLevelToText(int level) {
  for (const auto& [code, text] : mcaLevels)
    if (code == level) return text;
  return " ";
}
