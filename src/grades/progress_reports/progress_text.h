#pragma once
// Window: progress reports for a spreadsheet: a row for each assignment. Rows have as many columns as their lines fill.
#include "grades/progress_reports/progress_files.h"

namespace grades {
void ExportProgressReports(std::span<const StudentProgressReports>);  // asks for the file
}
