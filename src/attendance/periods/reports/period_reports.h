#pragma once
// Window: the reports of period attendance, each from its options to its preview and files.

void PeriodReportForADayCommand();
void PeriodReportForAStudentCommand();
void PeriodReportForAReasonCommand();
void PeriodAbsentTardyCheckCommand();
void LunchCountByTeacherCommand();

// The text file of the Report for a Student, of everybody and the whole year. False: cancelled, or the user knows why
// there is none.
bool ExportPeriodAttendanceForAllStudents();
