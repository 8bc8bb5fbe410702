#pragma once
// Window: Student Discipline Records: one student at a time, with the records and, below them, the removals.

void OpenDisciplineWindow();
