#pragma once
// Window: Delete A Student: the student's row and this year's schedule, attendance, lunch, state and discipline rows.
// Contacts, personal data, health, scores and transcripts stay under a reference number that is never reused.

void DeleteStudentCommand();
bool DeleteStudentRun(int recordNumber);  // false: nothing is deleted, and the user has been told why
