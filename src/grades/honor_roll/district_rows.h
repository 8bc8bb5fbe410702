#pragma once
// Tables of rules that differ by district.
#include <vector>

#include "session/district_rules.h"

namespace grades {
template <class Rule>
struct DistrictRow {
  bool (*holds)();  // null: applies to all districts without a row above this one
  Rule rule;
};
template <class Rule>
using DistrictRows = std::vector<DistrictRow<Rule>>;

template <class Rule>
Rule ruleOfDistrict(const DistrictRows<Rule>& rows) {  // an empty one if no row applies
  for (const DistrictRow<Rule>& row : rows)
    if (!row.holds || row.holds()) return row.rule;
  return {};
}
}  // namespace grades
