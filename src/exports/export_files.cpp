#include "exports/export_files.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"

namespace exports {
namespace {
bool writeAll(std::span<const ExportFile> files, const fs::path& first) {
  Progress progress("Exporting...", static_cast<int>(files.size()));
  for (int done = 0; const ExportFile& file : files) {
    progress.Set(done, Fmt("Exporting %s...", file.name));
    const fs::path path = done++ == 0 ? first : first.parent_path() / file.name;
    if (!file.lines().save(path, ErrorCreatingTextFile)) return false;
  }
  return true;
}
}  // namespace

bool mayExport(std::initializer_list<Right> rights, bool withPasswords) {
  if (std::ranges::all_of(rights, MayRead) && (!withPasswords || MayShowPasswords())) return true;
  WarningBox("You do not have the privileges to export this data.");
  return false;
}

bool loaded(bool read, std::string_view what) {
  if (!read) WarningBox("An error occurred reading " + std::string(what) + ".  Unable to export files.");
  return read;
}

bool loadCoursesAndStaff() {
  return loaded(RefreshMemoryList(), "student data") && loaded(LoadAllTeachersAndRooms(), "teacher and room data") &&
         loaded(LoadCourseData(), "course data");
}

bool writeExportFiles(std::span<const ExportFile> files) {
  const std::string prompt = Fmt("Save Text file as: (%zu more files go into the same folder)", files.size() - 1);
  const std::optional<fs::path> first = AskOutputFile(files.front().name, prompt);
  if (!first || !writeAll(files, *first)) return false;
  WarningBox("All files were successfully exported.\n\n" + Text_FromUtf8(first->parent_path().string()));
  return true;
}
}  // namespace exports
