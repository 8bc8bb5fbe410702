#pragma once
// Text files that other programs read: a table says what goes where in a line, and one writer makes the lines.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/columns.h"
#include "platform/files.h"

// What separates the columns of a line. Fixed: nothing, they have fixed positions.
enum class Join : std::uint8_t { Fixed, Tab, TabAfterEach, Comma, Quoted };  // Quoted: commas, every column in quotes

// How a value fills its width. In a fixed line it never takes more; otherwise only Cut and Quote shorten it.
enum class Pad : std::uint8_t {
  Zeros,  // "0042", "-042"
  Left,   // "ANN  "
  Right,  // "  042"
  Cut,    // as it is; width 0: whole
  Quote   // the same, in quotes
};

template <class R>
struct FileField {
  int at;  // position or column, from 1
  int width;
  Pad pad;
  std::string (*value)(const R&);
  const char* name = "";  // what the user reads when the value doesn't fit
};
template <class R>
struct FileLayout {
  int size;  // positions or columns; those that no field fills are blank or empty
  std::span<const FileField<R>> fields;
};

// static_assert(sound(LbFile)): the fields ascend, stay inside the line and don't overlap.
template <class R>
consteval bool sound(const FileLayout<R>& layout, Join join = Join::Fixed) {
  int free = 1;
  for (const FileField<R>& f : layout.fields) {
    const int places = join == Join::Fixed ? f.width : 1;
    if (f.at < free || places < 1 || f.width < 0 || f.at + places - 1 > layout.size) return false;
    if (join == Join::Fixed && f.pad == Pad::Quote) return false;
    free = f.at + places;
  }
  return free > 1;
}

// Values.
std::string num(std::int64_t);
std::string letter(std::string_view, char empty);  // its first character; `empty` may be the zero character
inline std::string letter(char c, char empty) { return {c ? c : empty}; }

// Writes the whole file; after a failure, the old file stays. False: the user has been told "IO Error." and `failure`.
// A failure that begins with "I/O Error." is the whole message.
constexpr std::string_view ErrorWritingFile = "Error writing file.",
                           ErrorCreatingTextFile = "Error creating TEXT file.",
                           IoErrorCreatingTextFile = "I/O Error.  Error creating TEXT file.";
bool WriteOutputFile(const fs::path&, std::string_view bytes, std::string_view failure = ErrorWritingFile);

// No value shifts a column: tabs and line ends in it become spaces, and so do commas that would separate.
class FileWriter {
 public:
  explicit FileWriter(Join join, std::string_view lineEnd = "\r\n") : join_(join), lineEnd_(lineEnd) {}

  template <class R>
  void add(const FileLayout<R>& layout, const std::type_identity_t<R>& row, std::string_view who = {}) {
    begin(static_cast<std::size_t>(layout.size));
    for (const FileField<R>& f : layout.fields) put({f.at, f.width, f.pad, f.name}, f.value(row), who);
    end();
  }
  void add(const std::vector<std::string>& columns);  // each in full: headings, for instance

  int lines() const { return lines_; }
  const std::string& text() const { return text_; }
  std::vector<std::string> misfits;  // numbers that a fixed line has no room for, written as zeros: who, what

  // Like WriteOutputFile, and tells the user of misfits.
  bool save(const fs::path&, std::string_view failure = ErrorWritingFile) const;

 private:
  struct Place {
    int at, width;
    Pad pad;
    const char* name;
  };
  void begin(std::size_t size);
  void put(const Place&, std::string value, std::string_view who);
  void end();
  std::string column(std::string value, bool quoted) const;

  Join join_;
  std::string lineEnd_, text_;
  std::string line_;                  // Fixed
  std::vector<std::string> columns_;  // all others
  int lines_ = 0;
};

// Asks for the file and writes the table with tabs, its titles first if it has any. False: canceled, or the user knows
// why not.
bool WriteTextFile(const TableText&, std::string_view defaultName = "", std::string_view lineEnd = "\r",
                   const std::vector<std::string>& aboveTitles = {}, std::string_view failure = ErrorWritingFile);
template <class Row>
bool WriteTextFile(const std::vector<ListColumn<Row>>& columns, const std::vector<Row>& rows,
                   std::string_view defaultName = "", std::string_view lineEnd = "\r",
                   std::string_view failure = ErrorWritingFile) {
  return WriteTextFile(Table_Of(columns, rows), defaultName, lineEnd, {}, failure);
}
