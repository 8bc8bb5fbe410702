#pragma once
// Window: students' grades as Nebraska wants them: a letter for each half of the year.
#include "state/nebraska/files/nssrs_templates.h"

namespace nssrs {
// By record number. The students have Rows::Schedules. None: the user has been told.
std::optional<std::vector<CourseGrade>> BuildRows_StudentGrades_NE(const std::vector<Student>&);
}  // namespace nssrs
