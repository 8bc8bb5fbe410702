#pragma once
// Window: the reports of period attendance, each from its options to its preview and files.

void PeriodReportForADayCommand();
void PeriodReportForAStudentCommand();
void PeriodReportForAReasonCommand();
void PeriodAbsentTardyCheckCommand();
void LunchCountByTeacherCommand();

// Writes the text file of the Report for a Student, for everybody and the whole year. False: canceled, or the user
// knows why there is none.
bool ExportPeriodAttendanceForAllStudents();
