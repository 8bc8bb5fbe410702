#pragma once
// Forms as the XML documents that the template tables hold. Other programs read and write them too: elements,
// attributes, their order and every blank are fixed.
#include <string>
#include <string_view>

#include "forms/form_items.h"

std::string Form_ToXml(const Form&);
// False: the text is no such form, the user has been told, and the form is as it was. What the user may not see, and
// what this building or year doesn't have, is left out.
bool Form_FromXml(Form&, std::string_view document, bool sameBuilding = true);
