#include "sql/locks.h"

#include <gtest/gtest.h>

#include "platform/dialogs.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "sql/tables/Sql_LockTables.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
class LocksTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    TestDatabase_Open(SqlSecondConnection);
    RegisterTableNames(2017);
    TestDatabase_Make({&table, &names::Lock_Transcript, &names::StarCodes});
    Run("INSERT INTO Lock_Transcript (IsLocked) VALUES (0)");
    Run("INSERT INTO `1718_Lock_Standards` (IsLocked) VALUES (0)");
    Locks_SetHolder(4, 2017, "O'Brien");
  }
  void TearDown() override { TestDatabase_Close(SqlSecondConnection); }
  void Run(std::string_view text, Connection& c = SqlDefaultConnection) { ASSERT_EQ(c.run(e, text), 0) << e.message; }
  LockTableRow Row() {
    LockTableRow row;
    EXPECT_EQ(SqlFetch_LockTables(e, table, row), 0);
    return row;
  }
  TableName& table = names::Lock_Standards;
  SqlErrorList e;
};

TEST_F(LocksTest, TellsWhoHoldsALockTable) {
  {
    TableLock lock(table);
    EXPECT_TRUE(lock.held());
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    EXPECT_EQ(Row().Application, "004 2017 OFFICE");
    UiScript ui;
    ui.answer("This data is locked.\r\rUser O'Brien on IP " + GetLocalIpAddress().value_or("??") +
              " locked the standards at ");
    EXPECT_FALSE(TableLock(table).held());  // and releases nothing
    EXPECT_EQ(Row().IsLocked, 1);
  }
  EXPECT_EQ(Row().IsLocked, 0);
}

TEST_F(LocksTest, ReleasesNoLockThatOthersHaveByNow) {
  {
    const TableLock lock(table);
    std::optional<TableLockHolder> holder;
    ASSERT_EQ(SqlFindHolder_LockTables(e, table, holder), 0);
    EXPECT_TRUE(holder->isConnected);
    Run("UPDATE `1718_Lock_Standards` SET User='ANN'", SqlSecondConnection);  // an administrator has released it
  }
  EXPECT_EQ(Row().IsLocked, 1);
}

TEST_F(LocksTest, ALockThatACrashHasLeftBehindIsTakenOver) {
  ASSERT_TRUE(LockTable(table));  // the note of a running program is missing
  const UiScript ui;
  EXPECT_TRUE(TableLock(table).held());
  EXPECT_EQ(Row().IsLocked, 0);
}

TEST_F(LocksTest, LeavesNoLockBehindAFailure) {
  SqlFault_EachStatement([&] { return LockTable(table, false); },
                         [&](int) {
                           EXPECT_FALSE(SqlDefaultConnection.inTransaction);
                           EXPECT_EQ(Row().IsLocked, 0);
                         });
  TestDatabase_KillConnection(SqlDefaultConnection);  // this releases no lock
  EXPECT_EQ(Row().IsLocked, 1);
}

TEST_F(LocksTest, SaysWhyALockTableCannotBeLocked) {
  Run("SET SESSION innodb_lock_wait_timeout=0");
  Run("START TRANSACTION", SqlSecondConnection);
  Run("UPDATE `1718_Lock_Standards` SET IsLocked=1,User='ANN'", SqlSecondConnection);  // at the same moment
  UiScript ui;
  ui.answer("Another user has the standards open.");
  EXPECT_FALSE(LockTable(table));
  Run("COMMIT", SqlSecondConnection);
  ui.answer("User ANN on IP ");
  EXPECT_FALSE(LockTable(table));
  EXPECT_EQ(SqlSetLockValue_LockTables(e, 0, table), 0);
  EXPECT_TRUE(LockTable(table));

  EXPECT_EQ(SqlCreateTable_LockTables(e, table), 0);  // leaves a held lock alone
  EXPECT_EQ(Row().IsLocked, 1);

  for (const char* loss : {"DELETE FROM `1718_Lock_Standards`", "DROP TABLE `1718_Lock_Standards`"}) {
    Run(loss);
    EXPECT_TRUE(LockTable(table)) << loss;
  }
}

TEST_F(LocksTest, KeepsRowsUntilTheScopeEnds) {
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (0),(5),(9),(12)");
  ASSERT_EQ(SqlSecondConnection.setLockWait(e, 0), 0);
  const auto others = [&](std::string_view text) { return SqlSecondConnection.run(e, text) == 0; };
  AllOrNothing locking;
  ASSERT_EQ(SqlLockAllRows(e, names::StarCodes), 0);
  EXPECT_FALSE(others("DELETE FROM `1718_StarCodes` WHERE CourseNum=0"));
  EXPECT_EQ(SqlStateToErrorCode(e), 1);
  ASSERT_EQ(locking.commit(e), 0);
  EXPECT_TRUE(others("DELETE FROM `1718_StarCodes` WHERE CourseNum=0"));
}

TEST_F(LocksTest, RowsThatDoNotExistYetHaveOneHolder) {
  const NoLockWait atOnce;
  const TableCore& codes = *TableOf(names::StarCodes);
  const auto lockOne = [&](int key) {
    const AllOrNothing locking;
    std::vector<TableCore::Values> rows;
    const Cond which = codes.eq(1, Arg(key));
    return ReadRows(e, true, [&](bool lock) { return codes.readValues(e, {.where = which, .lock = lock}, rows); });
  };
  const auto otherLocksOne = [&](int key) {
    const OtherTables otherDesk(2017, 0, SqlSecondConnection);
    std::vector<TableCore::Values> rows;
    return codes.readValues(e, {.where = codes.eq(1, Arg(key)), .lock = 1}, rows) == 0;
  };
  {
    const AllOrNothing other(SqlSecondConnection);
    ASSERT_TRUE(otherLocksOne(7));
    EXPECT_EQ(lockOne(7), Access::ReadOnly);
    EXPECT_EQ(lockOne(8), Access::Locked);
    EXPECT_TRUE(otherLocksOne(8));
  }
  EXPECT_EQ(lockOne(7), Access::Locked);
  const AllOrNothing other(SqlSecondConnection);
  {
    const AllOrNothing locking;
    ASSERT_EQ(SqlLockAllRows(e, names::StarCodes), 0);
    EXPECT_FALSE(otherLocksOne(7));
    EXPECT_EQ(lockOne(7), Access::Locked);
  }
  EXPECT_TRUE(otherLocksOne(7));
}

// The connection ends while a command has locked rows. Reading on and leaving still work. Writing fails until the rows
// are locked again.
TEST_F(LocksTest, RowsWhoseLockIsLostAreReadButNotWritten) {
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (5)");
  UiScript ui;
  std::optional<AllOrNothing> holding;
  const auto lock = [&] { return SqlLockRowByKey(e, names::StarCodes, "CourseNum", 5) == 0; };
  const auto look = [&] {
    return SqlDefaultConnection.rows(e, "SELECT 1 FROM `1718_StarCodes`", {}, [](auto) {}) == 0;
  };
  const auto write = [&] { return SqlDefaultConnection.run(e, "UPDATE `1718_StarCodes` SET AssignCode=1") == 0; };
  const auto lose = [&](bool isSeen) {
    holding.emplace();
    ASSERT_TRUE(lock());
    TestDatabase_KillConnection(SqlDefaultConnection);
    if (isSeen) EXPECT_TRUE(look());
  };
  for (const bool isSeen : {true, false}) {
    lose(isSeen);
    EXPECT_TRUE(holding->keep());

    lose(isSeen);
    ui.answer("you can try Save again");  // once
    EXPECT_FALSE(write());
    EXPECT_FALSE(holding->keep());

    holding.emplace();
    EXPECT_TRUE(lock() && write() && holding->keep());
  }
}

TEST_F(LocksTest, RowsAddedMeanwhileAreNotDeletedUnseen) {
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (5)");
  const TableCore& codes = *TableOf(names::StarCodes);
  std::vector<TableCore::Values> rows;
  const auto read = [&] { return codes.readValues(e, {.lock = 1}, rows); };
  const AllOrNothing replacing;
  ASSERT_EQ(read(), 0);
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (9)", SqlSecondConnection);  // asks for no lock
  EXPECT_NE(codes.remove(e, {}), 0);
  EXPECT_EQ(e.message, "Another program has added to this data in the meantime. Please open it again.");
  EXPECT_NE(codes.remove(e, {}), 0);
  ASSERT_EQ(read(), 0);
  EXPECT_EQ(rows.size(), 2U);
  EXPECT_EQ(codes.remove(e, {}), 0);
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (1),(2),(3)");
  EXPECT_EQ(codes.remove(e, {}), 0);  // its own
}

TEST_F(LocksTest, ARowIsNotAddedTwiceWhenTheAnswerToTheCommitIsLost) {
  TestDatabase_Make({&names::TestScores});
  UiScript ui;
  for (const TableName* name : {&names::StarCodes, &names::TestScores}) {  // the server numbers the rows of the second
    const TableCore& added = *TableOf(*name);
    const auto columns = static_cast<std::size_t>(std::ranges::count_if(added.columns(), &ColumnInfo::id));
    const auto add = [&](int key) {
      std::vector<TableCore::Values> rows(2, TableCore::Values(columns));
      for (TableCore::Values& row : rows) row[0].i = key++;
      return added.insertValues(e, rows) == 0;
    };
    for (const bool isKept : {true, false}) {
      sqlFault = [&, isKept, isLost = false](std::string_view text) mutable {
        if (text != "COMMIT" || std::exchange(isLost, true)) return false;
        for (const char* commits : {"SET SESSION autocommit=0", "SET SESSION autocommit=1"})
          if (isKept) Run(commits);
        TestDatabase_KillConnection(SqlDefaultConnection);
        return false;
      };
      if (!isKept) ui.answer("The connection to the server was lost");
      EXPECT_EQ(add(isKept ? 1 : 5), isKept);
      EXPECT_FALSE(SqlDefaultConnection.inTransaction || SqlDefaultConnection.workLost);
      sqlFault = {};
    }
    std::int32_t rows = 0;
    EXPECT_EQ(added.count(e, {}, rows), 0);
    EXPECT_EQ(rows, 2);
  }
}

TEST_F(LocksTest, WaitsForOthersUntilTheUserCancels) {
  const FixedClock clock({2018, 3, 5, 9, 0, 0});
  const auto lock = [&](bool&) { return SqlLockAllRows(e, names::StarCodes) == 0; };
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (5)");
  std::optional<AllOrNothing> waiting(std::in_place);
  EXPECT_TRUE(LockWait_Run(lock, ""));
  EXPECT_FALSE(LockWait_Run([](bool& stop) { return !(stop = true); }, ""));
  waiting.emplace();

  Run("START TRANSACTION", SqlSecondConnection);
  Run("DELETE FROM `1718_StarCodes`", SqlSecondConnection);
  UiScript ui;
  int tries = 0;  // while the window is open
  const auto wait = [&] {
    const auto attempt = [&](bool& stop) {
      if (Dlg_Depth()) EXPECT_EQ(ui.text(2501), "Waiting for Ann's codes.");
      if (Dlg_Depth() && ++tries == 4) Run("COMMIT", SqlSecondConnection);
      return lock(stop);
    };
    return LockWait_Run(attempt, "Waiting for Ann's codes.");
  };
  ui.whilePolling(Cancel, 2);
  EXPECT_FALSE(wait());
  ui.stream("Return Esc", UiScript::OneByOne);  // typed ahead
  EXPECT_TRUE(wait());
  EXPECT_EQ(ui.beeps(), 2);
  EXPECT_EQ(SqlDefaultConnection.lockWait, 3);
}

TEST_F(LocksTest, EditsWhoseCommitWasRefusedAreNotKeptByTheNext) {
  UiScript ui;
  ui.answer("refused the statement");
  for (const bool isRefused : {true, false}) {
    AllOrNothing writing;
    if (isRefused) Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (77)");
    if (isRefused) sqlFault = [](std::string_view text) { return text == "COMMIT"; };
    EXPECT_EQ(writing.keep(), !isRefused);
    sqlFault = {};
  }
  SqlDefaultConnection.rows(e, "SELECT 1 FROM `1718_StarCodes` WHERE CourseNum=77", {}, [](auto) { ADD_FAILURE(); });
}

TEST_F(LocksTest, HoldsNothingWhileItWaitsForAllRows) {
  const FixedClock clock({2018, 3, 5, 9, 0, 0});
  const auto lock = [] { return SqlWaitForAllRows(names::StarCodes, "Waiting for Ann.", "No codes."); };
  Run("INSERT INTO `1718_StarCodes` (CourseNum) VALUES (5),(12)");
  Run("START TRANSACTION", SqlSecondConnection);
  Run("UPDATE `1718_StarCodes` SET CourseNum=13 WHERE CourseNum=12", SqlSecondConnection);
  UiScript ui;
  sqlFault = [this](std::string_view) {
    if (!Dlg_Depth()) return false;
    const auto here = std::exchange(sqlFault, {});
    Run("UPDATE `1718_StarCodes` SET CourseNum=6 WHERE CourseNum=5", SqlSecondConnection);
    Run("COMMIT", SqlSecondConnection);
    return false;
  };
  {
    const AllOrNothing waiting;
    EXPECT_TRUE(lock());
    EXPECT_TRUE(SqlDefaultConnection.inTransaction);
  }

  Run("DROP TABLE `1718_StarCodes`");
  ui.answer("1718_starcodes");
  const AllOrNothing waiting;
  EXPECT_FALSE(lock());
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
}
}  // namespace
