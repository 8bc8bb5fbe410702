#pragma once
// Window: the picture of one label, onto which the user drags fields. The form type is kept in the preferences.
#include <functional>

#include "lists/labels/label_definition.h"

// `mayCancel` is called on Cancel. False: canceled, or the label is empty.
bool CustomLabelsDesigner(CustomLabelDefinition&, const FieldCatalogue&, const std::function<bool()>& mayCancel);
