#include "students/records/lunch_records.h"

#include <gtest/gtest.h>

#include "session/student_index.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
TEST(LunchRecords, AreChangedByOneUserAtATime) {
  SqlErrorList e;
  Connection other;
  TestDatabase_Open();
  TestDatabase_Open(other);
  RegisterTableNames(2017);
  TestDatabase_Make({&names::StudentLunch});
  MemList_Set({{}, {.StuRefNum = 7, .IsInUse = true}, {.StuRefNum = 8, .IsInUse = true}});
  SqlDefaultConnection.setLockWait(e, 0);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "INSERT INTO `1718_StudentLunch` (StuRefNum,LunchStatus,Balance) VALUES (7,'F',2.50)"), 0)
      << e.message;
  AllOrNothing changing;
  EXPECT_FALSE(LockStudentLunchRecord(1));  // who has no account yet
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  EXPECT_TRUE(LockStudentLunchRecord(2));
  EXPECT_FALSE(LockStudentLunchRecord(1));
  EXPECT_TRUE(SqlDefaultConnection.inTransaction);  // the first lock stays
  EXPECT_TRUE(WriteStudentLunchRecord(8, {.NoCharges = true, .Balance = -125}));
  EXPECT_TRUE(changing.keep());
  ASSERT_EQ(other.run(e, "COMMIT"), 0);

  std::vector<StudentLunchRecord> all;
  ASSERT_TRUE(ReadStudentLunchRecords(all));
  EXPECT_EQ(all, (std::vector<StudentLunchRecord>{{}, {'F', false, 250}, {0, true, -125}}));
  UiScript ui;
  ui.answer("The server refused the statement.");
  sqlFault = [](std::string_view text) { return text.starts_with("SELECT"); };
  EXPECT_FALSE(ReadStudentLunchRecords(all));
  sqlFault = {};
  MemList_Set({});
}
}  // namespace
