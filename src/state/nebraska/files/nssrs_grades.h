#pragma once
// Window: students' grades as Nebraska wants them: a letter for each half of the year.
#include "state/nebraska/files/nssrs_templates.h"

namespace nssrs {
// Load the students with Rows::Schedules. False: the user has been told.
bool BuildRows_StudentGrades_NE(FileWriter&, const std::vector<Student>&);
}  // namespace nssrs
