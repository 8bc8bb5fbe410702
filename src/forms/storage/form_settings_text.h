#pragma once
// Forms as texts among the report settings, the older way to store them: one record per item, values between bars.
#include <string>
#include <string_view>

#include "forms/form_items.h"

std::string Form_ToSettingsText(const Form&);
// Like Form_FromXml, but paper and orientation are not in the text.
bool Form_FromSettingsText(Form&, std::string_view, bool sameBuilding = true);
