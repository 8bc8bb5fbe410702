#include "session/record_holder.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "session/users.h"
#include "sql/lock_for_editing.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
struct RecordHolderTest : testing::Test {
  void SetUp() override {
    TestDatabase_Open();
    UserBuffer[3].InUseMark = 'U';
    UserBuffer[3].UserName = "Anna Mae Christopherson-Lindquist";
  }
  void TearDown() override {
    UserBuffer = {};
    LoginUserName = "";
  }
};

TEST_F(RecordHolderTest, OthersLearnTheNameUntilTheRecordIsLeft) {
  LoginUserName = UserBuffer[3].UserName.str();
  {
    HolderNote note;
    note.put(names::Students, 4711);
    EXPECT_EQ(HolderOf(names::Students, 4711), LoginUserName);
    note.put(names::Students, 4712);
    EXPECT_EQ(HolderOf(names::Students, 4711), "");
    EXPECT_EQ(HolderOf(names::Students, 4712), LoginUserName);
  }
  EXPECT_EQ(HolderOf(names::Students, 4712), "");

  LoginUserName = "whoever uses the computer";
  HolderNote note;
  note.put(names::Students, 4711);
  EXPECT_EQ(HolderOf(names::Students, 4711), "localhost");
}

TEST_F(RecordHolderTest, WhoeverEditsAWholeTableIsNamed) {
  SqlErrorList e;
  Connection other;
  TestDatabase_Open(other);
  Locks_SetHolder(5, 2017, UserBuffer[3].UserName.str());
  EXPECT_EQ(other.holdPlace(e, names::SysInfo_Reasons), 0);
  Locks_SetHolder(0, 0, "");
  UiScript ui;
  ui.answer(UserBuffer[3].UserName.str() + " is editing Reasons.", "No");
  EXPECT_FALSE(LockForEditing({{names::SysInfo_Reasons, "Reasons"}}));
  TestDatabase_Close(other);
  EXPECT_EQ(HolderOf(names::SysInfo_Reasons, AllRecords), "");
}
}  // namespace
