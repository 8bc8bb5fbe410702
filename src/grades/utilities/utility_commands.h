#pragma once
// Window: the commands of the Utilities menu that have no window of their own.

// Of all students of the open building or of none, once the user has agreed.
void DeleteComments();
void DeleteMidtermGradesAndComments();

void TranscriptLinkerNotice();
