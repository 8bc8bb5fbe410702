#pragma once
// Window: Student Test Scores: one student's scores at a time, to edit and to print.

void OpenTestScoresWindow();
