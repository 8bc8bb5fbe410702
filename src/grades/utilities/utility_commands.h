#pragma once
// Window: the commands of the Utilities menu that have no window of their own.

// For all students of the open building or for none, after the user has agreed.
void DeleteComments();
void DeleteMidtermGradesAndComments();

void TranscriptLinkerNotice();
