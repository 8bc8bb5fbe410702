#pragma once
// Window: "Print Transcripts": which students, and what to print; then the preview, text files or Iowa's e-transcripts.

struct StudentTranscript;

void PrintTranscriptsCommand();
void PrintTranscriptFromWindow(int recordNumber, const StudentTranscript& shown);  // all years, and nothing else
