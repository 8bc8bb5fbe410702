#pragma once
// Window: turning the transcript linker on and off, for Administrator Options.

bool VerifyTranscriptReadinessDialog();
// Brings every student's previous figures and transcript to agree, as the user decides. It commits, and so releases
// whatever rows are held. True: the linker may be turned on.
bool GenerateTranscriptTotals();
bool ConfirmUndoTranscriptLinker();
