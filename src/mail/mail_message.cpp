#include "mail/mail_message.h"

#include <ctime>
#include <iomanip>
#include <locale>
#include <sstream>

#include "platform/text.h"

namespace {
constexpr std::string_view latin1 = "ISO-8859-1", windows = "windows-1252";
constexpr std::size_t longestLine = 998;

int code(char c) { return static_cast<unsigned char>(c); }
bool isControl(char c) { return code(c) < ' ' || code(c) == 127; }
bool isAscii(std::string_view text) {
  return std::ranges::none_of(text, [](char c) { return code(c) == 0 || code(c) > 127; });
}

std::string oneLine(std::string_view text) {
  std::string line(text);
  std::ranges::replace_if(line, isControl, ' ');
  return line;
}

std::string quoted(std::string_view text) {
  std::string all = "\"";
  for (const char c : oneLine(text)) {
    if (c == '"' || c == '\\') all += '\\';
    all += c;
  }
  return all + '"';
}

// Header text with letters beyond ASCII, as encoded words of at most 75 characters.
std::string encodedWords(std::string_view text) {
  constexpr std::size_t bytesInWord = 42;
  std::string words;
  for (std::size_t at = 0; at < text.size(); at += bytesInWord)
    words +=
        Fmt("%s=?%s?B?%s?=", at ? "\r\n " : "", windows.data(), Base64Encode(text.substr(at, bytesInWord)).c_str());
  return words;
}

std::string mailbox(std::string_view name, std::string_view address) {
  return (isAscii(name) ? quoted(name) : encodedWords(oneLine(name))) + " <" + std::string(address) + ">";
}

// name="value"; with letters beyond ASCII, in the form of RFC 2231.
std::string parameter(const char* name, std::string_view value) {
  if (isAscii(value)) return Fmt("; %s=%s", name, quoted(value).c_str());
  std::string all = Fmt("; %s*=utf-8''", name);
  for (const char c : Text_ToUtf8(oneLine(value))) {
    const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '.';
    all += plain ? std::string(1, c) : Fmt("%%%02X", code(c));
  }
  return all;
}

std::string recipientsLine(const MailMessage& message) {
  std::string all = "To: ";
  std::size_t lineStart = 0;
  for (const auto& address : mail::addresses(message.recipients)) {
    const std::string next = mailbox(message.recipientName, address);
    const bool full = all.size() + next.size() - lineStart > longestLine - 3;
    if (all.size() > 4) all += full ? ",\r\n " : ", ";
    if (full) lineStart = all.size();
    all += next;
  }
  return all + "\r\n";
}

std::string dateText(Seconds1904 now) {
  const DateTimeFields d = Date_SecondsToRecord(now);
  std::tm local{};
  local.tm_year = d.year - 1900;
  local.tm_mon = d.month - 1;
  local.tm_mday = d.day;
  local.tm_hour = d.hour;
  local.tm_min = d.minute;
  local.tm_sec = d.second;
  local.tm_isdst = -1;
  std::mktime(&local);  // finds the weekday and the time zone
  std::ostringstream text;
  text.imbue(std::locale::classic());
  text << std::put_time(&local, "%a, %d %b %Y %H:%M:%S %z");
  return text.str();
}

// Every line ends with CR LF, whatever ended it before.
std::string withLineEnds(std::string_view text) {
  std::string all;
  all.reserve(text.size() + text.size() / 16);
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '\r' && text[i] != '\n') {
      all += text[i];
      continue;
    }
    if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') ++i;
    all += "\r\n";
  }
  return all;
}

bool hasLongLine(std::string_view text) {
  for (std::size_t start = 0; text.size() - start > longestLine;) {
    const std::size_t end = text.find("\r\n", start);
    if (std::min(end, text.size()) - start > longestLine) return true;
    if (end == text.npos) return false;
    start = end + 2;
  }
  return false;
}

// A single dot would end the message, so each line that begins with one gets another.
std::string dotsDoubled(std::string text) {
  if (text.starts_with('.')) text.insert(0, ".");
  for (auto at = text.find("\r\n."); at != text.npos; at = text.find("\r\n.", at + 4)) text.insert(at + 2, ".");
  return text;
}

bool isBase64(const MailPart& part) { return Str_CompareNoCase(part.encoding, "base64") == 0; }

MailPart sendable(MailPart part) {
  if (isBase64(part)) return part;
  part.body = withLineEnds(part.body);
  if (isAscii(part.body) && !hasLongLine(part.body)) {
    part.body = dotsDoubled(std::move(part.body));
    return part;
  }
  const bool onlyWindows = std::ranges::any_of(part.body, [](char c) { return code(c) >= 0x80 && code(c) <= 0x9f; });
  if (const auto at = part.type.find(latin1); onlyWindows && at != part.type.npos)
    part.type.replace(at, latin1.size(), windows);
  part.encoding = "base64";
  part.body = Base64Encode(part.body);
  return part;
}

std::string partText(const MailPart& given) {
  const MailPart part = sendable(given);
  std::string text = "Content-Type: " + part.type + "\r\nContent-Transfer-Encoding: " + part.encoding +
                     "\r\nContent-Disposition: " + part.disposition + "\r\n\r\n";
  if (!isBase64(part)) return text + part.body + "\r\n";
  constexpr std::size_t lineLength = 76;
  text.reserve(text.size() + (part.body.size() / lineLength + 1) * (lineLength + 2));
  for (std::size_t at = 0; at < part.body.size(); at += lineLength)
    text.append(part.body, at, lineLength).append("\r\n");
  return text;
}
}  // namespace

std::string Base64Encode(std::string_view bytes) {
  constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    const auto byte = [&](std::size_t n) {
      return at + n < bytes.size() ? static_cast<unsigned>(code(bytes[at + n])) : 0;
    };
    const unsigned bits = byte(0) << 16 | byte(1) << 8 | byte(2);
    for (const int shift : {18, 12, 6, 0}) text += digits[bits >> shift & 63];
  }
  for (std::size_t n = bytes.size(); n % 3; ++n) text[text.size() - 1 - (n - bytes.size())] = '=';
  return text;
}

MailPart mail::textPart(std::string_view text, bool html) {
  return {Fmt("%s; charset=%s", html ? "text/HTML" : "text/plain", latin1.data()), "7bit", "inline", std::string(text)};
}

MailPart mail::attachment(std::string_view fileName, std::string_view bytes) {
  return {"application/octet-stream" + parameter("name", fileName), "base64",
          "attachment" + parameter("filename", fileName), Base64Encode(bytes)};
}

std::vector<std::string> mail::split(std::string_view text, std::string_view separators) {
  std::vector<std::string> parts;
  for (std::size_t at = 0; (at = text.find_first_not_of(separators, at)) != text.npos;) {
    const std::size_t end = std::min(text.find_first_of(separators, at), text.size());
    parts.emplace_back(text.substr(at, end - at));
    at = end;
  }
  return parts;
}

bool mail::isAddress(std::string_view text) {
  const std::size_t at = text.find('@');
  return at != text.npos && at > 0 && at + 1 < text.size() &&
         std::ranges::none_of(text, [](char c) { return isControl(c) || c == ' ' || c == '<' || c == '>'; });
}

std::string mail::text(const MailMessage& message, std::string_view unique, Seconds1904 now) {
  const std::string id(unique), subject = oneLine(message.subject);
  const std::size_t at = message.sender.find('@');
  std::string text = "From: " + mailbox(message.senderName, message.sender) + "\r\n" + recipientsLine(message) +
                     "Subject: " + (isAscii(subject) ? subject : encodedWords(subject)) + "\r\nMIME-Version: 1.0\r\n";
  text += "Date: " + dateText(now) + "\r\n";
  text += Fmt("Message-ID: <%s.%s@%s>\r\n", std::to_string(now).c_str(), id.c_str(),
              at == std::string::npos ? "localhost" : message.sender.c_str() + at + 1);
  if (message.parts.size() == 1) return text + partText(message.parts.front());

  const std::string boundary = "----=_Part_" + id;
  text += "Content-Type: multipart/mixed; boundary=\"" + boundary +
          "\"\r\n\r\nThis is a multi-part message in MIME format.\r\n";
  for (const MailPart& part : message.parts) text += "\r\n--" + boundary + "\r\n" + partText(part);
  return text + "\r\n--" + boundary + "--\r\n";
}
