#pragma once
// Window: "Transcript Grades": the names and values of an earlier year's grades.

void EditTranscriptGradesCommand();
