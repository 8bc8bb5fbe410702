#pragma once
// Window: the three files of the Minnesota Common Course Catalogue: courses, their sections and staff, their students.

void ExportMcccCourseFile();
void ExportMcccStaffFile();
void ExportMcccStudentFile();
