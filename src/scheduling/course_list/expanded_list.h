#pragma once
// Window: the course list with the open state's data about courses and sections.
#include "reports/table_report.h"
#include "scheduling/course_list/course_values.h"

namespace scheduling {
Report expandedCourseList(const std::vector<DirectoryRow>& courses, ReportDescription);
}
