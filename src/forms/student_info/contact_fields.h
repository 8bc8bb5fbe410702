#pragma once
// What a contact block shows of a contact: fields by their names in stored forms, "Name (Prim)".
#include <string>
#include <string_view>

#include "students/records/contacts.h"

namespace forms {
std::string ContactFieldText(std::string_view field, const FoundContact&);  // empty for an unknown field
std::string ContactTypeName(int type);  // 0 "Any", 1 "Primary" ... 7 "Lunch", then the contacts one by one
std::string ContactTypeShortName(int type);
}  // namespace forms
