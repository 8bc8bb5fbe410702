#pragma once
// Window: Report Card Formatting Options.

// Ends the open transaction. What a user chooses who may not change grades holds for the run alone.
void ReportCardFormattingOptionsDialog();
