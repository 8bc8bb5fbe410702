#pragma once
// Window: what the exports for other programs have in common: who may run them, and a set of files in one folder.
#include <functional>
#include <initializer_list>
#include <span>

#include "reports/file_layout.h"
#include "session/rights.h"

namespace exports {
// Users can export only what they could see on the screen. False: the user has been told.
bool mayExport(std::initializer_list<Right>, bool withPasswords = false);

// False: the user has been told that `what` ("course data") could not be read.
bool loaded(bool read, std::string_view what);
bool loadCoursesAndStaff();  // and refreshes the students

struct ExportFile {
  const char* name;
  std::function<FileWriter()> lines;
};
// Asks where the first file goes; the others go next to it. Stops at the first failure, and tells the user.
bool writeExportFiles(std::span<const ExportFile>);

template <class Row>
std::vector<std::string> headerOf(const FileLayout<Row>& layout) {
  std::vector<std::string> names(static_cast<std::size_t>(layout.size));
  for (const FileField<Row>& field : layout.fields) names[static_cast<std::size_t>(field.at - 1)] = field.name;
  return names;
}
}  // namespace exports
