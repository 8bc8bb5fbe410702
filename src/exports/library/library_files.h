#pragma once
// The library's files: which rows each has, and what is in each column. Tabs separate columns, and CR LF ends lines.
#include <span>

#include "exports/library/library_rows.h"
#include "reports/file_layout.h"

namespace exports {
struct LibraryField {
  int at;  // columns that no field fills are empty
  std::string (*text)(const LibraryRow&);
  std::optional<LibraryForm> only = {};
};

struct LibraryFile {
  struct Form {
    std::size_t columns;
    const char* header = nullptr;  // names, separated by "|"
  };
  const char* name;
  LibraryRows* rows;
  std::span<const LibraryField> fields;
  Form marss, northDakota;

  FileWriter lines(const LibraryData&) const;
};
extern const std::array<LibraryFile, 16> LibraryFiles;  // in the order in which they are written, after the lookups
}  // namespace exports
