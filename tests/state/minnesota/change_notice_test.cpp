#include "state/minnesota/change_notice/change_notice.h"

#include <gmock/gmock.h>

#include "marss_school.h"
#include "sql/other_tables.h"
#include "sql/tables/Sql_Standards.h"
#include "state/minnesota/change_notice/notice_dialog.h"
#include "support/peer.h"

namespace {
using testing::HasSubstr;
using testing::Not;
constexpr ItemId priorNumber = 1102, priorContact = 1105, priorPhone = 1106, priorFax = 1107, priorEmail = 1118,
                 transferNumber = 1108, transferContact = 1111, transferEmail = 1119, email = 1061;

class ChangeNotice : public MarssSchool {
 protected:
  ChangeNotice() {
    store(pupil(1, "Olson"));
    const Seconds1904 date = Date_RecordToSeconds({2017, 4, 5});
    const StandardsBasicRow results[] = {{1, 2, 'W', 1, date, 30, 0, 0, "Essay"},
                                         {1, 2, 'M', 8, date, 0, 0, 0, "Math"},
                                         {1, 2, 'R', 1, date, 6125, 0, 0, "Reading"}};
    EXPECT_EQ(SqlInsert_Standards_Basic(errors, results), 0);
  }
};

TEST_F(ChangeNotice, TheFormDependsOnWhoAsks) {
  ui.type(priorNumber, "625").type(transferNumber, "11").click(OK);
  printPreview();
  NotifyChangeCommand();
  EXPECT_THAT(printedText(), HasSubstr("Olson, Jo,  | 0625000000001 |  3/07/2003 | 9 |"));
  EXPECT_THAT(printedText(), HasSubstr("Reading | 04/05/2017 | 612.5 |"));
  EXPECT_THAT(printedText(), HasSubstr("Math | 04/05/2017 | NT"));
  EXPECT_THAT(printedText(), Not(HasSubstr("Essay")));

  ui.printed.clear();
  ui.type(transferNumber, "625").click(OK);
  printPreview();
  NotifyChangeCommand();
  EXPECT_THAT(printedText(), HasSubstr("Olson, Jo,  |  3/07/2003 | 9 |  0 | 08/28/17"));
  EXPECT_THAT(printedText(), Not(HasSubstr("Reading")));

  ui.type(priorFax, "+49 30 1234567").click(OK).answer("No more than 12 characters fit here.");
  ui.type(priorFax, "(218) 555-0142")
      .type(priorContact, "A & <B>")
      .click(OK)
      .system("print", "html")
      .system("file", path("form"))
      .click(OK);
  NotifyChangeCommand();
  EXPECT_THAT(file("form"), HasSubstr("<tr><td>A &amp; &lt;B&gt;</td><td></td><td></td><td></td></tr>"));
  EXPECT_THAT(file("form"), HasSubstr("<td>218-555-0142</td>"));
  EXPECT_THAT(file("form"),
              HasSubstr("<tr><td>M</td><td>Math</td><td>04/05/2017</td><td></td><td>NT</td></tr></table>"));
}

TEST_F(ChangeNotice, ContactsComeAndGoWithTheirNumber) {
  ASSERT_TRUE(marss::SaveMarssContact({.ContactName = "Eve", .DistrictNumber = "0012", .Email = "eve@twelve.example"}));
  ui.type(priorEmail, "we@here.example").type(transferNumber, "12").check([&] {
    EXPECT_EQ(ui.text(transferContact), "Eve");
    EXPECT_TRUE(ui.enabled(email));
  });
  ui.type("3").check([&] {
    EXPECT_EQ(ui.text(transferEmail), "");
    EXPECT_FALSE(ui.enabled(email));
  });
  ui.type(transferNumber, "12").type(transferContact, "Ida").type(priorNumber, "625").check([] {
    const MarssContactRecord read = *marss::FindMarssContact(marss::LoadMarssContacts(), 12);
    MarssContactRecord theirs = read;  // from another user
    theirs.City = "Ely";
    EXPECT_TRUE(marss::SaveMarssContact(theirs, read));
  });
  ui.click(Cancel);
  NotifyChangeCommand();
  const std::vector<MarssContactRecord> contacts = marss::LoadMarssContacts();
  ASSERT_EQ(contacts.size(), 2u);
  EXPECT_EQ(*marss::FindMarssContact(contacts, 12),
            (MarssContactRecord{
                .ContactName = "Ida", .DistrictNumber = "0012", .City = "Ely", .Email = "eve@twelve.example"}));
}

TEST_F(ChangeNotice, ATelephoneNumberTypedIntoTheKnownOneLeavesThat) {
  ASSERT_TRUE(marss::SaveMarssContact({.DistrictNumber = "0012", .Phone = "555-0142"}));
  ui.type(priorNumber, "12").click(priorPhone).key("End").type("555-0199");
  ui.click(OK).answer("\"555-0142555-0199\"").click(Cancel);
  NotifyChangeCommand();
  EXPECT_EQ(marss::FindMarssContact(marss::LoadMarssContacts(), 12)->Phone, "555-0142");
}

TEST_F(ChangeNotice, AFormThatWasEmailedSaysSo) {
  const auto mailServer = [inText = false](const std::string& line) mutable -> std::string {
    if (inText && line != ".") return "";
    inText = line == "DATA";
    return inText ? "354 Go on\r\n" : "250 OK\r\n";
  };
  Peer peer({mailServer, "220 Hello\r\n"});
  for (const int building : {0, 5}) {
    const OtherTables ofBuilding(2017, building);
    TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
  }
  AdminInfoRow settings{.SmtpServer = Fmt("localhost:%d", peer.port())};
  ui.type(priorEmail, "we@here.example").type(transferEmail, "eve@twelve.example").click(email);
  ui.answer("The SMTP address is invalid.").answer("Error emailing Notification of Change Form.");
  ui.check([&] { EXPECT_EQ(SqlWriteAll_SysInfo_AdminInfo(errors, settings), 0); });
  ui.click(email).answer("Notification of Change Emailed Successfully");
  printPreview();
  NotifyChangeCommand();
  EXPECT_THAT(peer.heard(), testing::Contains(testing::AllOf(HasSubstr("RCPT"), HasSubstr("eve@twelve.example"))));
  EXPECT_THAT(printedText(), testing::StartsWith("Emailed: "));
}
}  // namespace
