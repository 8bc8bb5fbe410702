#pragma once
// The codes that the library's files use, each with what it means.
#include "exports/library/library_rows.h"
#include "reports/file_layout.h"

namespace exports {
FileWriter libraryLookups(const LibraryData&);  // in a district with period attendance, read the reasons first
}  // namespace exports
