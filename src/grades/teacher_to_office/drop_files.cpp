#include "grades/teacher_to_office/drop_files.h"

#include "platform/alerts.h"
#include "session/session.h"

std::optional<std::vector<fs::path>> CollectGradesDropFiles(std::string_view extension) {
  const std::optional<fs::path> folder = ChooseFolder("Select the Grades Drop Folder:");
  if (!folder) return {};
  const std::string building = Fmt("%03d", LoggedInBuilding()), ending = "." + Str_UpperCopy(extension);
  std::vector<fs::path> files;
  std::error_code error, ignored;
  for (fs::directory_iterator entry(*folder, error), end; !error && entry != end; entry.increment(error)) {
    const std::string name = Str_UpperCopy(entry->path().filename().string());
    if (entry->is_regular_file(ignored) && name.starts_with(building) && name.ends_with(ending))
      files.push_back(entry->path());
  }
  if (error) {
    WarningBox("The Drop Folder could not be read.");
    return {};
  }
  std::ranges::sort(files);
  return files;
}
