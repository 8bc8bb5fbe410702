#include "reports/file_layout.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/text.h"

namespace {
constexpr std::size_t MisfitsShown = 12;

std::string inQuotes(std::string_view value) {
  std::string text = "\"";
  for (const char c : value) text.append(c == '"' ? 2 : 1, c);
  return text + '"';
}

void fill(std::string& value, std::size_t width, Pad pad) {
  if (value.size() >= width || pad == Pad::Cut || pad == Pad::Quote) return;
  const std::size_t at = pad == Pad::Left ? value.size() : pad == Pad::Zeros && value.starts_with('-') ? 1 : 0;
  value.insert(at, width - value.size(), pad == Pad::Zeros ? '0' : ' ');
}

void tell(std::span<const std::string> misfits) {
  std::string text = "These numbers are too long for the file. It has zeros in their place:\n";
  for (const std::string& misfit : misfits.first(std::min(misfits.size(), MisfitsShown))) text += "\n" + misfit;
  if (misfits.size() > MisfitsShown) text += Fmt("\nand %zu more.", misfits.size() - MisfitsShown);
  WarningBox(text);
}
}  // namespace

std::string num(std::int64_t n) { return std::to_string(n); }
std::string letter(std::string_view text, char empty) { return {text.empty() ? empty : text[0]}; }

std::string FileWriter::column(std::string value, bool quoted) const {
  const bool commas = join_ == Join::Comma && !quoted;
  std::ranges::replace_if(
      value, [&](char c) { return c == '\t' || c == '\r' || c == '\n' || (commas && c == ','); }, ' ');
  return quoted ? inQuotes(value) : value;
}

void FileWriter::begin(std::size_t size) {
  if (join_ == Join::Fixed)
    line_.assign(size, ' ');
  else
    columns_.assign(size, join_ == Join::Quoted ? "\"\"" : "");
}

void FileWriter::put(const Place& place, std::string value, std::string_view who) {
  const auto width = static_cast<std::size_t>(place.width);
  const auto at = static_cast<std::size_t>(place.at - 1);
  const bool limited = join_ == Join::Fixed || ((place.pad == Pad::Cut || place.pad == Pad::Quote) && width);
  if (limited && value.size() > width) {
    if (place.pad == Pad::Zeros) {
      const std::string what = *place.name ? place.name : Fmt("position %d", place.at);
      misfits.push_back((who.empty() ? Fmt("Line %d", lines_ + 1) : std::string(who)) + ", " + what + ": " + value);
      value.clear();
    } else {
      value.resize(width);
    }
  }
  fill(value, width, place.pad);
  value = column(std::move(value), join_ == Join::Quoted || place.pad == Pad::Quote);
  if (join_ == Join::Fixed)
    line_.replace(at, value.size(), value);
  else
    columns_[at] = std::move(value);
}

void FileWriter::end() {
  const char separator = join_ == Join::Tab || join_ == Join::TabAfterEach ? '\t' : ',';
  if (join_ == Join::Fixed) text_ += line_;
  for (std::size_t n = 0; n < columns_.size(); ++n) {
    text_ += columns_[n];
    if (n + 1 < columns_.size() || join_ == Join::TabAfterEach) text_ += separator;
  }
  text_ += lineEnd_;
  ++lines_;
}

void FileWriter::add(const std::vector<std::string>& columns) {
  begin(0);
  for (const std::string& value : columns) {
    if (join_ == Join::Fixed)
      line_ += column(value, false);
    else
      columns_.push_back(column(value, join_ == Join::Quoted));
  }
  end();
}

bool WriteOutputFile(const fs::path& file, std::string_view bytes, std::string_view failure) {
  if (File_Replace(file, bytes) == noErr) return true;
  WarningBox((failure.starts_with("I/O Error.") ? "" : "IO Error. ") + std::string(failure));
  return false;
}

bool FileWriter::save(const fs::path& file, std::string_view failure) const {
  if (!WriteOutputFile(file, text_, failure)) return false;
  if (!misfits.empty()) tell(misfits);
  return true;
}

bool WriteTextFile(const TableText& table, std::string_view defaultName, std::string_view lineEnd,
                   const std::vector<std::string>& aboveTitles, std::string_view failure) {
  const auto file = AskOutputFile(defaultName, "Save Text file as:");
  if (!file) return false;
  FileWriter writer(Join::Tab, lineEnd);
  if (!aboveTitles.empty()) writer.add(aboveTitles);
  std::vector<std::string> line;
  for (const auto& column : table.columns) line.push_back(column.title);
  if (std::ranges::any_of(line, [](const std::string& title) { return !title.empty(); })) writer.add(line);
  for (int row = 0; row < table.rows; ++row) {
    for (std::size_t n = 0; n < line.size(); ++n) line[n] = table.text(row, static_cast<int>(n));
    writer.add(line);
  }
  return writer.save(*file, failure);
}
