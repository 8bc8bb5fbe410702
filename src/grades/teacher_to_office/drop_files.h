#pragma once
// Window: the files that an outside grade book has left in a folder, which the user chooses.
#include <optional>
#include <string_view>
#include <vector>

#include "platform/files.h"

// Those whose names begin with the open building's number, in three digits, and have this extension in any letter
// case; by name. None: cancelled, or the user has been told that the folder can't be read.
std::optional<std::vector<fs::path>> CollectGradesDropFiles(std::string_view extension);
