#include "mail/messages/send_messages.h"

#include <gmock/gmock.h>

#include "platform/files.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "students/records/contacts.h"
#include "support/database.h"
#include "support/district.h"
#include "support/peer.h"
#include "support/students.h"
#include "support/ui_script.h"

namespace {
using testing::_;
using testing::ElementsAre;
using testing::HasSubstr;
constexpr ItemId replyTo = 1101, subject = 1102, message = 2703, attach = 1061, remove = 1062, duplicates = 1002,
                 students = 1003;

// Takes all mail, but hangs up during the mail to one address.
Peer::Play mailServer(std::string hangsUpFor = "nobody") {
  return {[=, inText = false, hangsUp = false](const std::string& line) mutable -> std::string {
            if (line.starts_with("RCPT")) hangsUp = line.find(hangsUpFor) != line.npos;
            if (inText && line != ".") return "";
            if (std::exchange(inText, line == "DATA") && hangsUp) return "\a";
            return inText ? "354 Go on\r\n" : "250 OK\r\n";
          },
          "220 Hello\r\n"};
}

// Two children of one family, one child of another, and two without a contact.
class SendMessages : public testing::Test {
 protected:
  void SetUp() override {
    using namespace names;
    TestDatabase_Open();
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&SysInfo_AdminInfo, &SysInfo_DaysCycle});
    }
    TestDatabase_Make({&Students, &Contacts, &StuContactRef, &StuContactRefOther, &Courses, &CourseSections});
    ASSERT_TRUE(WriteContact({.FamRefNum = 1, .FirstName = "Eve", .LastName = "Berg", .Email = "berg@x.org"}));
    ASSERT_TRUE(WriteContact({.FamRefNum = 2, .FirstName = "Tom", .LastName = "Dahl", .Email = "dahl@x.org"}));
    const std::pair<const char*, std::uint32_t> children[] = {
        {"Aho", 0}, {"Berg", 1}, {"Bergson", 1}, {"Dahl", 2}, {"Eck", 0}};
    for (int n = 1; const auto& [name, family] : children) {
      const auto number = static_cast<std::uint32_t>(n);
      TestStudent_Store({.StudentID = n,
                         .StuRefNum = number,
                         .LastName = name,
                         .FirstName = "Al",
                         .DbBuildingNumber = 5,
                         .IsMember = true,
                         .IsInUse = true});
      StudentContactRef links{.EmailAddress = n == 2 ? "al@x.org" : ""};
      links.Slots[0] = {.FamRefNum = family, .IsUsed = true, .IsIncludeInMailings = true, .RecordType = 1};
      ASSERT_TRUE(WriteStudentContactRef(number, links));
      ++n;
    }
  }
  void TearDown() override {
    MemList_Set({});
    Preferences = {};
  }

  static void useServer(int port) {
    AdminInfoRow row;
    row.SmtpServer = Fmt("localhost:%d", port);
    SqlErrorList e;
    ASSERT_EQ(SqlWriteAll_SysInfo_AdminInfo(e, row), 0) << e.message;
  }
  void write() { ui.type(replyTo, "office@x.org").type(subject, "Snow day").type(message, "No school."); }
  static std::vector<std::string> linesWith(std::string_view begin, Peer& peer) {
    std::vector<std::string> lines = peer.heard();
    std::erase_if(lines, [&](const std::string& line) { return !line.starts_with(begin); });
    return lines;
  }

  TestDistrict district;
  UiScript ui;
};

TEST_F(SendMessages, EachFamilyGetsItsOwnAndTheReportTellsWhoDidNot) {
  Peer peer(mailServer("berg@"));
  useServer(peer.port());
  ui.type(1101, "1").type(1102, "9").click(OK).click(OK).answer("Please specify a Reply To Address.");
  write();
  ui.type(replyTo, "office").click(OK).answer("Replies need").type(replyTo, "office@x.org");
  ui.click(OK).answer("Graceful Close").system("print", "all").click(OK);
  ui.answer("1 of 2 messages have been sent.").click(Cancel);
  SendEmailMessagesCommand();
  EXPECT_THAT(linesWith("RCPT", peer), ElementsAre(HasSubstr("office@"), HasSubstr("berg@"), HasSubstr("dahl@")));
  EXPECT_THAT(linesWith("This is a copy", peer), testing::SizeIs(1));
  EXPECT_THAT(ui.printed.at(0), ElementsAre(_, HasSubstr("were NOT emailed."), _, testing::EndsWith("\"In Mailings\""),
                                            HasSubstr("2 | Berg, Al | Eve Berg | berg@x.org | Server returned '998"),
                                            HasSubstr("5 | Eck, Al | No contact"), HasSubstr("were emailed."), _,
                                            "4 | Dahl, Al | Tom Dahl | dahl@x.org | Contact emailed Successfully"));
}

TEST_F(SendMessages, ADeadAddressLeavesTheMessageToTheOther) {
  Peer peer({[usual = mailServer().answer](const std::string& line) mutable {
               return line.starts_with("RCPT To:<old@") ? "550 No such user\r\n" : usual(line);
             },
             "220 Hello\r\n"});
  useServer(peer.port());
  ASSERT_TRUE(WriteContact({.FamRefNum = 2, .FirstName = "Tom", .LastName = "Dahl", .Email = "old@x.org new@x.org"}));
  ui.type(1101, "4").type(1102, "4").click(OK);
  write();
  ui.click(OK).answer("old@x.org: 550 No such user").system("print", "all").click(OK);
  SendEmailMessagesCommand();
  EXPECT_THAT(linesWith("To: ", peer), ElementsAre(HasSubstr("office@"), HasSubstr("new@")));
  EXPECT_THAT(ui.printed.at(0).back(), HasSubstr("not to old@x.org: 550"));
}

TEST_F(SendMessages, NothingGoesOutWithoutItsAttachment) {
  Peer peer(mailServer());
  useServer(peer.port());
  const fs::path menu = fs::path(testing::TempDir()) / "menu.txt";
  File_Replace(menu, "Soup");
  ui.type(1101, "2").type(1102, "3").click(1001).check([&] { EXPECT_FALSE(ui.enabled(duplicates)); });
  ui.click(OK).answer("Please check the Email Primary Contact").click(1001).click(students).click(OK);
  write();
  ui.system("file", menu.string()).click(attach).system("file", "/no/such/file").click(attach).click(2402).click(OK);
  ui.answer("\"file\" cannot be read")
      .system("file", "/a/wrong/one")
      .click(attach)
      .click(remove)
      .choose("one")
      .type(message, "No school.")
      .key("Return")
      .type("Stay home.")
      .click(OK)
      .click(Cancel);
  SendEmailMessagesCommand();
  EXPECT_THAT(linesWith("RCPT", peer),
              ElementsAre(HasSubstr("office@"), HasSubstr("al@"), HasSubstr("berg@"), HasSubstr("berg@")));
  EXPECT_THAT(linesWith("U291cA==", peer), testing::SizeIs(4));
  EXPECT_THAT(linesWith("<br>No school.<br>", peer), testing::SizeIs(4));
}

TEST_F(SendMessages, AfterAStopTheRestGetTheMessageToo) {
  Peer peer(mailServer());
  useServer(peer.port());
  ui.type(1101, "2").type(1102, "4").click(OK);
  write();
  ui.click(OK).whilePolling(Cancel, 2).system("print", "all").click(OK).answer("1 of 2 messages have been sent.");
  ui.check([&] { EXPECT_EQ(ui.text(message), "No school."); }).click(OK).system("print", "all").click(OK);
  SendEmailMessagesCommand();
  EXPECT_THAT(ui.printed.at(0), testing::Contains(HasSubstr("(Not sent yet)")).Times(1));
  EXPECT_THAT(linesWith("RCPT", peer), ElementsAre(HasSubstr("office@"), HasSubstr("berg@"), HasSubstr("dahl@")));
}

TEST_F(SendMessages, NoMessageIsWrittenToFamiliesWithoutAddress) {
  ui.type(1101, "5").type(1102, "5").click(OK).answer("None of the people you chose has an e-mail address.");
  ui.system("print", "all").click(OK);
  SendEmailMessagesCommand();
  EXPECT_THAT(ui.printed.at(0), testing::Contains(HasSubstr("5 | Eck, Al | No contact")));
}

TEST_F(SendMessages, WithoutAServerTheMessageComesBack) {
  useServer(1);
  ui.type(1101, "2").type(1102, "4").click(OK);
  write();
  ui.click(OK)
      .answer("")
      .system("print", "all")
      .click(OK)
      .check([&] { EXPECT_EQ(ui.text(subject), "Snow day"); })
      .key("Esc")
      .answer("Discard changes made to the message?", "No")
      .click(Cancel)
      .answer("Discard", "Yes");
  SendEmailMessagesCommand();
  EXPECT_THAT(ui.printed.at(0), testing::Contains(HasSubstr("(Not sent yet)")).Times(2));
}
}  // namespace
