#include "mail/smtp.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "platform/text.h"
#include "session/admin_info.h"
#include "support/certificates.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/peer.h"
#include "support/ui_script.h"

namespace {
using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::Not;
using testing::StartsWith;

const std::string user = "b2ZmaWNl", password = "c2VjcmV0";  // "office", "secret"

// What a mail server answers, except to lines that begin with one of `others`.
auto mailServer(std::map<std::string, std::string> others = {}) {
  return [others = std::move(others), text = false](const std::string& line) mutable -> std::string {
    if (text) return text = line != ".", text ? "" : "250 Taken\r\n";
    for (const auto& [begin, answer] : others)
      if (line.starts_with(begin)) return answer;
    text = line == "DATA";
    return text                                   ? "354 Go on\r\n"
           : line == "AUTH LOGIN" || line == user ? "334 \r\n"
           : line == password                     ? "235 Welcome\r\n"
                                                  : "250 OK\r\n";
  };
}

SmtpSettings settingsFor(const Peer& peer, std::uint8_t security) {
  return {Fmt("localhost:%d", peer.port()), security, "office", "secret"};
}

TEST(SmtpSettings, DecideHowTheServerIsAddressed) {
  const std::vector<std::string> login = {"EHLO 10.0.0.7", "AUTH LOGIN", user, password, "MAIL From:<>", "QUIT"},
                                 none = {"HELO 10.0.0.7", "MAIL From:<>", "QUIT"};
  for (const std::uint8_t security : {0, 1, 2, 3}) {
    Peer peer({mailServer(), "220 Hello\r\n", TestCertificate("good"), security >= 2});
    EXPECT_TRUE(SmtpTestSettings("10.0.0.7", settingsFor(peer, security)));
    auto expected = security & 1 ? login : none;
    if (security == 0) expected.front() = login.front();
    if (security >= 2) expected.insert(expected.begin(), "(secure)");
    EXPECT_THAT(peer.heard(), ElementsAreArray(expected));
  }
}

TEST(SmtpSettings, WithoutALoginMailIsEncryptedWhereItCanBe) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"250-Hi\r\n250 STARTTLS\r\n", {"EHLO me", "STARTTLS", "(secure)", "EHLO me", "MAIL From:<>", "QUIT"}},
      {"500 What?\r\n", {"EHLO me", "HELO me", "MAIL From:<>", "QUIT"}}};
  for (const auto& [offer, expected] : cases) {
    Peer peer({mailServer({{"EHLO", offer}, {"STARTTLS", "220 Go\r\n"}}), "220 Hello\r\n", TestCertificate("good")});
    EXPECT_TRUE(SmtpTestSettings("me", settingsFor(peer, 0)));
    EXPECT_THAT(peer.heard(), ElementsAreArray(expected));
  }
}

TEST(SmtpSettings, ASecureConnectionMayBeginInClearButNotStaySo) {
  Peer peer({mailServer({{"EHLO", "250-Hi\r\n250 STARTTLS\r\n"}, {"STARTTLS", "220 Go\r\n"}}), "220 Hello\r\n",
             TestCertificate("good")});
  EXPECT_TRUE(SmtpTestSettings("me", settingsFor(peer, 3)));
  const auto& heard = peer.heard();
  const auto secure = std::ranges::find(heard, "(secure)"), secret = std::ranges::find(heard, password);
  EXPECT_TRUE(secure != heard.end() && secure < secret && secret != heard.end());
}

TEST(SmtpSettings, ServerIsTrustedByItsCertificate) {
  struct Case {
    std::string certificate, problem;  // none: accepted
    std::string own = {};              // the one that the district names
  };
  for (const auto& [certificate, problem, own] :
       {Case{"good", ""}, Case{"elsewhere", "host name did not match"}, Case{"expired", "expired"},
        Case{"stranger", "issuer certificate"}, Case{"own", "self-signed"}, Case{"own", "", "own"},
        Case{"impostor", "self-signed", "own"}, Case{"expired", "expired", "expired"}})
    for (const bool atOnce : {true, false}) {  // false: when the server offers it
      Peer peer(
          {mailServer({{"EHLO", "250-Hi\r\n250-STARTTLS\r\n250 HELP\r\n"}, {"STARTTLS", "220 Go\r\n250 Injected\r\n"}}),
           "220 Hello\r\n", TestCertificate(certificate), atOnce});
      MailServerCertificate = own.empty() ? "" : TestCertificate(own);
      UiScript ui;
      if (!problem.empty()) ui.answer(problem);
      EXPECT_EQ(SmtpTestSettings("me", settingsFor(peer, atOnce ? 3 : 1)), problem.empty()) << certificate;
      MailServerCertificate.clear();
      const auto& heard = peer.heard();
      const auto secure = std::ranges::find(heard, "(secure)"), secret = std::ranges::find(heard, password);
      EXPECT_EQ(secret != heard.end(), problem.empty()) << certificate;
      EXPECT_TRUE(secret == heard.end() || secure < secret);
    }
}

TEST(SmtpSettings, FailuresNameTheStep) {
  struct Case {
    std::map<std::string, std::string> answers;
    std::string problem;
    std::string greeting = "220 Hello\r\n";
  };
  const FixedClock clock({2017, 12, 26, 9});
  for (const auto& [answers, problem, greeting] :
       {Case{{{password, "535 Not you\r\n"}}, "Server returned '535 Not you'.  The login failed."},
        Case{{{user, "500 What is " + user + "?\r\n"}}, "communicating with the server.  The login failed."},
        Case{{{"MAIL", "\a"}}, "Server returned '998 Graceful Close by Server.'."},
        Case{{}, "Server returned '421 Busy'.", "421 Busy\r\n\a"},
        Case{{{"EHLO", "250-" + std::string(70000, 'x') + "\r\n250 OK\r\n"}}, "communicating with the server."}}) {
    Peer peer({mailServer(answers), greeting});
    UiScript ui;
    ui.answer(problem);
    EXPECT_FALSE(SmtpTestSettings("me", settingsFor(peer, 1))) << problem;
  }
  UiScript ui;
  ui.answer("The SMTP address is invalid.");
  EXPECT_FALSE(SmtpTestSettings("me", {":25"}));
  ui.answer("The server was not found.");
  EXPECT_FALSE(SmtpTestSettings("me", {"no such server"}));
  Peer plain({mailServer(), "220 Hello\r\n"});
  ui.answer("The server offers no secure connection at this port.");
  EXPECT_FALSE(SmtpTestSettings("me", settingsFor(plain, 2)));
}

TEST(SmtpSettings, RepliesMayComeInPiecesAndALoginTellsOnlyWhatIsAskedFor) {
  const std::string both = "AG9mZmljZQBzZWNyZXQ=";
  const std::pair<std::map<std::string, std::string>, std::vector<std::string>> cases[] = {
      {{{"AUTH", "235 I know you\r\n"}}, {"EHLO me", "AUTH LOGIN", "MAIL From:<>", "QUIT"}},
      {{{"AUTH LOGIN", "504 What?\r\n"}, {"AUTH PLAIN", "334 \r\n"}},
       {"EHLO me", "AUTH LOGIN", "AUTH PLAIN", both, "MAIL From:<>", "QUIT"}}};
  for (auto [answers, expected] : cases) {
    answers["EHLO"] = "250-Hi\r\n25\f0-SIZE\r\n\f250 AUTH LOGIN\r\n";
    Peer peer({mailServer(answers), "220-Hello\r\n\f220 there\r\n"});
    EXPECT_TRUE(SmtpTestSettings("me", settingsFor(peer, 1)));
    EXPECT_THAT(peer.heard(), ElementsAreArray(expected));
  }
}

class MailRunTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
    }
  }
  static void store(const std::string& server) {
    AdminInfoRow row;
    row.SmtpServer = server;
    SqlErrorList e;
    ASSERT_EQ(SqlWriteAll_SysInfo_AdminInfo(e, row), 0) << e.message;
  }
  static MailMessage to(std::string recipients) {
    return {.recipients = std::move(recipients), .sender = "office@x.org", .parts = {mail::textPart("Hi")}};
  }
  TestDistrict district;
};

TEST_F(MailRunTest, SendsToAllRecipientsOfAMessage) {
  Peer peer({mailServer({{"RCPT To:<b", "251 Will forward\r\n"}}), "220 Hello\r\n"});
  store(Fmt("localhost:%d", peer.port()));
  EXPECT_TRUE(SmtpSendMessage(to("a@x.org, b@y.org")));
  auto heard = peer.heard();
  ASSERT_GT(heard.size(), 7u);
  EXPECT_THAT(
      std::vector(heard.begin(), heard.begin() + 5),
      ElementsAre("EHLO localhost", "MAIL From:<office@x.org>", "RCPT To:<a@x.org>", "RCPT To:<b@y.org>", "DATA"));
  EXPECT_THAT(std::vector(heard.end() - 4, heard.end()), ElementsAre("", "Hi", ".", "QUIT"));
}

TEST_F(MailRunTest, TellsOfTheFirstRefusalAndGoesOn) {
  const std::string endless(70000, 'x');  // as good as none, and no need to wait for it
  Peer peer({mailServer({{"RCPT To:<no", "550 No such user\r\n"}, {"RCPT To:<late", endless}}), "220 Hello\r\n"});
  store(Fmt("localhost:%d", peer.port()));
  MailRun run;
  ASSERT_TRUE(run.start());
  UiScript ui;
  EXPECT_FALSE(run.send(to("no@x.org")));
  EXPECT_FALSE(run.send(to("nobody@x.org")));
  EXPECT_FALSE(run.send(to("a@b.org>\r\nRCPT To:<x@y.org")));
  EXPECT_FALSE(run.send(to("late@x.org")));
  EXPECT_EQ(run.problem(), "The server did not answer.");
  EXPECT_TRUE(run.send(to("a@x.org")));
  ui.answer("An error occurred while sending emails.  no@x.org: 550 No such user");
  run.tell();
  EXPECT_FALSE(run.hopeless());
  EXPECT_THAT(peer.heard(), Not(Contains(StartsWith("RCPT To:<x"))));
}

TEST_F(MailRunTest, WaitsForAServerThatRestarts) {
  const FixedClock clock({2017, 12, 26, 9});
  int greeted = 0, away = 1;
  const auto answer = [&, usual = mailServer()](const std::string& line) mutable {
    return line.starts_with("EHLO") && greeted++ && away-- > 0 ? "421 Restarting\r\n\a" : usual(line);
  };
  Peer peer({answer, "220 Hello\r\n"});
  store(Fmt("localhost:%d", peer.port()));
  MailRun run;
  ASSERT_TRUE(run.start());
  EXPECT_TRUE(run.send(to("a@x.org")));
  EXPECT_TRUE(run.send(to("b@x.org")));
  away = 99;
  UiScript ui;
  EXPECT_FALSE(run.send(to("c@x.org")));
  ui.answer("Server returned '421 Restarting'.");
  run.tell();
  EXPECT_TRUE(run.hopeless());
  const auto& heard = peer.heard();
  EXPECT_EQ(std::ranges::count(heard, "RCPT To:<b@x.org>"), 1);
  EXPECT_EQ(std::ranges::count(heard, "EHLO localhost"), 3 + 3);
}

TEST_F(MailRunTest, AStopIsHeardWhileTheServerHasNoTime) {
  const FixedClock clock({2017, 12, 26, 9});
  Peer peer({mailServer(), "\a"});
  store(Fmt("localhost:%d", peer.port()));
  MailRun run;
  ASSERT_TRUE(run.start());
  int asked = 0;
  EXPECT_FALSE(run.send(to("a@x.org"), [&] { return ++asked < 3; }));
  EXPECT_LT(asked, 6);
  EXPECT_TRUE(run.mayPass() && !run.hopeless());
  run.tell();  // shows nothing
}

TEST_F(MailRunTest, AStopLeavesASilentServerUntilTheMessageIsUnderWay) {
  for (const char* unanswered : {"EHLO", "MAIL", "RCPT", "DATA"}) {
    Peer peer({mailServer({{unanswered, ""}}), "220 Hello\r\n"});
    store(Fmt("localhost:%d", peer.port()));
    MailRun run;
    ASSERT_TRUE(run.start());
    EXPECT_FALSE(run.send(to("a@x.org"), [] { return false; })) << unanswered;
    EXPECT_TRUE(run.mayPass() && !run.hopeless());
    run.tell();  // shows nothing
  }
  std::atomic<bool> hasCome = false;
  const auto answer = [&, usual = mailServer()](const std::string& line) mutable {
    hasCome = line == ".";
    return (hasCome ? "\f\f\f\f\f" : "") + usual(line);
  };
  Peer peer({answer, "220 Hello\r\n"});
  store(Fmt("localhost:%d", peer.port()));
  MailRun run;
  ASSERT_TRUE(run.start());
  EXPECT_TRUE(run.send(to("a@x.org"), [&] { return !hasCome; }));
}

TEST_F(MailRunTest, EndsWithTheServer) {
  store("localhost:1");
  MailRun run;
  ASSERT_TRUE(run.start());
  UiScript ui;
  for (int n = 0; n < 30; ++n) EXPECT_FALSE(run.send(to("a@x.org")));
  ui.answer("Unable to connect to the specified SMTP server.  No server answers at this port.");
  run.tell();
  EXPECT_TRUE(run.hopeless());
  store("");
  ui.answer("The SMTP address is invalid. No e-mails have been sent.\n\nEach building has its own mail server");
  EXPECT_FALSE(SmtpSendMessage(to("a@x.org")));
}
}  // namespace
