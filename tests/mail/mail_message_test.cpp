#include "mail/mail_message.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
using testing::HasSubstr;

const Seconds1904 now = Date_RecordToSeconds({2017, 12, 26, 9, 5});

std::string textOf(const MailMessage& message) { return mail::text(message, "1_2.3", now); }

TEST(MailMessage, WritesOneText) {
  const MailMessage message{.recipients = "a@x.org,, b@y.org",
                            .sender = "office@pine.example",
                            .senderName = "The \"Office\"",
                            .recipientName = "Ann\r\nLee",
                            .subject = "Snow\r\nBcc: all@x.org",
                            .parts = {mail::textPart("No school.\r.\n..a\r\nend")}};
  EXPECT_EQ(textOf(message),
            "From: \"The \\\"Office\\\"\" <office@pine.example>\r\n"
            "To: \"Ann  Lee\" <a@x.org>, \"Ann  Lee\" <b@y.org>\r\n"
            "Subject: Snow  Bcc: all@x.org\r\n"
            "MIME-Version: 1.0\r\n"
            "Date: Tue, 26 Dec 2017 09:05:00 -0600\r\n"
            "Message-ID: <3597123900.1_2.3@pine.example>\r\n"
            "Content-Type: text/plain; charset=ISO-8859-1\r\n"
            "Content-Transfer-Encoding: 7bit\r\n"
            "Content-Disposition: inline\r\n"
            "\r\n"
            "No school.\r\n..\r\n...a\r\nend\r\n");
}

TEST(MailMessage, WritesTextAndAttachment) {
  const MailMessage message{
      .parts = {mail::textPart("<b>Hi</b>", true), mail::attachment("a \"b\".pdf", std::string(149, '\0'))}};
  const std::string zeros(76, 'A');
  EXPECT_THAT(textOf(message), HasSubstr("Content-Type: multipart/mixed; boundary=\"----=_Part_1_2.3\"\r\n"
                                         "\r\n"
                                         "This is a multi-part message in MIME format.\r\n"
                                         "\r\n"
                                         "------=_Part_1_2.3\r\n"
                                         "Content-Type: text/HTML; charset=ISO-8859-1\r\n"
                                         "Content-Transfer-Encoding: 7bit\r\n"
                                         "Content-Disposition: inline\r\n"
                                         "\r\n"
                                         "<b>Hi</b>\r\n"
                                         "\r\n"
                                         "------=_Part_1_2.3\r\n"
                                         "Content-Type: application/octet-stream; name=\"a \\\"b\\\".pdf\"\r\n"
                                         "Content-Transfer-Encoding: base64\r\n"
                                         "Content-Disposition: attachment; filename=\"a \\\"b\\\".pdf\"\r\n"
                                         "\r\n" +
                                         zeros + "\r\n" + zeros + "\r\n" + std::string(47, 'A') +
                                         "=\r\n"
                                         "\r\n"
                                         "------=_Part_1_2.3--\r\n"));
}

TEST(MailMessage, EncodesWhatIsNoShortLineOfAscii) {
  struct Case {
    std::string body, type, encoded;
  };
  for (const auto& [body, type, encoded] :
       {Case{"Jos\xe9\n", "ISO-8859-1", "Sm9z6Q0K\r\n"}, Case{"\x93Hi\x94", "windows-1252", "k0hplA==\r\n"},
        Case{std::string(999, 'a'), "ISO-8859-1", "YWFhYWFh"}}) {
    const std::string text = textOf({.subject = "Jos\xe9", .parts = {mail::textPart(body)}});
    EXPECT_THAT(text, HasSubstr("charset=" + type + "\r\nContent-Transfer-Encoding: base64\r\n"));
    EXPECT_THAT(text, HasSubstr("\r\n\r\n" + encoded));
    EXPECT_THAT(text, HasSubstr("Subject: =?windows-1252?B?Sm9z6Q==?=\r\n"));
  }
  EXPECT_EQ(mail::attachment("Jos\xe9 1.pdf", "").disposition, "attachment; filename*=utf-8''Jos%C3%A9%201.pdf");
}

TEST(MailMessage, NamesAnyNumberOfRecipientsInLinesThatServersTake) {
  std::string recipients;
  for (int n = 100; n < 140; ++n) recipients += "someone." + std::to_string(n) + "@pine.example, ";
  const std::string text = textOf({.recipients = recipients, .recipientName = "Ann Lee"});
  std::size_t longest = 0, found = 0;
  for (const auto& line : mail::split(text, "\r\n")) longest = std::max(longest, line.size());
  for (const auto& address : mail::addresses(recipients))
    found += text.find("\"Ann Lee\" <" + address + ">") != text.npos;
  EXPECT_LE(longest, 998u);
  EXPECT_EQ(found, 40u);
}
}  // namespace
