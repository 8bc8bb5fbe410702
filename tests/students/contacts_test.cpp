#include "students/records/contacts.h"

#include <gtest/gtest.h>

#include <utility>

#include "session/session.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class ContactsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    CurrentSchoolYear = 2017;
    DistrictNumber = 1005;
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::IncomingContactSubmissions, &names::ContactLunchTransactions});
    MemList_Set({{}, {.StuRefNum = 7, .LastName = "Lee", .FirstName = "Ann", .IsInUse = true}});
  }
  void TearDown() override {
    MemList_Set({});
    DistrictNumber = 0;
  }
  void makeContacts(std::initializer_list<std::uint32_t> famRefNums) {
    for (const std::uint32_t n : famRefNums)
      ASSERT_TRUE(WriteContact({.FamRefNum = n, .LastName = "Family " + std::to_string(n)}));
  }
  struct Link {
    std::uint32_t famRefNum;
    std::int16_t type = 1;
    bool reports = true, mailings = true;
  };
  void link(std::uint32_t stuRefNum, const std::vector<Link>& links) {
    StudentContactRef ref;
    for (std::size_t n = 0; const Link& l : links)
      ref.Slots[n++] = {l.famRefNum, l.famRefNum != 0, l.reports, l.mailings, l.type, "Relation"};
    ASSERT_TRUE(WriteStudentContactRef(stuRefNum, ref));
  }
  std::vector<std::uint32_t> linksOf(std::uint32_t stuRefNum) {
    StudentContactRef ref;
    EXPECT_EQ(ReadStudentContactRef(stuRefNum, false, ref), Access::ReadOnly);
    std::vector<std::uint32_t> links;
    for (const ContactSlot& slot : ref.Slots)
      if (slot.IsUsed) links.push_back(slot.FamRefNum);
    return links;
  }
  SqlErrorList e;
};

TEST_F(ContactsTest, LookupsFindTheSameInMemoryAndInTheDatabase) {
  makeContacts({1, 2, 3});
  constexpr std::uint32_t deleted = 9;
  link(7, {{deleted}, {3, 4}, {1, 1, false}, {0}, {2, 1, true, false}, {1, 3}});
  link(8, {{1}, {1, 3}});
  auto loaded = LoadedContacts::load(e);
  ASSERT_TRUE(loaded) << e.message;
  SqlContacts stored(e);
  for (ContactSource* source : {static_cast<ContactSource*>(&stored), static_cast<ContactSource*>(&*loaded)}) {
    struct Case {
      ContactQuery query;
      std::vector<int> slots;
    };
    for (const Case& c : {Case{{}, {1, 2, 4, 5}},
                          {{.type = 1}, {2, 4}},
                          {{.type = 1, .filter = 1}, {4}},
                          {{.type = 1, .filter = 2}, {2}},
                          {{.filter = 3}, {}},
                          {{.type = 7}, {}}}) {
      std::vector<int> slots;
      for (const FoundContact& found : contactsOf(*source, 7, c.query)) slots.push_back(found.slot);
      EXPECT_EQ(slots, c.slots) << c.query.type << " " << c.query.filter;
    }
    EXPECT_EQ(countContacts(*source, 7, {.type = 1}), 2);
    EXPECT_EQ(nthContact(*source, 7, {.type = 1}, 2)->contact.LastName, "Family 2");
    EXPECT_EQ(nthContact(*source, 7, {.type = 1}, 2)->link.Description, "Relation");
    EXPECT_FALSE(nthContact(*source, 7, {.type = 1}, 3) || nthContact(*source, 7, {}, 0) ||
                 nthContact(*source, 5, {}, 1));
    EXPECT_EQ(studentsOf(*source, 1), (std::vector<std::uint32_t>{7, 8}));
    EXPECT_EQ(studentsOf(*source, 3, 1), std::vector<std::uint32_t>{});
    EXPECT_EQ(source->links(1).size(), 4u);
  }
}

TEST_F(ContactsTest, NewContactsGetNumbersThatNobodyHasHad) {
  ContactRecord made;
  {
    AllOrNothing creating;
    EXPECT_EQ(CreateContact(true, made), Access::Locked);
    EXPECT_EQ(made.FamRefNum, 1'189'005u);
    EXPECT_TRUE(creating.keep());
  }
  link(7, {{2'189'005}});  // that contact has been deleted
  EXPECT_EQ(CreateContact(false, made), Access::ReadOnly);
  EXPECT_EQ(made.FamRefNum, 3'189'005u);
  EXPECT_TRUE(DeleteContact(3'189'005));  // another user may have chosen it
  EXPECT_EQ(CreateContact(false, made), Access::ReadOnly);
  EXPECT_EQ(made.FamRefNum, 4'189'005u);

  Connection other;
  TestDatabase_Open(other);
  bool waiting = true;
  sqlFault = [&](std::string_view text) {  // another user is faster
    if (text.starts_with("INSERT") && std::exchange(waiting, false)) {
      EXPECT_EQ(other.run(e, "INSERT INTO Contacts (FamRefNum,LastName) VALUES (5189005,'Lee')"), 0) << e.message;
    }
    return false;
  };
  EXPECT_EQ(CreateContact(false, made), Access::ReadOnly);
  sqlFault = {};
  EXPECT_EQ(made.FamRefNum, 6'189'005u);
  EXPECT_EQ(ReadContact(5'189'005, false, made), Access::ReadOnly);
  EXPECT_EQ(made.LastName, "Lee");
}

TEST_F(ContactsTest, OneUserChangesAContactTheOtherReads) {
  makeContacts({1});
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE Contacts SET LastName='Lee' WHERE FamRefNum=1"), 0);
  SqlDefaultConnection.setLockWait(e, 0);
  ContactRecord contact;
  std::optional<AllOrNothing> changing(std::in_place);
  EXPECT_EQ(ReadContact(1, true, contact), Access::ReadOnly);
  EXPECT_EQ(contact.LastName, "Family 1");
  changing.reset();
  UiScript ui;
  ui.answer("The record will not be deleted.");
  EXPECT_FALSE(DeleteContact(1));
  ASSERT_EQ(other.run(e, "ROLLBACK"), 0);
  EXPECT_TRUE(DeleteContact(1));
  changing.emplace();
  EXPECT_EQ(ReadContact(1, true, contact), Access::Locked);
  EXPECT_EQ(contact.FamRefNum, 0u);
  changing.reset();
  ui.answer("An error occurred while writing Contacts data.");
  EXPECT_FALSE(WriteContact(contact));
}

TEST_F(ContactsTest, AMissingRecordIsMadeForTheEditorAlone) {
  StudentContactRef ref;
  EXPECT_EQ(ReadOrCreateStudentContactRef(7, false, ref), Access::ReadOnly);
  EXPECT_EQ(ref.StuRefNum, 0u);
  UiScript ui;
  ui.answer("A missing Student Family Ref record was created");
  AllOrNothing creating;
  EXPECT_EQ(ReadOrCreateStudentContactRef(7, true, ref), Access::Locked);
  EXPECT_TRUE(creating.keep());
  EXPECT_EQ(ReadOrCreateStudentContactRef(7, false, ref), Access::ReadOnly);
  EXPECT_EQ(ref.StuRefNum, 7u);
}

TEST_F(ContactsTest, AContactIsReplacedForAllItsStudentsOrForNone) {
  makeContacts({1, 2, 3});
  link(7, {{1}, {2}, {1, 3}});
  link(8, {{1}});
  link(9, {{2}});
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE StuContactRefOther SET Comments='x' WHERE StuRefNum IN (7,8)"), 0);
  SqlDefaultConnection.setLockWait(e, 0);
  {
    UiScript ui;
    ui.answer("Student 'Ann Lee' is being changed").answer("internal reference number '8' open");
    EXPECT_FALSE(ReplaceContactOfStudents(1));
  }
  ASSERT_EQ(other.run(e, "ROLLBACK"), 0);
  EXPECT_EQ(linksOf(7), (std::vector<std::uint32_t>{1, 2, 1}));
  EXPECT_TRUE(ReplaceContactOfStudents(1, 3));
  EXPECT_EQ(linksOf(7), (std::vector<std::uint32_t>{3, 2, 3}));
  EXPECT_EQ(linksOf(8), std::vector<std::uint32_t>{3});
  EXPECT_TRUE(ReplaceContactOfStudents(3));
  EXPECT_EQ(linksOf(7), std::vector<std::uint32_t>{2});
  EXPECT_EQ(linksOf(9), std::vector<std::uint32_t>{2});
}
}  // namespace
