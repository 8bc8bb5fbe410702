#pragma once
// Window: transcripts and their test scores as text files, a row for each line and score. Each asks for its file.
#include "grades/transcripts/official/transcript_run.h"

void ExportTranscriptText(const TranscriptRun&);  // with Alt held as it starts: only the heading
void ExportTestScoresText(const TranscriptRun&);
