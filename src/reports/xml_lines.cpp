#include "reports/xml_lines.h"

#include <algorithm>

#include "platform/text.h"

namespace {
constexpr bool isPrintable(char c) { return c >= ' ' && c <= '~'; }
constexpr bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

constexpr bool belongs(char c, TextClass allowed) {
  switch (allowed) {
    case TextClass::Name: return isLetter(c) || c == '\'' || c == '-';
    case TextClass::LettersAndDigits: return isLetter(c) || Char_IsDigit(c);
    case TextClass::Digits: return Char_IsDigit(c);
    default: return isPrintable(c);
  }
}

void appendEscaped(std::string& out, std::string_view text, bool ascii) {
  for (const char c : text) switch (c) {
      case '&': out += "&amp;"; break;
      case '<': out += "&lt;"; break;
      case '>': out += "&gt;"; break;
      case '"': out += "&quot;"; break;
      case '\'': out += "&apos;"; break;
      default: out += (ascii ? !isPrintable(c) : c >= 0 && c < ' ') ? ' ' : c;
    }
}

std::string_view nameOf(std::string_view tag) { return tag.substr(0, tag.find(' ')); }
}  // namespace

XmlFile::XmlFile() : ascii_(false), text_("<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r") {}

XmlFile::XmlFile(const char* root, const char* schema, int version) : ascii_(true) {
  tag(Fmt("%s xsi:noNamespaceSchemaLocation=\"%s\" xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"", root,
          schema));
  element("SchemaVersion", std::to_string(version));
  text_ += '\r';  // an empty line, in all files of this kind
}

void XmlFile::tag(std::string_view tag) {
  text_ += '<';
  text_ += tag;
  text_ += ">\r";
  if (!tag.starts_with('/'))
    open_.emplace_back(nameOf(tag));
  else if (!open_.empty())
    open_.pop_back();
}

void XmlFile::element(std::string_view tag, std::string_view value) {
  if (!tag.empty()) text_.append("<").append(tag).append(">");
  appendEscaped(text_, ascii_ ? value : std::string_view(Text_ToUtf8(value)), ascii_);
  if (!tag.empty()) text_.append("</").append(nameOf(tag)).append(">");
  text_ += '\r';
}

void XmlFile::close(int elements) {
  while (elements-- > 0) tag("/" + open_.back());
}

std::string XmlFile::finish() {
  close(static_cast<int>(open_.size()));
  return std::move(text_);
}

std::string filtered(std::string_view value, TextClass allowed) {
  std::string text = Str_TrimLeading(value);
  std::ranges::replace_if(
      text, [&](char c) { return !belongs(c, allowed); }, ' ');
  return allowed == TextClass::Printable ? text : Str_RemoveBlanks(text);
}
