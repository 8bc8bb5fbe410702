#include "session/current_sql_locks.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "sql/connection.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
TEST(CurrentSqlLocks, ShowsAndPrintsWhoHasLockedWhat) {
  TestDatabase_Open();
  RegisterTableNames(2017);
  TestDatabase_Make({&names::LockStatus});
  const auto insert = [](const std::string& rows) {
    SqlErrorList e;
    ASSERT_EQ(SqlDefaultConnection.run(e, "INSERT INTO LockStatus VALUES " + rows), 0) << e.message;
  };
  UiScript ui;
  ui.system("print", "OK")
      .check([&] {
        EXPECT_EQ(ui.title(), "Current SQL Locks");
        EXPECT_EQ(ui.text(2501), "No SQL tables are currently locked.");
        EXPECT_TRUE(ui.rows(2601).empty());
        insert(
            "('005 2017 OFFICE','O''Brien','10.0.0.7','2018-03-05 09:07:03','LOCK','1718_Lock_Standards'),"
            "('005 2017 OFFICE','O''Brien','10.0.0.7','2018-03-05 09:07:04','LOCK','1718_Lock_Standards'),"
            "('012 2017 ONLINE','Annabelle Smithson','10.0.0.8','2018-12-15 "
            "14:00:00','LOCK','012_1718_Lock_Prerequisites'),"
            "('012 2017 ONLINE','Ann','10.0.0.8','2018-12-15 14:00:00','LOGIN','')");
      })
      .idle()
      .check([&] {
        EXPECT_EQ(ui.text(2501), "List of all current SQL locks:");
        EXPECT_EQ(ui.rows(2601), (std::vector<std::string>{
                                     "005 2017 OFFICE | O'Brien | 10.0.0.7 | 3/5/2018 | 9:07.03 | 1718_Lock_Standards",
                                     "012 2017 ONLINE | Annabelle Smithson | 10.0.0.8 | 12/15/2018 | 14:00.00 | "
                                     "012_1718_Lock_Prerequisites"}));
      })
      .click(1061)
      .key("Esc");
  CurrentSqlLocksCommand();
  ASSERT_EQ(ui.printed.size(), 1u);
  EXPECT_THAT(ui.printed[0][0], testing::EndsWith("Current SQL Locks"));
  EXPECT_EQ(ui.printed[0][2], "005 2017 OFFICE | O'Brien | 10.0.0.7 | 3/5/2018 | 9:07.03 | 1718_Lock_Standards");
}
}  // namespace
