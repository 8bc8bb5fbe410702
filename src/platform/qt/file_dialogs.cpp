// The system's dialogs for files and folders. They open where the user chose something last.
#include "platform/files.h"
#include "platform/open_files.h"
#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
std::vector<fs::path> ChooseAny(std::string_view kind, std::string_view prompt,
                                const std::function<void(QFileDialog&)>& prepare) {
  std::vector<fs::path> chosen;
  if (driver) {  // it answers with one path per line
    for (const std::string& path : Str_Split(driver->System(kind, prompt), '\n'))
      if (!path.empty()) chosen.emplace_back(path);
    return chosen;
  }
  static QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
  if (!QDir(folder).exists()) folder = QDir::homePath();  // otherwise its name would be offered as a file name
  App();
  QFileDialog dialog(nullptr, Q(prompt), folder);
  prepare(dialog);
  if (Show(dialog) != QDialog::Accepted) return {};
  folder = dialog.directory().absolutePath();
  for (const QString& path : dialog.selectedFiles()) chosen.emplace_back(QFile::encodeName(path).toStdString());
  return chosen;
}

std::optional<fs::path> Choose(std::string_view kind, std::string_view prompt,
                               const std::function<void(QFileDialog&)>& prepare) {
  const std::vector<fs::path> chosen = ChooseAny(kind, prompt, prepare);
  return chosen.empty() ? std::nullopt : std::optional(chosen.front());
}
}  // namespace

std::optional<fs::path> AskOutputFile(std::string_view defaultName, std::string_view prompt) {
  return Choose("file", prompt, [&](QFileDialog& dialog) {
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    if (prompt == "Save Text file as:") dialog.setDefaultSuffix("txt");      // otherwise nothing opens it
    dialog.selectFile(Q(defaultName).replace('/', '-').replace('\\', '-'));  // a school's name may contain them
  });
}

std::optional<fs::path> AskInputFile(std::string_view prompt, std::string_view pattern) {
  return Choose("file", prompt, [&](QFileDialog& dialog) {
    dialog.setFileMode(QFileDialog::ExistingFile);
    if (pattern != "*") dialog.setNameFilters({"Files (" + Q(pattern) + ")", "All Files (*)"});
  });
}

std::optional<fs::path> ChooseFolder(std::string_view prompt) {
  return Choose("folder", prompt, [](QFileDialog& dialog) {
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
  });
}

std::vector<fs::path> PickMultipleFiles(std::string_view prompt, std::span<const FileKind> kinds) {
  std::vector<fs::path> chosen = ChooseAny("file", prompt, [&](QFileDialog& dialog) {
    dialog.setFileMode(QFileDialog::ExistingFiles);
    QStringList filters;
    for (const FileKind& kind : kinds) filters.append(Q(kind.name) + " (" + Q(kind.pattern) + ")");
    dialog.setNameFilters(filters);
  });
  std::ranges::reverse(chosen);
  return chosen;
}
