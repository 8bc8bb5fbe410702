#include "platform/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>

#include "platform/alerts.h"
#include "platform/private_file.h"
#include "platform/text.h"

namespace {
// clang-format off
constexpr std::pair<int, OSErrorCode> codes[] = {
    {0, noErr},                {ENOENT, notFound},        {ENOTDIR, notFound},       {ENAMETOOLONG, notFound},
    {ELOOP, notFound},         {EACCES, noPermission},    {EPERM, noPermission},     {EISDIR, noPermission},
    {EBUSY, fileBusy},         {ETXTBSY, fileBusy},       {EWOULDBLOCK, fileBusy},   {EEXIST, fileExists},
    {ENOSPC, diskFull},        {EDQUOT, diskFull},        {EFBIG, diskFull},         {EROFS, writeProtected}};

constexpr std::pair<int, const char*> texts[] = {
    {-34, "The disk is full.  Delete other items to make room"},
    {-36, "There is a physical problem with this disk.  Please try to fix it using a disk utility program"},
    {-39, "End-of-file reached trying to read this file"},
    {-43, "File not found"},
    {-49, "Can't open the same file twice"},
    {-54, "Permissions error (on file open attempt)"},
    {-61, "Write permissions error"},
    {-124, "The server volume has been disconnected"},
    {-5000, "Access to the server was denied"},
    {-5006, "Server deny conflict"},
    {-5008, "The server disk volume is full"},
    {-5026, "There are too many files open on the server"}};
// clang-format on

template <class Table>
auto* find(const Table& table, int key) {
  const auto* const found = std::ranges::find(table, key, [](const auto& row) { return row.first; });
  return found == std::end(table) ? nullptr : found;
}

OSErrorCode codeOf(int error) {
  const auto* const found = find(codes, error);
  return found ? found->second : ioErr;
}

// Makes a system call that returns -1 when it fails, and repeats it if a signal interrupted it.
template <class Call>
auto retried(const Call& call) {
  auto result = call();
  while (result < 0 && errno == EINTR) result = call();
  return result;
}

OSErrorCode writeAll(int file, std::int64_t at, const char* bytes, std::size_t count) {
  while (count > 0) {
    const ssize_t written = retried([&] { return ::pwrite(file, bytes, count, at); });
    if (written < 0) return codeOf(errno);
    bytes += written;
    at += written;
    count -= static_cast<std::size_t>(written);
  }
  return noErr;
}

OSErrorCode closeFile(int file) { return ::close(file) == 0 || errno == EINTR ? noErr : codeOf(errno); }

// Where a file really is, even one that a link names and that does not exist yet.
fs::path behindLinks(fs::path path) {
  std::error_code e;
  for (int links = 0; links < 40 && fs::is_symlink(path, e); ++links)
    path = path.parent_path() / fs::read_symlink(path, e);
  return path;
}

fs::path inAnyCase(const fs::path& folder, const fs::path& name) {
  std::error_code e;
  if (fs::exists(fs::symlink_status(folder / name, e))) return folder / name;
  for (fs::directory_iterator entry(folder, e), end; !e && entry != end; entry.increment(e))
    if (Str_CompareNoCase(entry->path().filename().native(), name.native()) == 0) return entry->path();
  return folder / name;
}
}  // namespace

bool File_ReportOSError(OSErrorCode code) {
  if (code == noErr) return true;
  std::string message = Fmt("Input/output error #%d.", code);
  if (const auto* const text = find(texts, code)) message.append("  ").append(text->second).append(".");
  WarningBox(message);
  return false;
}

fs::path File_GetPrefsFolder() {
  const char* const chosen = std::getenv("XDG_CONFIG_HOME");
  const char* const home = std::getenv("HOME");
  const fs::path settings = chosen && *chosen == '/' ? fs::path(chosen) : fs::path(home ? home : "") / ".config";
  std::error_code e;
  fs::create_directories(settings, e);
  ::mkdir((settings / "QEL").c_str(), 0700);
  return settings / "QEL";
}

OSErrorCode File_ReadAll(const fs::path& path, std::string& bytes) {
  bytes.clear();
  const int file = retried([&] { return ::open(path.c_str(), O_RDONLY | O_CLOEXEC); });
  if (file < 0) return codeOf(errno);
  std::string block(1 << 16, '\0');
  ssize_t count = 0;
  while ((count = retried([&] { return ::read(file, block.data(), block.size()); })) > 0)
    bytes.append(block, 0, static_cast<std::size_t>(count));
  const OSErrorCode code = count < 0 ? codeOf(errno) : noErr;
  closeFile(file);
  return code;
}

OSErrorCode File_ReadText(const fs::path& path, std::string& text) {
  const OSErrorCode code = File_ReadAll(path, text);
  text = Text_OfFile(std::move(text));
  return code;
}

static bool ownerOnly = false;

PrivateFiles::PrivateFiles(bool needed) : before_(ownerOnly) { ownerOnly = ownerOnly || needed; }
PrivateFiles::~PrivateFiles() { ownerOnly = before_; }

OSErrorCode File_Replace(const fs::path& path, std::string_view bytes) {
  const fs::path place = behindLinks(path);
  struct stat old {};
  File former;
  const OSErrorCode found = former.open(place, File::ReadWrite);
  if (found != noErr && found != notFound) return found;
  if (found == noErr && (::stat(place.c_str(), &old) != 0 || !S_ISREG(old.st_mode))) return noPermission;
  former.close();  // file servers don't replace an open file

  fs::path beside;
  int file = -1;
  for (int n = 0; file < 0; ++n) {
    beside = place.parent_path() / Fmt(".qel-%d-%d", getpid(), n);
    file = retried(
        [&] { return ::open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, ownerOnly ? 0600 : 0666); });
    if (file < 0 && errno != EEXIST) return codeOf(errno);
  }
  if (found == noErr && !ownerOnly) {  // as far as this user may
    (void)!::fchown(file, static_cast<uid_t>(-1), old.st_gid);
    (void)!::fchown(file, old.st_uid, static_cast<gid_t>(-1));
    ::fchmod(file, old.st_mode & 07777);
  }
  OSErrorCode code = writeAll(file, 0, bytes.data(), bytes.size());
  if (code == noErr && ::fsync(file) != 0) code = codeOf(errno);
  if (const OSErrorCode closed = closeFile(file); code == noErr) code = closed;
  if (code == noErr && ::rename(beside.c_str(), place.c_str()) != 0) code = codeOf(errno);
  if (code != noErr) ::unlink(beside.c_str());
  return code;
}

std::optional<fs::path> File_InFolder(const fs::path& folder, std::string_view name) {
  std::string inside = Text_ToUtf8(name);
  std::ranges::replace(inside, '\\', '/');
  const bool drive = inside.size() > 1 && inside[1] == ':';
  std::error_code e;
  const fs::path top = fs::weakly_canonical(folder, e);
  if (e || drive || inside.starts_with('/') || inside.find('\0') != inside.npos) return {};

  fs::path path = top;
  for (const fs::path& part : fs::path(inside)) {
    if (part == "..") return {};
    if (part.empty() || part == ".") continue;
    path = inAnyCase(path, part);
    if (!fs::is_symlink(path, e)) continue;
    path = fs::canonical(path, e);
    if (e || std::ranges::mismatch(top, path).in1 != top.end()) return {};
  }
  if (path == top) return {};
  return path;
}

OSErrorCode File::open(const fs::path& path, Mode mode) {
  close();
  const int access = mode == Read ? O_RDONLY : mode == Create ? O_RDWR | O_CREAT : O_RDWR;
  file_ = retried([&] { return ::open(path.c_str(), access | O_CLOEXEC, 0666); });
  if (file_ < 0) return codeOf(errno);
  if (mode == Read || ::flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return noErr;
  close();
  return fileBusy;
}

OSErrorCode File::read(std::int64_t at, void* bytes, std::size_t count) const {
  for (auto* to = static_cast<char*>(bytes); count > 0;) {
    const ssize_t arrived = retried([&] { return ::pread(file_, to, count, at); });
    if (arrived <= 0) return arrived == 0 ? eofErr : codeOf(errno);
    to += arrived;
    at += arrived;
    count -= static_cast<std::size_t>(arrived);
  }
  return noErr;
}

OSErrorCode File::write(std::int64_t at, const void* bytes, std::size_t count) {
  return writeAll(file_, at, static_cast<const char*>(bytes), count);
}

std::int64_t File::size() const {
  struct stat s {};
  return ::fstat(file_, &s) == 0 ? s.st_size : 0;
}

OSErrorCode File::close() { return file_ < 0 ? noErr : closeFile(std::exchange(file_, -1)); }
