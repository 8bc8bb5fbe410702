#include "state/minnesota/combine/combine_files.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/open_files.h"
#include "platform/progress.h"
#include "platform/text.h"
#include "reports/file_layout.h"
#include "session/rights.h"

namespace {
constexpr FileKind offeredKinds[] = {{"All Files", "*.*"},
                                     {"Fall 'A' Files", "A*.F*"},
                                     {"Fall 'B' Files", "B*.F*"},
                                     {"End of Year 'A' Files", "A*.E*"},
                                     {"End of Year 'B' Files", "B*.E*"},
                                     {"Basic Standards 'C' Files", "C*.E*"},
                                     {"STAR 'LA' Files", "LA*.000"},
                                     {"STAR 'LB' Files", "LB*.000"},
                                     {"STAR 'NA' Files", "NA*.000"}};

constexpr std::string_view recordKinds[] = {"LA", "LB", "NA", "AE", "AF", "BE", "BF"};  // how their records begin
constexpr std::string_view perkins = "P";
constexpr std::size_t schoolRecord = 35, starRecord = 142, studentRecord = 294, perkinsRecord = 177,
                      formerPerkinsRecord = 44;

struct StateFile {
  std::string name, bytes;
  std::string_view kind;  // empty: unknown
};

// None: it is not made of whole records of any kind.
std::optional<std::string_view> kindOf(std::string_view bytes) {
  const auto holds = [&](std::size_t record) { return bytes.size() % record == 0; };
  const bool beginsWithYear = Str_IsDigits(bytes.substr(0, 2));
  if (beginsWithYear && (holds(perkinsRecord) || holds(formerPerkinsRecord))) return perkins;
  const bool isMarssOrStar = holds(schoolRecord) || holds(starRecord) || holds(studentRecord);
  if (!isMarssOrStar && !holds(formerPerkinsRecord)) return {};
  if (const auto known = std::ranges::find(recordKinds, bytes.substr(0, 2)); known != std::end(recordKinds))
    return *known;
  return isMarssOrStar ? "" : perkins;
}

// None: the user has been told that it is left out.
std::optional<StateFile> readStateFile(const fs::path& path) {
  StateFile file{.name = Text_FromUtf8(path.filename().string())};
  const OSErrorCode error = File_ReadText(path, file.bytes);
  if (error != notFound && !File_ReportOSError(error)) return {};
  const std::optional<std::string_view> kind = kindOf(file.bytes);
  const char* fault = error == notFound    ? "could not be opened"
                      : file.bytes.empty() ? "is empty"
                      : !kind              ? "is not a recognizable MARSS or STAR file"
                                           : nullptr;
  if (fault) {
    WarningBox(Fmt("The file '%s' %s.  It will not be included.", file.name.c_str(), fault));
    return {};
  }
  file.kind = *kind;
  return file;
}

// The first file's name without the school number. If that name is too short, it comes from the first record.
std::string proposedName(const StateFile& first) {
  const std::string &name = first.name, &record = first.bytes;
  const char letter = first.kind[0];
  if (letter == 'L' || letter == 'N') return (name.size() >= 8 ? name : record).substr(0, 8) + ".000";
  if (name.size() >= 11) return name.substr(0, 7) + "." + name.substr(name.size() - 3);
  if (first.kind == perkins) return "P" + record.substr(2, 6) + ".E" + record.substr(0, 2);
  return letter + record.substr(letter == 'A' ? 4 : 26, 6) + "." + record.substr(1, 3);
}

bool CheckCombineFiles(const std::vector<StateFile>& files) {
  if (files.empty() || files[0].kind.empty()) {
    WarningBox("None of the selected files were recognizable MARSS or STAR files.  The files were not combined.");
    return false;
  }
  if (std::ranges::count(files, files[0].kind, &StateFile::kind) == std::ssize(files)) return true;
  WarningBox(
      "Not all of the selected files are of the same type.  Please select like files to be combined. (example: All "
      "'LA' STAR files or all 'BE' MARSS files)");
  return false;
}

struct Combined {
  std::string bytes;
  std::size_t files = 0;
};

// Stop keeps what has been copied.
Combined combine(const std::vector<StateFile>& files) {
  Progress progress("Combining...", static_cast<int>(files.size()), true);
  Combined combined;
  for (const StateFile& file : files) {
    if (!progress.Set(static_cast<int>(combined.files))) break;
    combined.bytes += file.bytes;
    ++combined.files;
  }
  return combined;
}
}  // namespace

void CombineOutputFiles() {
  if (!MayRead(Right::StateReporting)) return;
  const std::vector<fs::path> paths =
      PickMultipleFiles("Please select the MARSS or STAR files to combine:", offeredKinds);
  if (paths.empty()) return;
  if (paths.size() == 1)
    return WarningBox("To select multiple files to combine, please hold down the 'ctrl' key while selecting files.");
  std::vector<StateFile> files;
  for (const fs::path& path : paths)
    if (auto file = readStateFile(path)) files.push_back(std::move(*file));
  if (!CheckCombineFiles(files)) return;
  const auto output = AskOutputFile(proposedName(files[0]), "Create combined file named:");
  if (!output) return;
  const Combined combined = combine(files);
  const auto isOutput = [&](const fs::path& path) { return path == *output; };
  if (combined.files < files.size() && std::ranges::any_of(paths, isOutput))  // the output's records might be lost
    return WarningBox("The files were not combined.");
  if (!WriteOutputFile(*output, combined.bytes, "I/O Error.  Error creating output file.")) return;
  Sound_Beep();
  if (combined.files < files.size())
    WarningBox(Fmt("The combined file contains only %zu of the %zu files.", combined.files, files.size()));
}
