#pragma once
// Window: a MARSS list: its rows, its pages and its text file.
#include "state/minnesota/lists/list_options.h"

namespace marss {
std::vector<ListedLine> selectRows(const StudentRun&, const MarssList&);  // sorted
void previewList(const MarssList&, const std::vector<ListedLine>&);
}  // namespace marss
