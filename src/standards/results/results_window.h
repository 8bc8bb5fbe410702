#pragma once
// Window: Student Standard and Benchmark Results: stepping through the students, and changing their results.

void OpenSBStudentResultsWindow();
