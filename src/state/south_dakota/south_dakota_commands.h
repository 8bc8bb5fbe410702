#pragma once
// Window: the commands of South Dakota's menus, Data and Capture.

enum class Capture { Fall, December, Spring };

void SetupSIMSStudentData_SD();
void SIMSCalcAttendance_SD(Capture);
void OpenSIMSStudentWindow_SD();
void PrintSIMSDataCommand_SD();
void CreateSIMSFiles_SD(Capture);
