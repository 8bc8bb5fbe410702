#pragma once
// Tables of ordinary items that one drop places. Places are relative to the drop.
#include <vector>

#include "forms/designer/form_editor.h"

namespace forms {
std::vector<FormItem> EthnicityGrid(const FormType&);
bool PlaceEthnicityGrid(FormEditor&, const Rect& drop);

// Days present, days absent and times tardy, a column for each term. Those of report cards end with the year's total.
enum class GridOf { Quarters, Trimesters };
std::vector<FormItem> AttendanceGrid(const FormType&, GridOf);

template <GridOf terms>
bool PlaceAttendanceGrid(FormEditor& editor, const Rect& drop) {
  editor.addAll({drop.left, drop.top}, AttendanceGrid(editor.form().type, terms));
  return true;
}
}  // namespace forms
