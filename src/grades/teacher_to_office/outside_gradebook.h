#pragma once
// Window: Teacher To Office for a district whose teachers keep an outside grade book, which leaves a file for each.
void OutsideGradebookImport();
