#include <gtest/gtest.h>

#include "sql/tables/Sql_Contacts.h"
#include "support/database.h"

namespace {
class ContactsTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make(
        {&names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::IncomingContactSubmissions});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  StudentContactRef Read(std::uint32_t stuRefNum, bool expected = true) {
    StudentContactRef ref;
    bool found = !expected;
    EXPECT_EQ(SqlFetchStudent_StuContactRef(e, ref, stuRefNum, found, false), 0) << e.message;
    EXPECT_EQ(found, expected);
    return ref;
  }
  SqlErrorList e;
};

StudentContactRef Student(std::uint32_t ref, std::uint32_t mother, std::uint32_t doctor) {
  StudentContactRef r{.StuRefNum = ref, .Birthplace = "Ely"};
  if (mother) r.Slots[0] = {.FamRefNum = mother, .IsUsed = true, .RecordType = 1, .Description = "Mother"};
  if (doctor) r.Slots[9] = {.FamRefNum = doctor, .IsUsed = true, .RecordType = 4};
  return r;
}

TEST_F(ContactsTablesTest, AStudentsLinksAreWrittenWhole) {
  ASSERT_EQ(SqlSave_StudentContactRef(e, Student(7, 1, 2)), 0) << e.message;
  ASSERT_EQ(SqlSave_StudentContactRef(e, Student(8, 1, 2)), 0) << e.message;
  Run("INSERT INTO StuContactRef (StuRefNum,FamilyNumber,FamRefNum,IsUsed) VALUES (7,11,3,1),(7,2,4,0)");
  SqlFault_EachStatement([&] { return SqlSave_StudentContactRef(e, Student(7, 5, 0)) == 0; },
                         [&](int) {
                           EXPECT_EQ(Read(7).Slots[0].FamRefNum, 1u);
                           EXPECT_EQ(Read(7).Slots[9].FamRefNum, 2u);
                           EXPECT_EQ(Read(7).Slots[1].FamRefNum, 0u);  // not in use
                         });
  EXPECT_EQ(Read(7).Slots[0].FamRefNum, 5u);
  EXPECT_EQ(Read(7).Slots[9].FamRefNum, 0u);
  EXPECT_EQ(Read(7).Birthplace, "Ely");
  EXPECT_EQ(Read(8).Slots[0].Description, "Mother");
  std::vector<ContactLink> links;
  ASSERT_EQ(SqlFetchByFamRefNum_StuContactRef(e, links, 3), 0);
  EXPECT_EQ(links.size(), 1u);  // other programs' eleventh slot

  EXPECT_EQ(Read(9, false).StuRefNum, 0u);
  EXPECT_EQ(SqlSave_StudentContactRef(e, Student(0, 1, 0)), -1);
}

TEST_F(ContactsTablesTest, EveryStudentIsLoadedOnce) {
  for (const std::uint32_t ref : {30u, 10u, 20u}) ASSERT_EQ(SqlSave_StudentContactRef(e, Student(ref, ref + 1, 2)), 0);
  Run("DELETE FROM StuContactRefOther WHERE StuRefNum=20");
  Run("DELETE FROM StuContactRef WHERE StuRefNum=30");
  std::vector<StudentContactRef> all;
  ASSERT_EQ(SqlLoadAll_StuContactRef(e, all), 0) << e.message;
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all[0].Slots[0].FamRefNum, 11u);
  EXPECT_EQ(all[0].Slots[9].FamRefNum, 2u);
  EXPECT_EQ(all[1].StuRefNum, 20u);
  EXPECT_EQ(all[1].Slots[0].FamRefNum, 21u);
  EXPECT_EQ(all[2].Birthplace, "Ely");
  EXPECT_EQ(all[2].Slots[0].FamRefNum, 0u);
  SqlFault_EachStatement([&] { return SqlLoadAll_StuContactRef(e, all) == 0; },
                         [&](int) { EXPECT_EQ(all.size(), 3u); });
}

TEST_F(ContactsTablesTest, ContactsAreFoundByTheirNames) {
  for (std::uint32_t n = 0; const char* last : {"Smith", "O'Brien", "Smith Jones"}) {
    ContactRecord made{.FamRefNum = ++n, .FirstName = "Ann", .LastName = last};
    made.Phones[3] = {.Type = 40, .Number = "(218) 555-0100"};
    ASSERT_EQ(SqlInsert_Contacts(e, made), 0) << e.message;
  }
  std::vector<ContactName> byName;
  ASSERT_EQ(SqlGetFamRefNumsByName_Contacts(e, byName), 0) << e.message;
  ASSERT_EQ(byName.size(), 3u);
  EXPECT_EQ(byName[0].LastName, "O'Brien");
  EXPECT_EQ(byName[2].FamRefNum, 3u);

  EXPECT_LT(SqlInsert_Contacts(e, {.FamRefNum = 1}), 0);
  EXPECT_EQ(SqlStateToErrorCode(e), 4);
  ContactRecord smith;
  ASSERT_EQ(SqlFetchByFamRefNum_Contacts(e, smith, 1, false), 0);
  EXPECT_EQ(smith.Phones[3].Number, "(218) 555-0100");
  ASSERT_EQ(SqlFetchByFamRefNum_Contacts(e, smith, 99, false), 0);
  EXPECT_EQ(smith.LastName, "");
}

TEST_F(ContactsTablesTest, NumbersStayTakenWhileAnyRowCarriesThem) {
  ASSERT_EQ(SqlInsert_Contacts(e, {.FamRefNum = 4'189'009'005}), 0);
  ASSERT_EQ(SqlSave_StudentContactRef(e, Student(7, 2189005, 0)), 0);
  Run("INSERT INTO IncomingContactSubmissions (FamRefNum,LastName) VALUES (1189005,'Lee'),(2189005,'Roe')");
  Run("DROP TABLE IF EXISTS `1718_ContactLunchTransactions`");  // not every district has it
  std::vector<std::uint32_t> taken;
  ASSERT_EQ(SqlFetchTakenFamRefNums(e, taken), 0) << e.message;
  EXPECT_EQ(taken, (std::vector<std::uint32_t>{1189005, 2189005, 4'189'009'005}));

  IncomingContactSubmission next;
  ASSERT_EQ(SqlFetchByAutoSequenceID_IncomingContactSubmissions(e, next, 1), 0) << e.message;
  EXPECT_EQ(next.LastName, "Roe");
  ASSERT_EQ(SqlDeleteByAutoSequenceID_IncomingContactSubmissions(e, next.AutoSequenceID), 0);
  EXPECT_EQ(SqlFetchByAutoSequenceID_IncomingContactSubmissions(e, next, 1), 100);
}
}  // namespace
