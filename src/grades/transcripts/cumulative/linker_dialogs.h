#pragma once
// Window: turning the transcript linker on and off, for Administrator Options.

bool VerifyTranscriptReadinessDialog();
// Makes every student's previous figures and transcript agree, as the user decides. It commits, which releases all
// locked rows. True: the linker may be turned on.
bool GenerateTranscriptTotals();
bool ConfirmUndoTranscriptLinker();
