#pragma once
// XML files for the states. Their lines are data: a table names the elements of a record and where the values come
// from.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// {"Student"} opens an element, {"/Student"} closes it. With `values` there is a line for each value, and none without
// a value. A tag may have attributes: {"Name Type=\"04\""}. An empty tag gives lines of text only.
template <class R>
struct XmlLine {
  const char* tag;
  std::vector<std::string> (*values)(const R&) = nullptr;
};

// Lines end in CR and are not indented; an element without text is <A></A>. Values are escaped.
class XmlFile {
 public:
  // Writes a root with its schema, then SchemaVersion. Receivers know only printable ASCII: all else becomes spaces.
  XmlFile(const char* root, const char* schema, int version);
  XmlFile();  // writes an XML declaration; text is UTF-8

  template <class R>
  void write(std::span<const XmlLine<R>> lines, const R& record) {
    for (const XmlLine<R>& line : lines) {
      if (line.values)
        for (const std::string& value : line.values(record)) element(line.tag, value);
      else
        tag(line.tag);
    }
  }
  template <class R, std::size_t N>
  void write(const XmlLine<R> (&lines)[N], const std::type_identity_t<R>& record) {
    write(std::span<const XmlLine<R>>(lines), record);
  }
  void tag(std::string_view);    // as a line without values
  void close(int elements = 1);  // those opened last
  std::string finish();          // closes what is open, and returns the file's bytes

 private:
  void element(std::string_view tag, std::string_view value);

  bool ascii_;
  std::string text_;
  std::vector<std::string> open_;
};

// What is left of a text when only some characters are allowed in it. Except with Printable, it loses its spaces, too:
// a name like "Van Der Berg" becomes one word.
enum class TextClass : std::uint8_t { Printable = 1, Name, LettersAndDigits, Digits };
std::string filtered(std::string_view, TextClass);
