#pragma once
// Window: Student Sensitive Data: a student's lunch status with its history, and Minnesota's economic indicator.

void SensitiveDataWin_Open();
