#pragma once
// Tables of the rules that districts have of their own.
#include <vector>

#include "session/session.h"

namespace grades {
using Districts = std::vector<int>;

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
    if (row.districts.empty() || District_IsOneOf(row.districts)) return row.rule;
  return {};
}
}  // namespace grades
