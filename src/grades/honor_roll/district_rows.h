#pragma once
// Tables of the rules that districts have of their own.
#include <vector>

#include "session/district_rules.h"

namespace grades {
template <class Rule>
struct DistrictRow {
  bool (*holds)();  // null: in all districts that have no row above this one
  Rule rule;
};
template <class Rule>
using DistrictRows = std::vector<DistrictRow<Rule>>;

template <class Rule>
Rule ruleOfDistrict(const DistrictRows<Rule>& rows) {  // without a row: an empty one
  for (const DistrictRow<Rule>& row : rows)
    if (!row.holds || row.holds()) return row.rule;
  return {};
}
}  // namespace grades
