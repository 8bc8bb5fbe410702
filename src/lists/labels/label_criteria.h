#pragma once
// Window: in which order custom labels are printed, and of whom. Here the label is also saved.
#include "lists/labels/label_definition.h"

struct SavedLabel {  // what the label was read from; nothing, if it is new
  std::string name{};
  CustomLabelDefinition label{};
};

// Before a window closes without labels: "Save changes?", if there are any. False: it stays. `isValid` is asked before
// they are saved.
bool MayLeaveLabel(
    const CustomLabelDefinition&, SavedLabel&, const FieldCatalogue&,
    const std::function<bool()>& isValid = [] { return true; });

// `picked`: the record numbers of a Random selection. OK calls `print`. The window stays if that fails, as when it
// finds nobody, and while there is something to save: the label is not gone once it is printed.
void CustomListCriteriaDialog(CustomLabelDefinition&, std::vector<int>& picked, const FieldCatalogue&, SavedLabel&,
                              const std::function<bool()>& print);
