#pragma once
// The designers' saved forms: XML texts, one table for each kind. A form's name is its key in the whole district.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/text.h"
#include "sql/errors.h"

enum class TemplateTable { ReportCardForms, StandardsBenchmarkForms, StudentInfoForms };

struct TemplateName {
  FixedText<99> Name;
  std::int32_t BuildingNum = 0;  // that saved it last; 0: the district
};
// Only names; building -1: every building's.
Rc SqlFetchByBuilding_Templates(SqlErrorList&, TemplateTable, std::int32_t building, std::vector<TemplateName>&);
// No such form: 100.
Rc SqlFetchByName_Templates(SqlErrorList&, TemplateTable, std::string_view name, std::string& content,
                            std::int32_t* building = nullptr, bool lock = false);
Rc SqlFetchBuilding_Templates(SqlErrorList&, TemplateTable, std::string_view name, std::int32_t& building);
// Replaces a form of the same name, whichever building saved it. `replace` false: only adds.
Rc SqlSave_Templates(SqlErrorList&, TemplateTable, const TemplateName&, std::string_view content, bool replace = true);
Rc SqlDelete_Templates(SqlErrorList&, TemplateTable, std::string_view name);
