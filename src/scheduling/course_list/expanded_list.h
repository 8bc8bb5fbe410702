#pragma once
// Window: the course list with what the open state asks of courses and sections.
#include "reports/table_report.h"
#include "scheduling/course_list/course_values.h"

namespace scheduling {
Report expandedCourseList(const std::vector<DirectoryRow>& courses, ReportDescription);
}
