#pragma once
// The designers' saved forms: XML texts, one table for each kind of form. A form's name is its key in the whole
// district.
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
Rc SqlFetchByBuilding_Templates(SqlErrorList&, TemplateTable, std::int32_t building,
                                std::vector<TemplateName>&);  // -1: all
Rc SqlFetchByName_Templates(SqlErrorList&, TemplateTable, std::string_view name,
                            std::string& content);  // no such form: 100
Rc SqlExists_Templates(SqlErrorList&, TemplateTable, std::string_view name, bool& exists);
Rc SqlSave_Templates(SqlErrorList&, TemplateTable, const TemplateName&,
                     std::string_view content);  // over one of the same name
Rc SqlDelete_Templates(SqlErrorList&, TemplateTable, std::string_view name);
