#pragma once
// Sends e-mail through the district's mail server.
#include <cstdint>
#include <functional>
#include <map>
#include <utility>

#include "mail/mail_message.h"

struct SmtpSettings {
  std::string server;          // "host" or "host:port"
  std::uint8_t security = 0;   // 1: with a login, 2: over a secure connection, 3: both
  std::string user, password;  // of the login
};

// Sends several messages. A failure holds up nobody: the user is told at the end.
class MailRun {
 public:
  bool start();  // reads the settings, also to go on; false: the user has been told
  // To all of its addresses that can be reached; false: to none. `goOn` is asked while the server keeps us
  // waiting: false is the user's Stop. A message that is under way is not given up.
  bool send(
      MailMessage, const std::function<bool()>& goOn = [] { return true; });
  // Whom the last message did not reach, in the server's words. Empty: it reached all.
  const std::string& problem() const { return problem_; }
  bool mayPass() const { return mayPass_; }    // it failed, but not because of its addresses
  bool hopeless() const { return hopeless_; }  // the server can't be used: every further message will fail, at once
  void tell();  // of the first address that failed, or why the server can't be used; nothing, if all went well

 private:
  void refused(const std::string& address, const std::string& answer);
  bool fail(std::string_view problem);
  SmtpSettings settings_;
  std::map<std::pair<std::string, std::string>, std::string> answers_;  // by MailMessage::once and address; "": taken
  std::string problem_, warning_;
  bool reached_ = false, mayPass_ = false, hopeless_ = false;
};

bool SmtpSendMessage(const MailMessage&);  // alone; false: the user has been told

// Goes as far as the server takes messages, and sends none. False: the user has been told.
bool SmtpTestSettings(std::string_view greetingHost, const SmtpSettings&);
