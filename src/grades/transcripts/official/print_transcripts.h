#pragma once
// Window: "Print Transcripts": whose, and with what; then the preview, the text files or Iowa's electronic transcripts.

struct StudentTranscript;

void PrintTranscriptsCommand();
void PrintTranscriptFromWindow(int recordNumber, const StudentTranscript& shown);  // all years, and nothing beside them
