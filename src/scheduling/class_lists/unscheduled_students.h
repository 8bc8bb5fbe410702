#pragma once
// Window: for each chosen course, the students who have asked for it and have no section.

void UnscheduledStudentsCommand();
