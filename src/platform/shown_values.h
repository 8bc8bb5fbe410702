#pragma once
// Window: what the user reads in the current window, to see whether that has changed.
#include <string>
#include <vector>

// The texts, choices, check marks and rows of lists on the open panes; not what is drawn, nor which row is selected.
std::vector<std::string> Win_ShownValues();
