#pragma once
// Window: Custom Labels: from the saved settings through the designer and the criteria to the printed labels.
#include "lists/labels/label_definition.h"
#include "lists/run/list_run.h"
#include "platform/print.h"
#include "reports/label_sheets.h"

void Office_CustomLabels();  // the command

enum class LabelsOf { Active, InactiveToo };  // with Alt: inactive ones too, but only the first contact of each type
ListDefinition ListOfLabels(const CustomLabelDefinition&, const std::vector<int>& picked = {},
                            LabelsOf = LabelsOf::Active);
// The page procedure. `start`: the first label to print on a sheet, from 1.
void DrawLabelPages(const CustomLabelDefinition&, const FieldCatalogue&, const ListRun&, LabelForm, int start);
