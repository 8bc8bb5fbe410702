#include "session/record_holder.h"

#include <gtest/gtest.h>

#include "session/draft.h"
#include "session/right_names.h"
#include "session/session.h"
#include "session/users.h"
#include "support/other_editor.h"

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
    SessionPrivileges = {};
  }
};

TEST_F(RecordHolderTest, OthersLearnTheNameUntilTheRecordIsLeft) {
  Connection other;
  TestDatabase_Open(other);
  const auto isNoted = [&](std::int64_t key, const std::string& user) {
    SqlErrorList e;
    bool found = false;
    other.rows(e, Fmt("SELECT IS_USED_LOCK(%s)", NamedLock::Name),
               std::array{Arg(HolderNote_Text(names::Students, key, user))},
               [&](std::span<const Value> row) { found = !row[0].null; });
    return found;
  };
  LoginUserName = UserBuffer[3].UserName.str();
  SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
  {
    DraftName draft("this student", Right::StudentGeneralData, names::Students, 4711);
    EXPECT_TRUE(draft.take() && isNoted(4711, "") && isNoted(4711, LoginUserName));
    EXPECT_EQ(HolderOf(names::Students, 4711), "") << "nobody is in his own way";
  }
  EXPECT_FALSE(isNoted(4711, "") || isNoted(4711, LoginUserName));
}

TEST_F(RecordHolderTest, WhoeverEditsAWholeTableIsNamed) {
  const auto isNamed = [](const TableName& table, const std::string& name) {
    EXPECT_EQ(HolderOf(table, AllRecords), name);
  };
  SqlErrorList e;
  Connection other;
  TestDatabase_Open(other);
  Locks_SetHolder(5, 2017, UserBuffer[3].UserName.str());
  std::optional<AllOrNothing> command(std::in_place, other);
  EXPECT_EQ(other.holdPlace(e, names::SysInfo_Reasons), 0);
  Locks_SetHolder(0, 0, "");
  isNamed(names::SysInfo_Reasons, UserBuffer[3].UserName.str());
  command.reset();
  isNamed(names::SysInfo_Reasons, "");
  const OtherEditor nameless(names::SysInfo_Reasons);
  isNamed(names::SysInfo_Reasons, "localhost");
}
}  // namespace
