#pragma once
// Builds lines of result files from texts and their positions.
#include <map>
#include <string>

using Places = std::map<int, std::string>;  // numbered from 1

inline std::string FixedLine(int length, const Places& texts) {
  std::string line(length, ' ');
  for (const auto& [at, text] : texts) line.replace(at - 1, text.size(), text);
  return line + "\r\n";
}

inline std::string FieldsLine(int count, char delimiter, Places texts) {
  std::string line;
  for (int at = 1; at <= count; ++at) line += texts[at] + (at < count ? std::string{delimiter} : "\r\n");
  return line;
}

inline Places With(Places changes, const Places& line) {
  changes.insert(line.begin(), line.end());
  return changes;
}

inline const Places ActOfAdams{{1, "04"},       {3, "ADAMS"}, {28, "JO"},  {89, "11"},
                               {227, "201604"}, {261, "24"},  {773, "79"}, {91, "-12345678"}};
inline const Places DsrOfAdams{{1, "MCA-III"}, {2, "20170412"}, {3, "M"},     {10, "08"},   {18, "0625000000001"},
                               {20, "Adams"},  {21, "Jo"},      {76, "AB"},   {77, "M"},    {78, "SSCO"},
                               {80, "85000"},  {84, "RSCO"},    {86, "4100"}, {90, "NOPS"}, {91, "-"},
                               {92, "125"},    {93, "B"},       {96, "XYZ"}};
