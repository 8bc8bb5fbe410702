#pragma once
// Window: the room in which each grade has its study hall, for every term, day and period.

void EditStudyDataWindow();
