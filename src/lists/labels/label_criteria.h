#pragma once
// Window: in which order custom labels are printed, and of whom. Here the label is also saved.
#include "lists/labels/label_definition.h"

struct SavedLabel {  // what the label was read from; nothing, if it is new
  std::string name{};
  CustomLabelDefinition label{};
};

// `picked`: the record numbers of a Random selection. OK calls `select`, and the window stays if that fails, as when
// it finds nobody. False: cancelled.
bool CustomListCriteriaDialog(CustomLabelDefinition&, std::vector<int>& picked, const FieldCatalogue&, SavedLabel,
                              const std::function<bool()>& select);
