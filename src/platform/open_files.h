#pragma once
// The system's dialog for choosing several files in one folder.
#include <span>
#include <vector>

#include "platform/files.h"

struct FileKind {
  const char *name, *pattern;  // "Fall 'A' Files", "A*.F*"
};
// In the reverse of the order in which the dialog names them. Empty: canceled.
std::vector<fs::path> PickMultipleFiles(std::string_view prompt, std::span<const FileKind>);
