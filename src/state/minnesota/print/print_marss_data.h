#pragma once
// Window: Print MARSS Data: a row for each student, or for each status line.

void PrintMarssDataCommand();
