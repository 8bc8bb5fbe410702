#pragma once
// Window: Fall Files and End Of Year Files: the checks with their reports, then the two files.

void CaptureMarssFallFiles();
void CaptureMarssEndOfYearFiles();
