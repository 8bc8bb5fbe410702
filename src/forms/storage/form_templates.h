#pragma once
// Stored forms: documents in a table for each sort of form or, where `older` says so, texts among the report settings.
// Every function tells the user why it failed.
#include <string_view>

#include "forms/form_items.h"
#include "reports/settings_store.h"

bool ReadTemplate(Form&, bool older = false);  // the form of its name; else the form stays as it was

Stored WriteTemplate(const Form&, std::string_view name, bool replace, bool older = false);
