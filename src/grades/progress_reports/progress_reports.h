#pragma once
// Window: the commands for the progress reports in the grades drop folder. Each lists the files first, and then asks.

void RunPrintProgressReports();
void RunClearProgressReports();
