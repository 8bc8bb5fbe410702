#pragma once
// What the Discipline Query and the Discipline Summary count.
#include <array>
#include <bitset>

#include "discipline/discipline_records.h"

namespace discipline {
struct CodeChoice {
  enum Kind { All = 1, Selected } kind = All;
  std::bitset<LastDisciplineCode + 1> codes = {};
  bool operator==(const CodeChoice&) const = default;

  bool has(int code) const { return kind == All || codes[code]; }
  bool singlesOut(int code) const { return kind == Selected && codes[code]; }
};

struct Match {
  CodeChoice violations, consequences;
  enum Field { Both = 1, First, Second } field = Both;  // where a consequence counts
  bool operator==(const Match&) const = default;

  bool operator()(const DisciplineRec&) const;
};

struct Totals {
  std::array<int, LastDisciplineCode + 1> violations{}, consequences{};  // by code
  std::vector<std::pair<std::string, int>> persons;  // spelled as first entered; outer blanks and case don't matter
};
Totals TotalsOf(std::vector<DisciplineRec>);
}  // namespace discipline
