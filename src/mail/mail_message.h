#pragma once
// An e-mail, and its text as mail servers take it: lines of ASCII. Everything else is sent encoded.
#include <string>
#include <string_view>
#include <vector>

#include "platform/dates.h"

struct MailPart {
  std::string type, encoding, disposition;  // the values of its header lines
  std::string body;                         // with the encoding "base64", one line without breaks
};

struct MailMessage {
  std::string recipients;  // addresses, separated by commas, semicolons or spaces
  std::string sender, senderName, recipientName, subject;
  std::vector<MailPart> parts;
  std::string once{};  // if set: in one run, a mailbox gets only the first message with the same text here
};

std::string Base64Encode(std::string_view);

namespace mail {
MailPart textPart(std::string_view text, bool html = false);
MailPart attachment(std::string_view fileName, std::string_view bytes);

std::vector<std::string> split(std::string_view text, std::string_view separators);  // skips empty parts
inline std::vector<std::string> addresses(std::string_view list) { return split(list, ",; "); }
inline constexpr char NoReplyToAddress[] = "Replies need an e-mail address, as in office@school.org.";
bool isAddress(std::string_view);  // name@place, without characters that could end the command or header

// Returns what follows DATA, up to the single dot. `unique` has only digits, "_" and "."; no other message has it.
std::string text(const MailMessage&, std::string_view unique, Seconds1904 now);
}  // namespace mail
