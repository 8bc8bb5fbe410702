#pragma once
// Window: Report Card Formatting Options.

// If a user may not change grades, their choices apply only to this run.
void ReportCardFormattingOptionsDialog();
