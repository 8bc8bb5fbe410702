// The system's dialogs for files and folders. They open where the user chose something last.
#include "platform/files.h"
#include "platform/qt/ui.h"

namespace {
std::optional<fs::path> Choose(std::string_view kind, std::string_view prompt,
                               const std::function<void(QFileDialog&)>& prepare) {
  if (driver) {
    const std::string answer = driver->System(kind, prompt);
    return answer.empty() ? std::nullopt : std::optional<fs::path>(answer);
  }
  static QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
  App();
  QFileDialog dialog(Dlg_Front() ? Dlg_Front() : MainWindow(), Q(prompt), folder);
  prepare(dialog);
  if (Show(dialog) != QDialog::Accepted || dialog.selectedFiles().isEmpty()) return {};
  folder = dialog.directory().absolutePath();
  return fs::path(QFile::encodeName(dialog.selectedFiles().first()).toStdString());
}
}  // namespace

std::optional<fs::path> AskOutputFile(std::string_view defaultName, std::string_view prompt) {
  return Choose("file", prompt, [&](QFileDialog& dialog) {
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.selectFile(Q(defaultName).replace('/', '-').replace('\\', '-'));  // a school's name may hold them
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
