#pragma once
// Window: "Edit Transcripts": one student's lines and base values at a time.

void OpenEditTranscripts();
