#pragma once
// Window: the order of custom labels, and for whom they are printed. The label is also saved here.
#include "lists/labels/label_definition.h"

struct SavedLabel {  // what the label was read from; empty if it is new
  std::string name{};
  CustomLabelDefinition label{};
};

// Call before closing a window without printing. Asks "Save changes?" if there are any. False: it stays. `take` is
// called before saving, and may refuse what was typed.
bool LeaveLabel(
    const CustomLabelDefinition&, SavedLabel&, const FieldCatalogue&,
    const std::function<bool()>& take = [] { return true; });

// `picked`: the record numbers of a Random selection. OK calls `print`. The window stays open if that fails, as when it
// finds nobody, and while there are unsaved changes: printing doesn't lose the label.
void CustomListCriteriaDialog(CustomLabelDefinition&, std::vector<int>& picked, const FieldCatalogue&, SavedLabel&,
                              const std::function<bool()>& print);
