#pragma once
// Window: the files of the graduation standards: the school year's test results for the state, and the four files that
// go with students to another district.
#include "state/minnesota/graduation/reported_students.h"

// The commands.
void CaptureBasicStandards();
void ExportGradStandardsTFiles();

namespace graduation {
void WriteInterdistrictTFiles(Students);  // one after the other, until one is canceled or fails
}
