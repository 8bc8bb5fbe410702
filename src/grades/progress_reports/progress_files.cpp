#include "grades/progress_reports/progress_files.h"

#include <algorithm>
#include <set>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/admin_info.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
// The trailer, whose numbers are big-endian.
constexpr std::size_t trailerSize = 8628, commentsAt = 4, commentSize = 41, commentCount = 64, recordNumbersAt = 2628,
                      offsetsAt = 4628, mostBodies = 1000;
constexpr std::size_t longestFirstLine = 497, longestText = 11997;
constexpr std::string_view extension = ".pr7";
constexpr const char* damagedText = "This progress report file is damaged.";

// A name is the building's three digits, the teacher's two, any text, and the extension.
bool isOfOpenBuilding(std::string_view name) {
  return name.starts_with(Fmt("%03d", LoggedInBuilding())) && name.size() >= 3 + extension.size() &&
         Str_CompareNoCase(name.substr(name.size() - extension.size()), extension) == 0;
}

std::vector<ProgressFileEntry> scan(const fs::path& folder) {
  std::vector<ProgressFileEntry> files;
  std::error_code error, ignored;
  for (fs::directory_iterator entry(folder, error); !error && entry != fs::directory_iterator();
       entry.increment(error)) {
    ProgressFileEntry file{entry->path()};
    if (!entry->is_regular_file(ignored) || !isOfOpenBuilding(file.name())) continue;
    file.teacher = Num_FromText(file.name().substr(3, 2));
    files.push_back(std::move(file));
  }
  if (error) files.clear();
  if (files.empty()) WarningBox(error ? "The Drop Folder could not be read." : "The Drop Folder is empty.");
  return files;
}

// Returns what went wrong; null: nothing.
const char* readTrailer(ProgressFileEntry& entry) {
  File file;
  if (!File_ReportOSError(file.open(entry.path, File::Read))) return "Error opening the Progress Report file.";
  const std::int64_t size = file.size();
  if (size < 0) return "Error detecting the end of the Progress Report file.";
  if (std::cmp_less(size, trailerSize)) return "Error setting offset into the Progress Report file.";
  std::string bytes(trailerSize, '\0');
  if (!File_ReportOSError(file.read(size - std::ssize(bytes), bytes.data(), bytes.size())))
    return "Error reading header in the Progress Report file.";

  const ByteImage trailer(std::move(bytes), true);
  entry.date = trailer.u(0, 4);
  for (std::size_t n = 0; n < commentCount; ++n)
    entry.comments.push_back(trailer.text(commentsAt + n * commentSize, commentSize - 1));
  for (std::size_t n = 0; n < mostBodies && trailer.i16(recordNumbersAt + 2 * n) != 0; ++n)
    entry.bodies.push_back({trailer.i16(recordNumbersAt + 2 * n), trailer.u(offsetsAt + 4 * n, 4)});
  return nullptr;
}

// In a file that was cut or added to, text is in the date's place, and reads as a date before 1972.
bool isDamaged(const ProgressFileEntry& file) { return file.date < 0x80000000; }

bool isListedBefore(const ProgressFileEntry& a, const ProgressFileEntry& b) {
  if (a.date != b.date) return a.date > b.date;
  const int order = Str_CompareNoCase(progressTeacherName(a.teacher), progressTeacherName(b.teacher));
  return order != 0 ? order < 0 : a.path < b.path;
}

std::string_view unquoted(std::string_view text) {
  return text.size() >= 2 && text.front() == '"' && text.back() == '"' ? text.substr(1, text.size() - 2) : text;
}

// Reads as much as the longest report takes, but nothing of the trailer.
std::string bytesAt(const File& file, std::int64_t offset) {
  const std::int64_t rest = file.size() - static_cast<std::int64_t>(trailerSize) - offset;
  std::string bytes(std::clamp<std::int64_t>(rest, 0, longestFirstLine + longestText + 2), '\0');
  return file.read(offset, bytes.data(), bytes.size()) == noErr ? bytes : "";
}

struct Trouble {
  std::string text;
  bool losesReport = true;
  auto operator<=>(const Trouble&) const = default;
};

std::optional<Trouble> readReport(std::string_view bytes, const ProgressFileEntry& file, int recordNumber,
                                  ProgressReport& report) {
  enum { Version, RecordNumber, Teacher, Course, Term, CommentFlags = 7, AdditionalComments, FieldCount };
  const std::size_t lineEnd = bytes.find('\r');
  if (lineEnd > longestFirstLine) return Trouble{damagedText};
  std::vector<std::string> fields = progressFields(unquoted(bytes.substr(0, lineEnd)));
  fields.resize(FieldCount);
  if (fields[Version] != "V2")
    return Trouble{fields[Version].size() > 1 && fields[Version][1] > '2'
                       ? "This progress report file is a newer version than this software understands.  Please contact "
                         "the school office."
                       : "This progress report file is an older version.  Please clear out old progress reports and "
                         "then reprocess."};
  if (Num_FromText(fields[RecordNumber]) != recordNumber)
    return Trouble{"The stuRecNum for this progress report does not match the stuRecNum in the file header."};

  const int course = Num_FromText(fields[Course]);
  report.date = file.date;
  report.course = course > 0 && course < std::ssize(allCourses) ? allCourses[course].CourseName.str() : "";
  report.teacher = progressTeacherName(Num_FromText(fields[Teacher]));
  report.term = fields[Term].substr(0, 29);
  for (std::size_t n = 0; n < std::min(fields[CommentFlags].size(), commentCount); ++n)
    if (fields[CommentFlags][n] == '1') report.comments.push_back(file.comments[n]);
  report.additionalComments = Str_TrimTrailing(fields[AdditionalComments].substr(0, 255));

  const std::string_view text = bytes.substr(lineEnd + 1);
  const std::size_t textEnd = text.find('\n');
  report.lines = progressFields(unquoted(text.substr(0, std::min(textEnd, longestText))), '\r');
  if (textEnd > longestText) return Trouble{"Progress Report raw text exceeded maximum characters.  Call QEL.", false};
  return {};
}

// Tells once per file, however many of its reports are affected.
void tell(const Trouble& trouble, const ProgressFileEntry& file, const std::vector<int>& students) {
  constexpr std::size_t named = 8;
  std::string names;
  for (const int student : std::span(students).first(std::min(students.size(), named)))
    Str_AppendTo(names, "; ", FormatStudentName_LastFirst(MemoryList[student]));
  if (students.size() > named) names += Fmt(" and %zu more", students.size() - named);
  WarningBox(Fmt("%s\r\rFile: %s\r%s: %s", trouble.text.c_str(), file.name().c_str(),
                 trouble.losesReport ? "Left out" : "Cut short", names.c_str()));
}
}  // namespace

std::string ProgressFileEntry::name() const { return Text_FromUtf8(path.filename().string()); }

std::optional<std::vector<ProgressFileEntry>> ProgressFiles_Load(const fs::path& folder) {
  std::vector<ProgressFileEntry> files = scan(folder);
  if (files.empty()) return {};
  Progress progress("Processing Progress Reports...", static_cast<int>(files.size()));
  for (int done = 0; ProgressFileEntry & file : files) {
    if (const char* failure = readTrailer(file)) {
      WarningBox(Fmt("%s\r\rFile: %s", failure, file.name().c_str()));
      return {};
    }
    if (isDamaged(file)) {
      WarningBox(Fmt("%s  Please have the teacher send it again.\r\rFile: %s", damagedText, file.name().c_str()));
      file.bodies.clear();
    }
    progress.Set(++done);
  }
  std::ranges::sort(files, isListedBefore);
  return files;
}

void ProgressFiles_DeleteSelected(std::span<const ProgressFileEntry> files) {
  int deleted = 0;
  for (const ProgressFileEntry& file : files) {
    if (!file.selected) continue;
    if (std::error_code ignored; !fs::remove(file.path, ignored)) {
      WarningBox(
          "There was a problem deleting a Progress Report file from the drop folder.  Please make sure you have "
          "network "
          "privileges to delete files from the drop folder.");
      break;
    }
    ++deleted;
  }
  WarningBox(Fmt("Successfully deleted %d of the %d files specified.", deleted,
                 static_cast<int>(std::ranges::count(files, true, &ProgressFileEntry::selected))));
}

ProgressReportsByStudent ProgressReports_Collect(std::span<const ProgressFileEntry> files,
                                                 std::span<const int> students) {
  const std::set<int> wanted(students.begin(), students.end());
  std::set<int> leftOut;
  ProgressReportsByStudent reports;
  for (const ProgressFileEntry& entry : files) {
    if (!entry.selected) continue;
    File file;
    const bool opened = file.open(entry.path, File::Read) == noErr;
    std::map<Trouble, std::vector<int>> troubles;
    for (const auto& [student, offset] : entry.bodies) {
      if (!wanted.contains(student)) continue;
      const std::optional<Trouble> trouble =
          opened ? readReport(bytesAt(file, offset), entry, student, reports[student].emplace_back())
                 : Trouble{"Error opening the Progress Report file."};
      if (trouble) troubles[*trouble].push_back(student);
      if (trouble && trouble->losesReport) leftOut.insert(student);
    }
    for (const auto& [trouble, whose] : troubles) tell(trouble, entry, whose);
  }
  for (const int student : leftOut) reports.erase(student);
  return reports;
}

std::vector<std::string> progressFields(std::string_view text, char separator) {
  std::vector<std::string> fields = Str_Split(text, separator);
  std::erase(fields, "");
  return fields;
}

std::string progressTeacherName(int number) {
  const auto& names = CurrentAdminInfo->TeacherNames;
  return number >= 0 && number < std::ssize(names) ? names[number].str() : "";
}

}  // namespace grades
