#pragma once
// For a slow page procedure that shows a Progress:  if (!progress.Set(n)) return PrintJob_Stop();

void PrintJob_Stop();        // the document has no pages; nothing is previewed or printed, and no message follows
bool PrintJob_WasStopped();  // the document that was laid out last
