#pragma once
// Window: Report Card Messages: what they say, and which of them are printed.
#include <string_view>

#include "sql/tables/Sql_SysInfo_Grades.h"

// `document`: what they are printed on, such as "Report Cards". The caller saves them.
void ChooseReportCardMessages(ReportCardMessagesRec&, std::string_view document);
