#pragma once
// Forms as the XML documents that the template tables hold. Other programs read and write them too: elements,
// attributes, their order and every space are fixed.
#include <string>
#include <string_view>

#include "forms/form_items.h"

std::string Form_ToXml(const Form&);
// False: the text is not such a form, the user has been told, and the form is unchanged. Items that the user may not
// see go to `unseen`; those of another building are dropped.
bool Form_FromXml(Form&, std::string_view document, bool sameBuilding = true);
