#pragma once
// Definitions that are stored as one text per school year, in a format of their own. A year without a text gives 100
// and an empty text.
#include <string>
#include <string_view>

#include "sql/errors.h"

Rc SqlFetch_Prerequisites(SqlErrorList&, std::string& text);  // of the building
Rc SqlUpdate_Prerequisites(SqlErrorList&, std::string_view text);
Rc SqlFetch_CreditRequirements(SqlErrorList&, std::string& text);  // of the district
Rc SqlUpdate_CreditRequirements(SqlErrorList&, std::string_view text);
Rc SqlFetch_GraduationRequirements(SqlErrorList&, int graduationYear, std::string& text);
Rc SqlSave_GraduationRequirements(SqlErrorList&, int graduationYear, std::string_view text);
