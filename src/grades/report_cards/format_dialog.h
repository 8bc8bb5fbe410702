#pragma once
// Window: Report Card Formatting Options.

// Locks, reads, asks and saves. Inside an open transaction it joins that and leaves it open. What a user chooses who
// may not change grades holds for the run alone.
void ReportCardFormattingOptionsDialog();
