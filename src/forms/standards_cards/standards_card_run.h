#pragma once
// Window: standards and benchmarks transcripts, which are printed on a designed form when the user selects one.
void PrintSBTranscriptsCommand();
