#pragma once
// Window: the picture of one label, onto which the user drags fields. The form type stays in the preferences.
#include "lists/labels/label_definition.h"

bool CustomLabelsDesigner(CustomLabelDefinition&, const FieldCatalogue&);  // false: cancelled, or the label is empty
