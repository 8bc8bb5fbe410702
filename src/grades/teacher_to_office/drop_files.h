#pragma once
// Window: the files that an outside grade book has left in a folder that the user chooses.
#include <optional>
#include <string_view>
#include <vector>

#include "platform/files.h"

// Files, by name, that begin with the open building's three-digit number and have this extension in any letter case.
// None: canceled, or the user has been told that the folder can't be read.
std::optional<std::vector<fs::path>> CollectGradesDropFiles(std::string_view extension);
