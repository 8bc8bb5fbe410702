#pragma once
// Window: a page for each student with the days of absence or tardiness, and the same days as a text file.

void RunReportForAStudent();

// The file of all active students of the open building over the whole year; asks where it goes. False: there is none,
// because the user cancelled or has been told why.
bool ExportReportForAStudentAllStudents();
