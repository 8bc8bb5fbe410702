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
  std::string user, password;  // for the login
};

// Sends several messages. A failure does not hold up the others: the user is told at the end.
class MailRun {
 public:
  bool start();  // reads the settings; call it also to continue. False: the user has been told
  // Sends to all addresses that can be reached; false: to none. `goOn` is called while the server keeps us waiting:
  // false is the user's Stop. A message that is under way is not given up.
  bool send(
      MailMessage, const std::function<bool()>& goOn = [] { return true; });
  // Who did not get the last message, and the server's reasons. Empty: everyone got it.
  const std::string& problem() const { return problem_; }
  bool mayPass() const { return mayPass_; }    // it failed, but not because of its addresses
  bool hopeless() const { return hopeless_; }  // the server can't be used: every further message will fail right away
  void tell();  // tells of the first address that failed, or why the server can't be used; nothing if all went well

 private:
  void refused(const std::string& address, const std::string& answer);
  bool fail(std::string_view problem);
  SmtpSettings settings_;
  std::map<std::pair<std::string, std::string>, std::string> answers_;  // by MailMessage::once and address; "": taken
  std::string problem_, warning_;
  bool reached_ = false, mayPass_ = false, hopeless_ = false;
};

bool SmtpSendMessage(const MailMessage&);  // only this one; false: the user has been told

// Tries the server until it would take a message, and sends none. False: the user has been told.
bool SmtpTestSettings(std::string_view greetingHost, const SmtpSettings&);
