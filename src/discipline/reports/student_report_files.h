#pragma once
// Window: the Discipline Student Report as a text file with tabs, and as an HTML page.
#include "discipline/reports/student_report.h"

namespace discipline {
void ExportDisciplineStudentText(const StudentReport&);
void ExportDisciplineStudentHtml(const StudentReport&);
}  // namespace discipline
