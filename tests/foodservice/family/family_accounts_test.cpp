#include "../lunch_office.h"
#include "foodservice/family/family_lunch_window.h"
#include "foodservice/family/lunch_contacts.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
constexpr ItemId find = 1101, rows = 2601, students = 2603, name = 2704, deleteButton = 1061, save = 1063,
                 deposit = 1067, refund = 1068, done = 1, amount = 1102;

class FamilyAccounts : public LunchOffice {
 protected:
  FamilyAccounts() {
    enroll(TestStudent(1, "Young", 3), 'P', {{.date = on(9, 6), .amount = 1000, .type = LunchTransType::Transfer}});
    enroll(TestStudent(2, "Old", 7));
    addFamily(10, "Berg",
              {{.date = on(9, 5), .amount = 5000, .status = 'C'},
               {.stuRef = 1, .date = on(9, 6), .amount = -1000, .type = LunchTransType::Transfer}});
    addFamily(20, "Dahl");
    addFamily(30, "Eng");
    link(1, {{10, 7}});
    link(2, {{20, 1}, {10, 7}});
  }
};

TEST_F(FamilyAccounts, KeepTheirMoneyApartAndTheirTransfersWhole) {
  ui.key("Home").check([&] {
    EXPECT_THAT(ui.rows(students), ElementsAre(HasSubstr("Old, Jo"), HasSubstr("Young, Jo")));
    EXPECT_THAT(ui.rows(rows).at(1), HasSubstr("Transfer | Jo Young | $ -10.00 | $ 40.00"));
  });
  ui.key("Alt+H").key("Down").key("Alt+L").answer(
      "Transfer records must be deleted from the Edit Student Lunch screen.");
  ui.click(refund).type(amount, "5").click(OK).check([] {
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::Contacts) +
                     " SET FirstName='Ann' WHERE FamRefNum=10");
  });
  ui.type(find, "da").key("Return").answer("Save changes?", "Yes");
  ui.check([&] { EXPECT_THAT(ui.text(name), HasSubstr("Jane Dahl")); });
  ui.click(deposit)
      .answer("Jane Dahl pays for no student.", "Yes")
      .type(amount, "20")
      .click(OK)
      .click(save)
      .row(rows, 0)
      .click(deleteButton)
      .answer("delete this", "Yes");
  ui.click(done).answer("Save changes?", "No");
  FamilyLunchWin_Open();
  EXPECT_EQ(family(10).balance(), 3500);
  EXPECT_EQ(family(20).balance(), 2000);
  EXPECT_EQ(family(10).rows().at(1).amount + student(1).balance(), 0);
}

TEST_F(FamilyAccounts, MeetTheOtherDesk) {
  const auto other = otherDeskHolds(names::Contacts, "FamRefNum=10");
  const NoLockWait atOnce;
  ui.key("Home").click(deposit).type(amount, "5").click(OK).click(save);
  ui.answer("This contact is being changed now.").check([] { EXPECT_TRUE(DeleteContact(20)); });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "No").answer("deleted the contact Jane Dahl");
  ui.check([&] { EXPECT_THAT(ui.text(name), HasSubstr("Jane Berg")); });
  ui.key("PgDown").check([&] { EXPECT_THAT(ui.text(name), HasSubstr("Jane Eng")); });
  ui.click(done);
  FamilyLunchWin_Open();

  SessionPrivileges.Lunch = 2;
  sqlFault = [](std::string_view text) { return text.find("FOR UPDATE") != text.npos; };  // reading locks nothing
  ui.idle().idle().idle().idle().click(done);
  FamilyLunchWin_Open();
  sqlFault = {};
}

TEST_F(FamilyAccounts, NoMoneyGoesToAFamilyThatIsGone) {
  ui.type(find, "eng").key("Return").click(refund).answer("Is the refund meant for this contact?", "No");
  for (const char* isMeant : {"No", "Yes"})
    ui.type(find, "eng").key("Return").key("Alt+D").answer("Jane Eng pays for no student.", isMeant);
  ui.type(amount, "5").click(OK).check([] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    TestDatabase_Run("DELETE FROM " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::Contacts) +
                     " WHERE FamRefNum=30");
  });
  ui.click(save).answer("could not be saved").answer("deleted the contact Jane Eng");
  ui.check([] {
    TestDatabase_Run("INSERT INTO " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::Contacts) +
                     " (FamRefNum,LastName) VALUES (40,'Zahn')");
  });
  ui.type(find, "zahn").key("Return").check([&] { EXPECT_THAT(ui.text(name), HasSubstr("Zahn")); });
  ui.click(done);
  FamilyLunchWin_Open();
  EXPECT_TRUE(family(30).rows().empty());
}

TEST_F(FamilyAccounts, BeginWithThePrimaryContact) {
  for (const int number : {3, 4, 5}) enroll(TestStudent(number, "New"));
  link(3, {{20, 3}, {30, 1}});
  link(4, {{20, 3}});
  for (const int number : {5, StrangersNumber}) link(number, {{20, 1}});
  auto other = otherDeskHolds(names::StuContactRefOther, "StuRefNum=5");
  for (int run = 0; run < 2; ++run) {
    ui.answer("Are you sure you want to proceed?", "Yes").answer("Created 1 new lunch contacts.");
    InitializeFamilyLunchContacts();
    other.reset();
  }
  SqlContacts stored(errors);
  EXPECT_EQ(stored.student(3).Slots[2], (ContactSlot{.FamRefNum = 30, .IsUsed = true, .RecordType = 7}));
  for (const auto& [number, family] : {std::pair(2, 10u), {4, 0u}, {5, 20u}})
    EXPECT_EQ(LunchContactOf(stored.student(number)), family);
}
}  // namespace
