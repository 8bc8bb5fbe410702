// The directory, the modification report, parents' submissions and duplicate contacts.
#include <gmock/gmock.h>

#include "office/contacts/contact_duplicates.h"
#include "office/contacts/contact_removal.h"
#include "office/contacts/contact_reports.h"
#include "office/contacts/merge_submissions.h"
#include "office/student_data/edited_student_fixture.h"
#include "platform/files.h"
#include "sql/queries.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;

class ContactCommands : public EditedStudentFixture {
 protected:
  void SetUp() override {
    EditedStudentFixture::SetUp();
    TestDatabase_Make({&names::Contacts, &names::IncomingContactSubmissions, &names::ContactLunchTransactions});
    SessionPrivileges.StudentGeneralData = 1;
    ASSERT_TRUE(WriteContact(eve));
  }

  void store(std::uint32_t number, ContactRecord contact) {
    contact.FamRefNum = number;
    ASSERT_TRUE(WriteContact(contact));
  }
  static ContactRecord stored(std::uint32_t number) {
    ContactRecord contact;
    ReadContact(number, false, contact);
    return contact;
  }
  void link(int recordNumber, std::uint32_t contact) {
    StudentContactRef links;
    links.Slots[0] = {.FamRefNum = contact, .IsUsed = true, .RecordType = 1};
    ASSERT_TRUE(WriteStudentContactRef(StuRefNumOf(recordNumber), links));
  }
  static std::uint32_t contactOf(int recordNumber) {
    StudentContactRef links;
    ReadStudentContactRef(StuRefNumOf(recordNumber), false, links);
    return links.Slots[0].FamRefNum;
  }
  void submit(std::int64_t contact, const char* title, const char* address) {
    const std::string insert = "INSERT INTO " + SqlName(names::IncomingContactSubmissions) +
                               " (FamRefNum,Title,Address,FirstName,LastName,City,State,Zip,Phone1,PhoneType1,Comment) "
                               "VALUES (?,?,?,'Eve','Berg','Ely','MN','55731','2185550100',31,'<b>Moved')";
    ASSERT_EQ(SqlExecDefault(e, insert, std::array{Arg(contact), Arg(title), Arg(address)}), 0) << e.message;
  }
  int submissions() {
    std::int32_t count = 0;
    SqlCountRows(e, names::IncomingContactSubmissions, count);
    return count;
  }

  const ContactRecord eve{
      9, "Ms.", "Eve", "Berg", "1 Elm St", "Ely", "MN", "55731", "", "secret", {{{31, "2185550100"}}}, day};
};

TEST_F(ContactCommands, TheDirectoryListsTheFamiliesOfActiveStudents) {
  store(10, {.FirstName = "Al", .LastName = "Aho"});
  link(2, 10);
  link(StrangersNumber, 9);
  StudentSummaryRecord dropped = MemoryList[2];
  dropped.IsMember = false;
  ASSERT_TRUE(SqlSucceeded(SqlSave_Students(e, dropped, 2)));
  SessionPrivileges.Passwords = 3;
  const fs::path file = fs::path(testing::TempDir()) / "Contacts.tab";
  UiScript ui;
  ui.click(OK)
      .system("print", "all")
      .click(OK)
      .click(OK)
      .system("print", "text")
      .system("file", file.string())
      .click(OK);
  PrintContactDirectory();
  EXPECT_THAT(ui.printed.at(0), ElementsAre(testing::_, "Directory of Primary Contacts",
                                            "Contact Name | Address | City, State Zip | Home Phone",
                                            "Ms. Eve Berg | 1 Elm St | Ely, MN  55731 | 2185550100",
                                            HasSubstr("Grade: 5"), HasSubstr("Grade: 5")));
  PrintContactDirectory();
  std::string bytes;
  File_ReadAll(file, bytes);
  EXPECT_EQ(bytes,
            "FamRefNum\tFam Name\tAddress\tCSZ\tPhone\tEmail\tPassword\r9\tMs. Eve Berg\t1 Elm St\tEly, MN  "
            "55731\t2185550100\t\t****\r");
}

TEST_F(ContactCommands, TheModificationReportEndsTheDayBefore) {
  store(10, {.FirstName = "Al", .LastName = "Aho"});
  store(11, {.LastName = "Same", .DateStamp = day + 86400});
  UiScript ui;
  ui.type(1101, "3/15/19").click(OK).answer("not valid for the current school year");
  ui.type(1101, "9/7").click(OK).system("print", "all").click(OK);
  ContactModificationReport();
  EXPECT_THAT(ui.printed.at(0), ElementsAre(testing::_, "Contacts Modified Before: 09/07/17", testing::_,
                                            testing::EndsWith("Unknown"), testing::EndsWith("09/06/17")));
}

TEST_F(ContactCommands, SubmissionsAreAcceptedInPartRejectedOrSkipped) {
  constexpr ItemId list = 2601, reject = 1061, skip = 1063, print = 1064;
  submit(77, "", "");
  submit(9, "The Honourable!", "2 Oak\r\nO'Hara");
  submit(9, "Ms.", "2 Oak  O'Hara");
  submit(9, "Dr.", "3 Ash");
  UiScript ui;
  ui.answer("Unable locate family refNum.").click(skip).check([&] {
    EXPECT_THAT(ui.rows(list),
                ElementsAre(HasSubstr("Title : | Ms. | The Honourab"), HasSubstr("1 Elm St | 2 Oak  O'Hara")));
    EXPECT_EQ(ui.text(2503), "3");
  });
  ui.cell(list, {0, 0}).system("print", "all").click(print);
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("DELETE"); }; });
  ui.click(OK).answer("refused the statement").check([&] {
    sqlFault = {};
    EXPECT_EQ(stored(9), eve);
  });
  ui.click(OK).check([&] { EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("No Change"))); });
  ui.click(skip).click(reject).answer("There are no more pending");
  MergeContactSubmissionsDialog();
  EXPECT_EQ(stored(9).Title, "Ms.");
  EXPECT_EQ(stored(9).Address, "2 Oak  O'Hara");
  EXPECT_GT(stored(9).DateStamp, day);
  EXPECT_EQ(submissions(), 2);
  EXPECT_THAT(ui.printed.at(0), testing::IsSupersetOf({"X | Address : | '1 Elm St' | '2 Oak  O'Hara'", "<b>Moved"}));
}

TEST_F(ContactCommands, ASubmissionForAContactThatAnotherDeskChangesWaits) {
  constexpr ItemId list = 2601, reject = 1061, skip = 1063;
  store(10, {.FirstName = "Al", .LastName = "Aho"});
  submit(9, "Dr.", "3 Ash");
  submit(10, "Dr.", "3 Ash");
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE Contacts SET Address='5 Fir' WHERE FamRefNum=9"), 0);
  const NoLockWait atOnce;
  UiScript ui;
  ui.click(OK).answer("\"Eve Berg\"").check([&] { EXPECT_EQ(other.run(e, "COMMIT"), 0); }).click(OK);
  ui.answer("Someone else has changed this contact").check([&] {
    EXPECT_THAT(ui.rows(list), testing::Contains(HasSubstr("5 Fir | 3 Ash")));
  });
  ui.click(skip).check([&] { EXPECT_THAT(ui.text(2501), HasSubstr("Al Aho")); }).click(reject);
  ui.answer("There are no more pending");
  MergeContactSubmissionsDialog();
  EXPECT_EQ(submissions(), 1);
}

TEST_F(ContactCommands, ASubmissionWithoutAContactCanOnlyBeRejectedOrSkipped) {
  constexpr ItemId reject = 1061;
  submit(77, "Dr.", "3 Ash");
  submit(0x1'0000'0000 + eve.FamRefNum, "Dr.", "3 Ash");
  UiScript ui;
  for (int n = 0; n < 2; ++n)
    ui.answer("Unable locate family refNum.").check([&] { EXPECT_FALSE(ui.enabled(OK)); }).click(reject);
  ui.answer("There are no more pending");
  MergeContactSubmissionsDialog();
  EXPECT_EQ(submissions(), 0);
  EXPECT_EQ(stored(9), eve);
}

TEST_F(ContactCommands, ExactCopiesGoUnlessMoneyOrAnotherDeskHoldsThem) {
  ContactRecord later = eve;
  ++later.DateStamp;
  for (const std::uint32_t copy : {10, 11, 12, 13}) store(copy, eve);
  store(14, later);
  link(1, 10);
  link(2, 11);
  link(3, 12);
  submit(10, "", "");
  const LunchRow approved{.famRef = 10, .date = day, .type = 4}, deposit{.famRef = 11, .date = day, .amount = 500};
  ASSERT_EQ(SqlSaveRows_ContactLunchTrans(e, std::array{approved, deposit}), 0);
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE " + SqlName(names::StuContactRefOther) + " SET GradYear=1 WHERE StuRefNum=7000003"),
            0);
  const NoLockWait atOnce;
  UiScript ui;
  ui.answer("contact 'Ms. Eve Berg' because they have a balance").answer("Student 'Cy Smythe' is being changed");
  ui.answer("2 of 6 contacts were removed.");
  RemoveDuplicateContactsStart();
  EXPECT_THAT((std::array{contactOf(1), contactOf(2), contactOf(3)}), ElementsAre(9, 11, 12));
  EXPECT_THAT((std::array{stored(10).FamRefNum, stored(11).FamRefNum, stored(12).FamRefNum, stored(13).FamRefNum}),
              ElementsAre(0, 11, 12, 0));
  IncomingContactSubmission sent;
  SqlFetchByAutoSequenceID_IncomingContactSubmissions(e, sent, 0);
  EXPECT_EQ(sent.FamRefNum, 9u);
  std::vector<LunchRow> ofFamily;
  EXPECT_EQ(SqlFetchByFamRefNum_ContactLunchTrans(e, ofFamily, 9), 0);
  EXPECT_EQ(ofFamily.size(), 1u);
}

TEST_F(ContactCommands, AFamilyStaysUntilLastYearsBalanceIsCarriedOver) {
  const LunchRow then[] = {{.famRef = 10, .amount = 500}, {.famRef = 11, .amount = -500}},
                 now[] = {{.famRef = 10, .amount = 500, .deleted = true},
                          {.famRef = 11, .amount = -500, .status = 'I'},
                          {.famRef = 11, .amount = 500}};
  const std::string before = names::ContactLunchTransactions.made(2016, 0);
  {
    const TableName::Switch lastYear(names::ContactLunchTransactions, before);
    TestDatabase_Make({&names::ContactLunchTransactions});
    ASSERT_EQ(SqlSaveRows_ContactLunchTrans(e, then), 0);
  }
  ASSERT_EQ(SqlSaveRows_ContactLunchTrans(e, now), 0);
  for (const std::uint32_t copy : {10, 11}) store(copy, eve);
  UiScript ui;
  ui.answer("contact 'Ms. Eve Berg' because last year's balance").answer("1 of 3 contacts were removed.");
  RemoveDuplicateContactsStart();
  EXPECT_THAT((std::array{stored(10).FamRefNum, stored(11).FamRefNum}), ElementsAre(10, 0));
  SqlDefaultConnection.run(e, "DROP TABLE " + SqlName(before));
}

TEST_F(ContactCommands, ACopyThatCannotGoKeepsItsStudents) {
  store(10, eve);
  link(1, 10);
  sqlFault = [](std::string_view text) { return text.starts_with("DELETE FROM `Contacts`"); };
  UiScript ui;
  ui.answer("refused the statement").answer("0 of 2 contacts were removed.");
  RemoveDuplicateContactsStart();
  sqlFault = {};
  EXPECT_EQ(contactOf(1), 10u);
}

TEST_F(ContactCommands, SchoolsNameNobodyElseOnceTheirTranscriptContactIsGone) {
  StateSelector = Iowa;
  store(10, eve);
  ASSERT_EQ(SqlWriteAll_SysInfo_SchoolData(e, {{.TranscriptContactRef = 10}}), 0) << e.message;
  const auto transcriptContact = [&] {
    SchoolDataRecord data;
    SqlLoadAll_SysInfo_SchoolData(e, data);
    return data.TranscriptContactRef;
  };
  UiScript ui;
  ui.answer("1 of 2 contacts were removed.");
  RemoveDuplicateContactsStart();
  EXPECT_EQ(transcriptContact(), 9u);
  EXPECT_EQ(DeleteContactWithLunchAccount(9), ContactDeletion::Done);
  EXPECT_EQ(transcriptContact(), 0u);
}
}  // namespace
