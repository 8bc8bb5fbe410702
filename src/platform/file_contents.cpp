#include <algorithm>

#include "platform/files.h"
#include "platform/text.h"

bool TextReader::row(std::vector<std::string>& fields, char delimiter) {
  fields.clear();
  if (at_ == text_.size()) return false;
  const std::string ends{delimiter, '\r', '\n'};
  for (;;) {
    fields.push_back(take(ends, true));
    if (at_ == text_.size()) return true;
    const char end = text_[at_++];
    if (end == delimiter) continue;
    if (end == '\r' && text_[at_] == '\n') ++at_;
    return true;
  }
}

bool TextReader::field(std::string& field, char delimiter, bool strip) {
  if (delimiter != '\n' && at_ > 0 && text_[at_ - 1] == '\r' && text_[at_] == '\n') ++at_;
  if (at_ == text_.size()) return false;
  if (delimiter == '\r' || delimiter == '\n') {
    const std::size_t end = std::min(text_.find(delimiter, at_), text_.size());
    const bool quoted = strip && end - at_ >= 2 && text_[at_] == '"' && text_[end - 1] == '"';
    field = text_.substr(at_ + quoted, end - at_ - 2 * quoted);
    at_ = end;
  } else {
    field = take({&delimiter, 1}, strip);
  }
  at_ += at_ < text_.size();
  return true;
}

// The text up to the next of `ends`, where it stops.
std::string TextReader::take(std::string_view ends, bool strip) {
  const std::size_t start = at_;
  std::string inside;
  std::size_t from = start;  // after the quotes, if there are any
  if (text_[start] == '"')
    for (std::size_t i = start + 1; i < text_.size() && text_[i] != '\r' && text_[i] != '\n'; ++i) {
      if (text_[i] == '"' && text_[++i] != '"') {
        from = i;
        break;
      }
      inside += text_[i];
    }
  at_ = std::min(text_.find_first_of(ends, from), text_.size());
  return strip && from > start ? inside + text_.substr(from, at_ - from) : text_.substr(start, at_ - start);
}

std::uint32_t ByteImage::u(std::size_t at, int size) const {
  std::uint32_t n = 0;
  for (int i = 0; i < size; ++i) {
    const std::size_t place = at + static_cast<std::size_t>(bigEndian_ ? i : size - 1 - i);
    n = n << 8 | (place < bytes_.size() ? static_cast<unsigned char>(bytes_[place]) : 0);
  }
  return n;
}

std::string ByteImage::text(std::size_t at, std::size_t max) const {
  if (at >= bytes_.size()) return {};
  const std::string all = bytes_.substr(at, max);
  return all.substr(0, all.find('\0'));
}

std::string ByteImage::pstr(std::size_t at, std::size_t max) const {
  return at >= bytes_.size() ? std::string() : bytes_.substr(at + 1, std::min<std::size_t>(u(at, 1), max));
}

void ByteImage::set(std::size_t at, int size, std::uint32_t value) {
  bytes_.resize(std::max(bytes_.size(), at + static_cast<std::size_t>(size)));
  for (int i = 0; i < size; ++i, value >>= 8)
    bytes_[at + static_cast<std::size_t>(bigEndian_ ? size - 1 - i : i)] = static_cast<char>(value);
}

void ByteImage::setText(std::size_t at, std::size_t max, std::string_view text) {
  std::string all(text.substr(0, max));
  all.resize(max);
  bytes_.resize(std::max(bytes_.size(), at + max));
  bytes_.replace(at, max, all);
}

void ByteImage::setPstr(std::size_t at, std::size_t max, std::string_view text) {
  set(at, 1, static_cast<std::uint32_t>(std::min({text.size(), max, std::size_t{255}})));
  setText(at + 1, max, text);
}
