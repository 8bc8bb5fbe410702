#pragma once
// Window: a dialog that asks only "Which students?", for a report with a page or a block for each.
#include <string_view>
#include <vector>

// Their record numbers in printing order. Empty: canceled, or the user knows that nobody matched.
std::vector<int> WhichStudentsDialog(std::string_view title);
