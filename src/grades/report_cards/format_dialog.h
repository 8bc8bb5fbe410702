#pragma once
// Window: Report Card Formatting Options.

// What a user chooses who may not change grades holds for the run alone.
void ReportCardFormattingOptionsDialog();
