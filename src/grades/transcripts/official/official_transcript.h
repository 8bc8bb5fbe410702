#pragma once
// Window: the pages of official transcripts: letterhead, two columns, and the lines for date and signature.
#include "grades/transcripts/official/transcript_run.h"

// The page procedure: a copy for each primary contact who gets mail, and at least one.
void PrintOfficialTranscripts(const TranscriptRun&);
