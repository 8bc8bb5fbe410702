#pragma once
// Window: Teacher To Office for a district with an outside grade book, which leaves a file for each teacher.
void OutsideGradebookImport();
