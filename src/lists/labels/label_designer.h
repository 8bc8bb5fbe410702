#pragma once
// Window: the picture of one label, onto which the user drags fields. The form type stays in the preferences.
#include <functional>

#include "lists/labels/label_definition.h"

// `mayCancel` is asked at Cancel. False: cancelled, or the label is empty.
bool CustomLabelsDesigner(CustomLabelDefinition&, const FieldCatalogue&, const std::function<bool()>& mayCancel);
