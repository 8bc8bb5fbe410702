#pragma once
// Files and folders. Paths are the system's, in UTF-8: platform/text.h converts a name that is shown or stored.
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

enum OSErrorCode : int {
  noErr = 0,
  diskFull = -34,
  ioErr = -36,  // also every system error without a code of its own
  eofErr = -39,
  notFound = -43,
  fileExists = -48,
  fileBusy = -49,
  noPermission = -54,
  writeProtected = -61,
  resourceNotFound = -192,
  resourceNotAdded = -194
};
bool File_ReportOSError(OSErrorCode);  // true for noErr; otherwise tells the user

fs::path File_GetPrefsFolder();  // the user's folder for this program, created if missing

OSErrorCode File_ReadAll(const fs::path&, std::string& bytes);
OSErrorCode File_ReadText(const fs::path&, std::string&);  // for text files that may come from other programs
OSErrorCode File_Replace(const fs::path&,
                         std::string_view bytes);  // leaves the old file or the new one, never a part

// Use for every name from a file, a table or a message. None: it leads out of the folder. The file need not exist. "\"
// separates folders too, and an existing file is found in any letter case.
std::optional<fs::path> File_InFolder(const fs::path& folder, std::string_view name);

// The system's dialogs; none: canceled. Saving asks before it replaces a file. Put other files of an export next to the
// first, in its parent_path().
std::optional<fs::path> AskOutputFile(std::string_view defaultName, std::string_view prompt);
std::optional<fs::path> AskInputFile(std::string_view prompt, std::string_view pattern = "*");  // "*.txt *.csv"
std::optional<fs::path> ChooseFolder(std::string_view prompt);

// A file that stays open. Others can read it, but only one program can write to it (fileBusy).
class File {
 public:
  enum Mode { Read, ReadWrite, Create };  // Create: makes a missing file
  File() = default;
  File(File&& other) noexcept : file_(std::exchange(other.file_, -1)) {}
  File& operator=(File&& other) noexcept {
    std::swap(file_, other.file_);
    return *this;
  }
  ~File() { close(); }

  OSErrorCode open(const fs::path&, Mode);
  OSErrorCode read(std::int64_t at, void* bytes, std::size_t count) const;  // eofErr: the file has fewer
  OSErrorCode write(std::int64_t at, const void* bytes, std::size_t count);
  std::int64_t size() const;
  OSErrorCode close();  // reports bytes that were not written after all

 private:
  int file_ = -1;
};

// Reads text files of rows and fields. Lines end with CR, LF or CR LF; the last one needs none. Fields have any length.
// Quotes around a field are removed and protect its delimiters; a doubled quote in it means one. A quote without a
// partner on the same line is an ordinary character.
class TextReader {
 public:
  explicit TextReader(std::string text) : text_(std::move(text)) {}
  bool row(std::vector<std::string>& fields, char delimiter);  // false: no more. An empty line is one empty field
  // For files that are not made of rows: the text up to the next delimiter, line ends included.
  bool field(std::string&, char delimiter, bool strip = true);

 private:
  std::string take(std::string_view ends, bool strip);
  std::string text_;
  std::size_t at_ = 0;
};

// A record as it is in a file, with numbers at fixed offsets. Reading past its end gives zeros; writing there extends
// it.
class ByteImage {
 public:
  explicit ByteImage(std::string bytes = {}, bool bigEndian = false)
      : bytes_(std::move(bytes)), bigEndian_(bigEndian) {}
  std::uint32_t u(std::size_t at, int size) const;
  std::int16_t i16(std::size_t at) const { return static_cast<std::int16_t>(u(at, 2)); }
  std::string text(std::size_t at, std::size_t max) const;  // up to a zero, or `max` characters
  std::string pstr(std::size_t at, std::size_t max) const;  // a length byte and at most `max` characters

  void set(std::size_t at, int size, std::uint32_t);
  void setText(std::size_t at, std::size_t max, std::string_view);  // cut; the rest is filled with zeros
  void setPstr(std::size_t at, std::size_t max, std::string_view);
  const std::string& bytes() const { return bytes_; }

 private:
  std::string bytes_;
  bool bigEndian_;
};
