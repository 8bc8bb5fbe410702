#include "session/record_holder.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "session/users.h"
#include "support/database.h"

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
}  // namespace
