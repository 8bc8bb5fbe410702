#pragma once
// Window: a dialog that asks nothing but "Which students?", for a report with a page or a block for each.
#include <string_view>
#include <vector>

// Their record numbers in the order of printing. Empty: cancelled, or the user knows that nobody matched.
std::vector<int> WhichStudentsDialog(std::string_view title);
