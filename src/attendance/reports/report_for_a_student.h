#pragma once
// Window: a page for each student with the days of absence or tardiness, and the same days as a text file.

void RunReportForAStudent();

// Writes the file of all active students of the open building for the whole year, and asks where to. False: there is
// none, because the user canceled or has been told why.
bool ExportReportForAStudentAllStudents();
