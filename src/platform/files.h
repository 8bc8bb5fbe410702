#pragma once
// Files and folders. Paths are the system's, in UTF-8: a name that is shown or stored passes through platform/text.h.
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
  ioErr = -36,  // also every error of the system that has no code of its own
  eofErr = -39,
  notFound = -43,
  fileExists = -48,
  fileBusy = -49,
  noPermission = -54,
  writeProtected = -61,
  resourceNotFound = -192,
  resourceNotAdded = -194
};
bool File_ReportOSError(OSErrorCode);  // true for noErr, else tells the user

fs::path File_GetPrefsFolder();  // the user's own for this program, made when missing

OSErrorCode File_ReadAll(const fs::path&, std::string& bytes);
OSErrorCode File_ReadText(const fs::path&, std::string&);  // every text file that another program may have written
OSErrorCode File_Replace(const fs::path&,
                         std::string_view bytes);  // there is the old file or the whole new one, never a part

// For every name out of a file, a table or a message: none when it leads out of the folder. The file need not exist.
// "\" separates too, and letter case is that of the file that exists.
std::optional<fs::path> File_InFolder(const fs::path& folder, std::string_view name);

// The system's dialogs; none: cancelled. Saving asks before it replaces a file. Further files of an export go beside
// the first, into its parent_path().
std::optional<fs::path> AskOutputFile(std::string_view defaultName, std::string_view prompt);
std::optional<fs::path> AskInputFile(std::string_view prompt, std::string_view pattern = "*");  // "*.txt *.csv"
std::optional<fs::path> ChooseFolder(std::string_view prompt);

// A file that stays open. Others may read it; for writing only one program has it (fileBusy).
class File {
 public:
  enum Mode { Read, ReadWrite, Create };  // Create: made when it is missing
  File() = default;
  File(File&& other) noexcept : file_(std::exchange(other.file_, -1)) {}
  File& operator=(File&& other) noexcept {
    std::swap(file_, other.file_);
    return *this;
  }
  ~File() { close(); }

  OSErrorCode open(const fs::path&, Mode);
  OSErrorCode read(std::int64_t at, void* bytes, std::size_t count) const;  // eofErr: there are fewer
  OSErrorCode write(std::int64_t at, const void* bytes, std::size_t count);
  std::int64_t size() const;
  OSErrorCode close();  // tells of bytes that did not arrive after all

 private:
  int file_ = -1;
};

// Reads text files of rows and fields. Lines end with CR, LF or CR LF, the last one also without; fields have any
// length. Quotes around a field are taken off and protect its delimiters; a doubled quote in it is one. Without its
// partner in the same line a quote is a character like others.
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

// A record as it lies in a file, with numbers at fixed places. Reading behind its end gives zeros, writing there
// extends it.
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
