#pragma once
// Stored forms: documents in a table for each sort of form or, where `older` says so, texts among the report settings.
// Every function tells the user why it failed.
#include <string_view>

#include "forms/form_items.h"

bool ReadTemplate(Form&, bool older = false);  // the form of its name; else the form stays as it was

enum class NameUse { Free, Taken, Refused };  // taken: by a form that may be replaced once the user has agreed
NameUse TemplateExists(const FormType&, std::string_view name, bool older = false);

enum class Stored { Yes, NameTaken, No };  // taken: somebody else has just stored a form of this name
Stored WriteTemplate(const Form&, std::string_view name, bool replace, bool older = false);
