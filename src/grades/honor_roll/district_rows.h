#pragma once
// Tables of the rules that districts have of their own.
#include <algorithm>
#include <vector>

#include "session/session.h"

namespace grades {
using Districts = std::vector<int>;
inline bool isOneOf(const Districts& districts) { return std::ranges::count(districts, DistrictNumber) > 0; }

template <class Rule>
struct DistrictRow {
  Districts districts;  // none: all that have no row above this one
  Rule rule;
};
template <class Rule>
using DistrictRows = std::vector<DistrictRow<Rule>>;

template <class Rule>
Rule ruleOfDistrict(const DistrictRows<Rule>& rows) {  // without a row: an empty one
  for (const DistrictRow<Rule>& row : rows)
    if (row.districts.empty() || isOneOf(row.districts)) return row.rule;
  return {};
}
}  // namespace grades
