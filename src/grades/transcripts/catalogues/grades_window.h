#pragma once
// Window: "Transcript Grades": what the grades of an earlier year were called and worth.

void EditTranscriptGradesCommand();
