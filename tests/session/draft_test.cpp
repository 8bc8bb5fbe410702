#include "session/draft.h"

#include <gtest/gtest.h>

#include "session/right_names.h"
#include "session/session.h"
#include "sql/tables/Sql_SysInfo_Grades.h"
#include "support/database.h"
#include "support/other_editor.h"
#include "support/told_faults.h"

namespace {
using Texts = StudentCommentTexts;

class DraftTest : public testing::Test {
 protected:
  DraftTest() {
    TestDatabase_Open();
    TestDatabase_Make({&names::SysInfo_Comments});
    EXPECT_EQ(SqlWriteAll_SysInfo_Comments(e, {"", "One", "Two", "Three"}), 0);
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    EXPECT_TRUE(draft.open());
  }

  static std::optional<Texts> read(bool = false) {
    SqlErrorList e;
    Texts texts;
    return SqlSucceededOrTold(SqlLoadAll_SysInfo_Comments(e, texts), e, "") ? std::optional(texts) : std::nullopt;
  }
  static bool write(const Texts& texts, const Texts&) {
    SqlErrorList e;
    return SqlSucceededOrTold(SqlWriteAll_SysInfo_Comments(e, texts), e, "");
  }
  std::string stored() const {
    const Texts texts = read().value();
    return texts[1].str() + " " + texts[2].str() + " " + texts[3].str();
  }
  std::function<void()> theirs(const char* text, int number) const {  // another user's save, which waits for no lock
    return [=] {
      Connection other;
      TestDatabase_Open(other);
      SqlErrorList errors;
      other.setLockWait(errors, 0);
      const std::string row = Fmt(" SET Comment='%s' WHERE CommentNumber=%d", text, number);
      EXPECT_EQ(other.run(errors, "UPDATE " + SqlName(names::SysInfo_Comments) + row), 0) << errors.message;
      TestDatabase_Close(other);
    };
  }

  SqlErrorList e;
  UiScript ui;
  const Draft<Texts>::Kind kind{.what = "the comments",
                                .right = Right::Grades,
                                .tables = {&names::SysInfo_Comments},
                                .read = read,
                                .write = write};
  Draft<Texts> draft{kind};
};

TEST_F(DraftTest, JoinsWhatBothDesksHaveSaved) {
  draft.now[1] = "Mine";
  theirs("Theirs", 2)();
  EXPECT_TRUE(draft.save());
  EXPECT_EQ(stored(), "Mine Theirs Three");
  EXPECT_FALSE(draft.changed());
  EXPECT_EQ(draft.now[2], "Theirs");
}

TEST_F(DraftTest, GoesOnWithWhatTheTablesKeep) {
  draft.now[1] = "Se\xF1or";
  EXPECT_TRUE(draft.save());
  EXPECT_EQ(draft.now[1], "Senor");
  draft.now[2] = "More";
  EXPECT_TRUE(draft.take());
}

TEST_F(DraftTest, AsksWhileNothingIsLockedAndWithANoStoresTheRest) {
  for (const auto& [answer, expected] : {std::pair{"No", "Theirs Later Mine"}, {"Yes", "Again Later Again"}}) {
    draft.now[1] = draft.now[3] = *answer == 'N' ? "Mine" : "Again";
    theirs("Theirs", *answer == 'N' ? 1 : 3)();
    ui.check(theirs("Later", 2)).answer("Someone else has changed the comments", answer);
    EXPECT_EQ(draft.save(), *answer == 'Y');
    EXPECT_EQ(stored(), expected);
  }
}

TEST_F(DraftTest, IsSavedWholeOrStaysAsItWasTyped) {
  const Texts typed{"", "Mine", "", "Mine", "Mine"};
  SqlFault_EachStatementTold(
      ui,
      [&] {
        draft.now = typed;
        return draft.save();
      },
      [&](int) {
        EXPECT_EQ(stored(), "One Two Three");
        EXPECT_EQ(draft.now, typed);
      });
  EXPECT_EQ(read(), typed);

  draft.now[1] = "Lost";
  TestDatabase_KillConnection(SqlDefaultConnection);  // while the window is open: nobody notices
  EXPECT_TRUE(draft.save());
  EXPECT_EQ(read().value()[1], "Lost");
}

TEST_F(DraftTest, ACommandThatHasAllRowsIsNamedAndTheTypedTextStays) {
  Connection command;
  TestDatabase_Open(command);
  std::optional<AllOrNothing> running(std::in_place, command);
  ASSERT_EQ(command.holdPlace(e, names::SysInfo_Comments), 0);
  draft.now[1] = "Mine";
  ui.answer("localhost has the comments open.\n\nYour changes have not been saved.");
  EXPECT_FALSE(draft.save());
  EXPECT_TRUE(draft.changed() && !SqlDefaultConnection.inTransaction);
  running.reset();
  EXPECT_TRUE(draft.save());
  EXPECT_EQ(stored(), "Mine Two Three");
}

TEST_F(DraftTest, IsTakenWithTheNextKeyWhenOthersHaveLeft) {
  OtherEditor other(names::SysInfo_Comments);
  ASSERT_TRUE(draft.openToChange());
  const auto types = [&] {
    draft.now[1] = "Mine";
    return draft.take();
  };
  ui.answer("localhost has it open");
  EXPECT_FALSE(types() || draft.changed());
  other.change("Comment='Theirs' WHERE CommentNumber=2");
  other.leave();
  ui.answer("Someone else has changed the comments in the meantime.");
  EXPECT_FALSE(types() || draft.changed());
  EXPECT_EQ(draft.now[2], "Theirs");
  EXPECT_TRUE(types() && draft.changed() && draft.held());
  EXPECT_TRUE(draft.save() && !draft.held());  // viewing locks nobody out
}

TEST_F(DraftTest, WhoIsToldOfOthersChangesHoldsNothingYet) {
  theirs("Theirs", 2)();
  draft.now[1] = "Mine";
  ui.answer("Someone else has changed the comments in the meantime.");
  EXPECT_FALSE(draft.take() || draft.held());
  EXPECT_EQ(draft.now[2], "Theirs");
  EXPECT_TRUE(draft.take());
  draft.revert();
  EXPECT_FALSE(draft.held());
}

TEST_F(DraftTest, DeletesOnlyWhatIsAsItWasSeen) {
  const auto erase = [] {
    SqlErrorList errors;
    return SqlSucceededOrTold(SqlWriteAll_SysInfo_Comments(errors, Texts{}), errors, "");
  };
  ASSERT_TRUE(draft.take());
  theirs("Theirs", 2)();
  ui.answer("Someone else has changed the comments in the meantime.");
  EXPECT_FALSE(draft.remove(erase));
  EXPECT_EQ(stored(), "One Theirs Three");
  SqlFault_EachStatementTold(
      ui, [&] { return draft.remove(erase); }, [&](int) { EXPECT_EQ(stored(), "One Theirs Three"); });
  EXPECT_EQ(read(), Texts{});
}
}  // namespace
