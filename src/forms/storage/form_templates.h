#pragma once
// Stored forms: documents in a table for each type of form or, if `older`, texts among the report settings. Every
// function tells the user why it failed.
#include <string_view>

#include "forms/form_items.h"
#include "reports/settings_store.h"

bool ReadTemplate(Form&, bool older = false);  // reads the form of its name; false: the form is unchanged

Stored WriteTemplate(const Form&, std::string_view name, bool replace, bool older = false);
