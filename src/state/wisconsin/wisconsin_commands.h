#pragma once
// Window: the commands of Wisconsin's menu, WSN / ISES.

enum class IsesCollection { CountDate, YearEnd };

void ExportWSNStudentLoadFile_WI();
void ImportWSNIDs_WI();
void ExportWSNExitUpdateFile_WI();
void ExportISESStudentLoadFile_WI(IsesCollection);
void ExportISESDisciplineFile_WI();
void ExportChildCountFile_WI();
void ExportCWCSCourseFileCommand_WI();
void ExportCWCSStudentFileCommand_WI();
void InitializeRaceCommand_WI();
