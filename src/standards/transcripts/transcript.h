#pragma once
// Window: standards and benchmarks transcripts as lists of results, and their two text files.
#include "standards/transcripts/transcript_run.h"

namespace standards {

void DrawTranscripts(const SBTranscriptRun&);       // the page procedure
void PreviewTranscripts(const SBTranscriptRun&);    // students without results get none
void WriteTranscriptTexts(const SBTranscriptRun&);  // asks for the results file, then for one with all standards

}  // namespace standards
