#pragma once
// Window: teachers, rooms, courses, schedules, attendance and grades as text files, one after the other.

void ExportAllFiles();
