// Choosing a family contact, and editing them one after another.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "session/built_in_menus.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/contact_picker.h"
#include "students/contacts.h"
#include "students/edit_contacts_window.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr ItemId first = 1102, last = 1101, find = 1123, done = 1061, save = 1062, add = 1063, remove = 1064,
                 students = 2601, readOnly = 2701;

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
  }
  std::vector<std::string> contacts() const {
    const auto names = LoadContactNames();
    std::vector<std::string> all;
    for (const ContactName& name : *names) all.push_back(name.LastName.str());
    return all;
  }
  TestDistrict open;
  UiScript ui;
};

TEST_F(ContactWindowsTest, OneIsChosenByName) {
  std::uint32_t chosen = 0;
  ui.type(1101, "3").type(1101, "ba").key("Down").key("Up").click(OK);
  EXPECT_TRUE(SelectAContactDialog("", chosen));
  EXPECT_EQ(chosen, 'B');
  EXPECT_EQ(ui.beeps(), 1);
  ui.check([&] { EXPECT_EQ(ui.text(1101), "Cole"); }).click(OK);
  EXPECT_TRUE(SelectAContactDialog("Cole", chosen));
  EXPECT_EQ(chosen, 'C');
  ui.click(Cancel);
  EXPECT_FALSE(SelectAContactDialog("", chosen));
}

TEST_F(ContactWindowsTest, ChangesFollowTheContact) {
  ui.check([&] { EXPECT_THAT(ui.rows(students), ElementsAre("--Primary:", testing::StartsWith("Baker, Al"))); });
  ui.type(last, "Young").pick(2703, "Cellular 1").type(1111, "555-0100").key("PgDown").answer("Save changes?", "Yes");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Cole"); });  // the next one, although the former has moved
  ui.key("PgDown").check([&] { EXPECT_EQ(ui.text(last) + ui.text(1111), "Young555-0100"); });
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
  ui.click(add).type(last, "Dodo").click(done).answer("Save changes?", "No");
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Baker", "Cole"));
  ui.click(add).type(last, "Able").click(save).key("PgDown").check([&] { EXPECT_EQ(ui.text(last), "Adams"); });
  ui.click(done);
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Able", "Adams", "Baker", "Cole"));
}

TEST_F(ContactWindowsTest, ADeletedOneLeavesItsStudents) {
  SqlErrorList e;
  SqlDefaultConnection.run(
      e, "INSERT INTO `" + names::ContactLunchTransactions.text() + "` (FamRefNum,TransactionType) VALUES (65,1)");
  ui.type(find, "ad").idle().click(remove).answer("lunch transactions that must be preserved");
  ui.type(find, "ba").idle().click(remove).answer("Delete this contact record?", "Yes");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Cole"); }).click(done);
  EditContactsCommand();
  EXPECT_THAT(contacts(), ElementsAre("Adams", "Cole"));
  StudentContactRef ref;
  ReadStudentContactRef(7, false, ref);
  EXPECT_EQ(ref.Slots[0].FamRefNum, 0u);
}

TEST_F(ContactWindowsTest, WhatOthersHoldIsOnlyShown) {
  Connection other;
  TestDatabase_Open(other);
  SqlErrorList e;
  other.run(e, "START TRANSACTION");
  SqlDefaultConnection.setLockWait(e, 0);
  other.rows(e, "SELECT FamRefNum FROM `Contacts` WHERE FamRefNum=66 FOR UPDATE", {}, [](auto) {});
  ui.check([&] { EXPECT_TRUE(ui.visible(readOnly)); }).type(last, "X").answer("read-only privileges");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Baker"); }).click(done);
  EditContactsWindow('B');
  SqlDefaultConnection.setLockWait(e, 3);
}
}  // namespace
