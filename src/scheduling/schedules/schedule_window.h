#pragma once
// Window: Edit Schedules and Edit Grades, which are the same: one student at a time. The user's rights say which of the
// two can be changed.

void SchedGradesWin_Open();
void EditGradesCommand();  // the same, for entering grades
