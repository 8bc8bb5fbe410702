#pragma once
// Tables of ordinary items, placed by one drop. Positions are relative to the drop.
#include <vector>

#include "forms/designer/form_editor.h"

namespace forms {
std::vector<FormItem> EthnicityGrid(const FormType&);
bool PlaceEthnicityGrid(FormEditor&, const Rect& drop);

// Days present, days absent and times tardy, with a column for each term. On report cards, the year's total is last.
enum class GridOf { Quarters, Trimesters };
std::vector<FormItem> AttendanceGrid(const FormType&, GridOf);

template <GridOf terms>
bool PlaceAttendanceGrid(FormEditor& editor, const Rect& drop) {
  editor.addAll({drop.left, drop.top}, AttendanceGrid(editor.form().type, terms));
  return true;
}
}  // namespace forms
