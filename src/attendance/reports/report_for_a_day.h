#pragma once
// Window: who was absent or tardy on one school day, on paper or in the file for a calling service.

void RunReportForADay();
