#pragma once
// Sends e-mail through the district's mail server.
#include <cstdint>

#include "mail/mail_message.h"

struct SmtpSettings {
  std::string server;          // "host" or "host:port"
  std::uint8_t security = 0;   // 1: with a login, 2: over a secure connection, 3: both
  std::string user, password;  // of the login
};

// Sends several messages. The user is told of the first that fails, and when the server can no longer be used.
class MailRun {
 public:
  bool start();  // reads the settings; false: the user has been told
  bool send(const MailMessage&);
  bool hopeless() const { return hopeless_; }  // the server can't be used: every further message will fail, at once

 private:
  bool fail(std::string_view problem);
  SmtpSettings settings_;
  bool reached_ = false, hopeless_ = false, told_ = false;
};

bool SmtpSendMessage(const MailMessage&);  // alone; false: the user has been told

// Goes as far as the server takes messages, and sends none. False: the user has been told.
bool SmtpTestSettings(std::string_view greetingHost, const SmtpSettings&);
