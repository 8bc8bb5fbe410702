// Choosing a family contact, and editing them one after another.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "office/contacts/edit_contacts_window.h"
#include "session/built_in_menus.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "students/records/contacts.h"
#include "students/windows/contact_picker.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr ItemId first = 1102, last = 1101, find = 1123, done = 1061, save = 1062, add = 1063, remove = 1064,
                 students = 2601;

class ContactWindowsTest : public testing::Test {
 protected:
  explicit ContactWindowsTest(TestDistrict::Login login = TestDistrict::District) : open(login) {}
  void SetUp() override {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make(
        {&names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::ContactLunchTransactions});
    SessionPrivileges.StudentGeneralData = SessionPrivileges.Passwords = 1;
    for (const char* name : {"Adams", "Baker", "Cole"}) {
      const ContactRecord contact{
          .FamRefNum = static_cast<std::uint32_t>(name[0]), .FirstName = "Jo", .LastName = name};
      ASSERT_TRUE(WriteContact(contact));
    }
    MemList_Set({});
    StudentSummaryRecord student;
    student.LastName = "Baker", student.FirstName = "Al", student.StuRefNum = 7;
    student.IsInUse = true;
    MemList_Put(1, student);
    StudentContactRef ref;
    ref.Slots[0] = {.FamRefNum = 'B', .IsUsed = true, .RecordType = 1};
    ASSERT_TRUE(WriteStudentContactRef(7, ref));
  }
  void TearDown() override {
    MemList_Set({});
    SessionPrivileges = {};
    EditContactsWindow_ResetPosition();
  }
  std::vector<std::string> contacts() const {
    const auto names = LoadContactPickerList();
    std::vector<std::string> all;
    for (const ContactName& name : *names) all.push_back(name.LastName.str());
    return all;
  }
  static void byAnotherUser(std::string_view statement) {
    Connection other;
    TestDatabase_Open(other);
    SqlErrorList e;
    EXPECT_EQ(other.run(e, statement), 0) << e.message;
  }
  auto shows(std::string name) {
    return [this, name] { EXPECT_EQ(ui.text(last), name); };
  }
  TestDistrict open;
  UiScript ui;
};

TEST_F(ContactWindowsTest, OneIsChosenByName) {
  ASSERT_TRUE(WriteContact({.FamRefNum = 1, .LastName = "Beben"}));
  const std::pair<const char*, std::uint32_t> cases[] = {{"ba", 'B'}, {"BEBEN", 1}, {"c", 'C'}};
  std::uint32_t chosen = 'C';
  ui.key("Return");  // takes the contact passed in
  EXPECT_TRUE(SelectAContactDialog("Adams", chosen));
  EXPECT_EQ(chosen, 'C');
  for (const auto& [typed, expected] : cases) {
    ui.type(1101, typed).key("Return");
    EXPECT_TRUE(SelectAContactDialog("", chosen));
    EXPECT_EQ(chosen, expected) << typed;
  }
  for (const char* nobodys : {"af", "zz", "3"}) {
    ui.type(1101, nobodys).check([&] { EXPECT_FALSE(ui.enabled(OK)); }).key("Return").answer(nobodys);
    ui.key("PgDown").key("Up").key("Left").check([&] { EXPECT_EQ(ui.text(1101), ""); }).key("Esc");
    EXPECT_FALSE(SelectAContactDialog("Adams", chosen));
  }
  chosen = 0;
  ui.key("Return");  // where it was left
  EXPECT_TRUE(SelectAContactDialog("", chosen));
  EXPECT_EQ(chosen, 'B');

  TestDatabase_Make({&names::Contacts});
  ui.type("a").key("Down").key("Return");
  EXPECT_TRUE(SelectAContactDialog("", chosen));
  EXPECT_EQ(chosen, 0u);
}

TEST_F(ContactWindowsTest, OfTwoWithOneNameNoneIsTakenUnseen) {
  for (const std::uint32_t number : {1, 2})
    ASSERT_TRUE(WriteContact({.FamRefNum = number, .FirstName = "Lisa", .LastName = "Mohr"}));
  std::uint32_t first = 0, second = 0;
  ui.type(1101, "mohr, lisa").key("Return").answer("Several match \"mohr, lisa\"").key("Return");
  EXPECT_TRUE(SelectAContactDialog("", first));
  ui.type(1101, "mohr").key("Return").answer("Several match \"mohr\"").key("Down").key("Return");
  EXPECT_TRUE(SelectAContactDialog("", second));
  EXPECT_EQ(first + second, 3u);
}

TEST_F(ContactWindowsTest, AStudentIsChosenByNumberOrKeys) {
  StudentSummaryRecord student;
  student.LastName = "Cole", student.StudentID = 55, student.IsInUse = true;
  MemList_Put(2, student);
  int chosen = 0;
  ui.type("55").key("Return").key("PgUp").key("Return");
  EXPECT_TRUE(SelectAStudentDialog(chosen) && chosen == 2);
  EXPECT_TRUE(SelectAStudentDialog(chosen) && chosen == 1);
}

TEST_F(ContactWindowsTest, FindAndPositionAreKept) {
  ui.type(find, "ba")
      .key("Return")
      .check(shows("Baker"))
      .type(last, "Young")
      .click(done)
      .answer("Save changes?", "Yes");
  EditContactsCommand();
  ui.check(shows("Young")).check([&] { EXPECT_EQ(ui.text(find), "ba"); }).key("Home").check(shows("Adams"));
  ui.key("End").check([&] { byAnotherUser("DELETE FROM Contacts WHERE FamRefNum=67"); });
  ui.key("PgUp").answer("Another user has deleted this contact").check(shows("Adams"));
  ui.key("PgDown").check(shows("Young")).key("PgUp");
  ui.check([] { byAnotherUser("UPDATE Contacts SET LastName='Zorn' WHERE LastName='Young'"); });
  ui.type(find, "zorn").key("Return").check(shows("Zorn")).click(done);
  EditContactsCommand();
}

TEST_F(ContactWindowsTest, ChangesFollowTheContact) {
  ui.check([&] { EXPECT_THAT(ui.rows(students), ElementsAre("--Primary:", testing::StartsWith("Baker, Al"))); });
  ui.type(last, " Young ")
      .pick(2703, "Cellular 1")
      .type(1111, "2185550100")
      .key("Alt+F")
      .key("PgDown")
      .answer("Save changes?", "Yes");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Cole"); });  // the next one, although the former has moved
  ui.key("PgDown").check([&] { EXPECT_EQ(ui.text(last) + ui.text(1111), "Young218-555-0100"); });
  ui.type(first, "X").click(done).answer("Save changes?", "Cancel").click(done).answer("Save changes?", "No");
  EditContactsWindow('B');
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Cole", "Young"));
  ContactRecord contact;
  ReadContact('B', false, contact);
  EXPECT_EQ(contact.FirstName, "Jo");
  EXPECT_EQ(contact.Phones[1].Type, 30);
  EXPECT_NE(contact.DateStamp, 0u);
}

TEST_F(ContactWindowsTest, ANewOneStaysOnlyWhenItIsSaved) {
  ui.click(add)
      .type(last, "Dodo")
      .check([&] { EXPECT_EQ(contacts().size(), 3u); })
      .click(done)
      .answer("Save changes?", "No");
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Baker", "Cole"));
  ui.check(shows("")).click(done);  // nothing was typed
  EditContactsWindow(0);
  ui.click(add).type(last, "Able").click(save).key("PgDown").check([&] { EXPECT_EQ(ui.text(last), "Adams"); });
  ui.click(done);
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Able", "Adams", "Baker", "Cole"));
  ui.click(add).type(last, "Dodo").check([] { TestDatabase_KillConnection(SqlDefaultConnection); }).click(save);
  ui.click(add).type(last, "Ebel").check([] {
    sqlFault = [](std::string_view text) { return text.starts_with("UPDATE"); };
  });
  ui.click(save).answer("refused").check([] { sqlFault = nullptr; }).click(done).answer("Save changes?", "No");
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Able", "Adams", "Baker", "Cole", "Dodo"));
}

TEST_F(ContactWindowsTest, ADeletedOneLeavesItsStudents) {
  SqlErrorList e;
  SqlDefaultConnection.run(
      e, "INSERT INTO `" + names::ContactLunchTransactions.text() + "` (FamRefNum,TransactionType) VALUES (65,1)");
  ui.type(find, "ad").key("Return").click(remove).answer("lunch transactions that must be preserved");
  ui.type(find, "ba").key("Return");
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("DELETE FROM `StuContactRef`"); }; });
  ui.click(remove).answer("Delete contact 'Jo Baker'", "Yes").answer("from student 'Al Baker'");
  ui.check([&] { EXPECT_THAT(contacts(), testing::Contains("Baker")); }).check([] { sqlFault = nullptr; });
  ui.click(remove).answer("Delete contact 'Jo Baker'", "Yes");
  ui.check(shows("Cole")).type("adams").key("Return").check(shows("Adams")).click(done);
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Cole"));
  StudentContactRef ref;
  ReadStudentContactRef(7, false, ref);
  EXPECT_EQ(ref.Slots[0].FamRefNum, 0u);
}

TEST_F(ContactWindowsTest, APaymentFromAnotherDeskIsNotDeleted) {
  Connection other;
  TestDatabase_Open(other);
  SqlErrorList e;
  const std::string account = SqlName(names::ContactLunchTransactions);
  const auto pay = [&] { other.run(e, "INSERT INTO " + account + " (FamRefNum,Amount) VALUES (66,2000)"); };
  const auto payAt = [&](std::string_view part) {  // between the question and that statement
    ui.key("PgUp").key("PgDown").check([&, part] {
      other.run(e, "DELETE FROM " + account);
      sqlFault = [&, part, paid = false](std::string_view text) mutable {
        if (text.find(account) != text.npos && text.find(part) != text.npos && !std::exchange(paid, true)) pay();
        return false;
      };
    });
    ui.click(remove).answer("Delete contact 'Jo Baker'", "Yes");
  };
  ui.check(pay).click(remove).answer("they have a balance");
  payAt("FOR UPDATE");
  ui.answer("they have a balance");
  payAt("DELETE");
  ui.answer("has just been used").check([] { sqlFault = nullptr; }).click(done);
  EditContactsWindow('B');
  EXPECT_THAT(contacts(), testing::Contains("Baker"));
  FamilyLunchAccount family;
  SqlFetchOne_ContactLunch(e, family, 66);
  EXPECT_EQ(family.Balance, 2000);
}

TEST_F(ContactWindowsTest, WhoLooksLocksNobodyOutAndNothingOfTheOthersIsLost) {
  Connection other;
  TestDatabase_Open(other);
  SqlErrorList e;
  other.setLockWait(e, 0);
  const auto change = [&](const char* column) {
    return [&, column] {
      EXPECT_EQ(other.run(e, Fmt("UPDATE Contacts SET %s='Theirs' WHERE FamRefNum=66", column)), 0) << e.message;
    };
  };
  ui.check(change("FirstName")).type(last, "Bell").answer("Someone else has changed this contact in the meantime.");
  ui.check([&] { EXPECT_EQ(ui.text(first) + ui.text(last), "TheirsBaker"); }).type(last, "Bell").check(change("City"));
  ui.check([&] {
    other.run(e, "START TRANSACTION");
    change("Address")();
  });
  for (const ItemId button : {save, remove}) {
    ui.click(button);
    if (button == remove) ui.answer("Delete contact 'Theirs Bell'", "Yes");
    ui.answer("This contact is being changed").check(shows("Bell"));
  }
  ui.check([&] { other.run(e, "COMMIT"); }).click(save).click(done);
  EditContactsWindow('B');
  ContactRecord contact;
  ReadContact('B', false, contact);
  EXPECT_EQ(contact.FirstName.str() + contact.LastName.str() + contact.City.str(), "TheirsBellTheirs");
}

TEST_F(ContactWindowsTest, NothingIsDeletedThatOthersHaveChanged) {
  constexpr ItemId address = 1109;
  ui.check([] { byAnotherUser("UPDATE Contacts SET Address='Theirs' WHERE FamRefNum=66"); });
  ui.click(remove).answer("Delete contact 'Jo Baker'", "Yes").answer("Someone else has changed this contact");
  ui.type(address, "Mine").check([] { byAnotherUser("UPDATE Contacts SET Address='Again' WHERE FamRefNum=66"); });
  ui.click(save).answer("Someone else has changed this contact", "No");
  ui.check([&] { EXPECT_EQ(ui.text(address), "Again"); });
  ui.click(remove).answer("Delete contact 'Jo Baker'", "Yes").click(done);
  EditContactsWindow('B');
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Cole"));
}

TEST_F(ContactWindowsTest, AFailedSaveKeepsWhatWasTyped) {
  ui.type(last, "Young");
  for (const char* failing : {"UPDATE", "COMMIT"}) {
    ui.check([=] { sqlFault = [=](std::string_view text) { return text.starts_with(failing); }; });
    ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").answer("refused").check(shows("Young"));
  }
  ui.check([] { sqlFault = nullptr, TestDatabase_KillConnection(SqlDefaultConnection); });
  ui.click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); });

  ui.type(last, "Zorn").check([] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    byAnotherUser("UPDATE Contacts SET LastName='Other' WHERE LastName='Young'");
  });
  ui.click(save).answer("Someone else has changed this contact", "No").check(shows("Other")).click(done);
  EditContactsWindow('B');
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Cole", "Other"));
}

TEST_F(ContactWindowsTest, PasswordsAndNewContactsNeedTheRight) {
  constexpr ItemId password = 1107, passwordShown = 2502;
  ASSERT_TRUE(WriteContact({.FamRefNum = 'B', .SupervisorPassword = "secret"}));
  for (const auto& [level, shown] : {std::pair{2, "secret"}, {3, "xxxx"}}) {
    SessionPrivileges.Passwords = static_cast<std::uint8_t>(level);
    ui.check([&, shown = shown] { EXPECT_TRUE(!ui.visible(password) && ui.text(passwordShown) == shown); }).click(done);
    EditContactsWindow('B');
  }
  TestDatabase_Make({&names::Contacts});
  SessionPrivileges.StudentGeneralData = 2;
  ui.answer("There are no contact records");
  EditContactsCommand();
  SessionPrivileges.StudentGeneralData = 1;
  ui.type(last, "First").click(save).click(remove).answer("irreversible", "Yes").check(shows(""));
  ui.click(done);
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre());
}
}  // namespace
