#include "sql/tables/named_columns.h"

#include <gtest/gtest.h>

#include <array>

#include "support/database.h"
#include "support/ui_script.h"

namespace {
struct Row {
  std::uint32_t ref = 0;
  FixedText<12> name;
  char kind = 0;
  std::uint8_t marks[3] = {};
  std::int64_t cents = 0;
  double points = 0;
  Seconds1904 day = 0, moment = 0;
  std::string notes;
  bool operator==(const Row&) const = default;
};
TableName tableName("Rows");
constexpr auto columns = Numbered<Row>({
    col<&Row::ref, Row>(1, "StuRefNum", Sql::UBigInt),
    col<&Row::name, Row>(2, "Name", Sql::VarChar, 13),
    col<&Row::kind, Row>(3, "Kind", Sql::Char),
    item<&Row::marks, 0, Row>(4, "Mark1", Sql::SmallInt),
    item<&Row::marks, 2, Row>(5, "Mark3", Sql::SmallInt),
    centsCol<&Row::cents, 2, Row>(6, "Amount", 12),
    col<&Row::points, Row>(7, "Points", Sql::Double),
    COLUMN_AS("Day", day, Sql::Date),
    COLUMN_AS("Moment", moment, Sql::DateTime),
    col<&Row::notes, Row>(10, "Notes", Sql::MediumBlob),
    unread<Row>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT UNIQUE"),
});
const Table<Row> T{tableName, columns, {1}};

class TableTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    SqlErrorList e;
    SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS `Rows`");
    ASSERT_EQ(T.create(e), 0) << e.message;
  }
  SqlErrorList e;
};

TEST_F(TableTest, KeepsTheWidestAndTheEmptiestValues) {
  const std::array rows{Row{}, Row{4294967295u,
                                   "O'Brien\\\"\x85",
                                   'x',
                                   {255, 0, 128},
                                   -123456789,
                                   0.1,
                                   3597868800u,
                                   3597912345u,
                                   std::string(3'000'000, '\0') + "'\\\xE9"}};
  ASSERT_EQ(T.insert(e, rows), 0) << e.message;
  std::vector<Row> read;
  ASSERT_EQ(T.all(e, {.order = "StuRefNum"}, read), 0) << e.message;
  ASSERT_EQ(read.size(), 2u);
  EXPECT_TRUE(read[0] == rows[0]);
  EXPECT_TRUE(read[1] == rows[1]);
}

TEST_F(TableTest, KeepsDatesOfOtherProgramsThatNobodyCanTypeHere) {
  ASSERT_EQ(T.insert(e, std::array{Row{.ref = 1}, Row{.ref = 2}}), 0);
  TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() +
                   ".`Rows` SET Day=IF(StuRefNum=1,'1899-12-30','9999-12-31'),"
                   "Moment=IF(StuRefNum=1,'1903-12-31 13:30:05','2040-02-07 13:30:05')");
  std::vector<Row> read;
  ASSERT_EQ(T.all(e, {.order = "StuRefNum"}, read), 0) << e.message;
  EXPECT_EQ(Date_FieldText(read[0].day), "12/30/1899");
  EXPECT_EQ(Date_FieldText(read[1].day), "12/31/9999");
  for (Row& row : read) row.cents = 5;
  ASSERT_EQ(T.update(e, read), 0) << e.message;
  std::string stored;
  SqlDefaultConnection.rows(e, "SELECT GROUP_CONCAT(Amount,' ',Day,' ',Moment ORDER BY StuRefNum) FROM `Rows`", {},
                            [&](std::span<const Value> row) { stored = row[0].s; });
  EXPECT_EQ(stored, "0.05 1899-12-30 1903-12-31 13:30:05,0.05 9999-12-31 2040-02-07 13:30:05");
}

TEST_F(TableTest, FoldsAccentsAndFindsByThem) {
  const std::string name =
      "Ren\xE9"
      "e O\x92\xC5\xF1"
      "a";
  ASSERT_EQ(T.insert(e, Row{.ref = 1, .name = name}), 0);
  Row found;
  ASSERT_EQ(T.one(e, {.where = T.eq(2, {.s = name})}, found), 0);
  EXPECT_EQ(found.name, "Renee O'\xC5na");
  EXPECT_EQ(T.one(e, {.where = T.eq(1, {.i = 2})}, found), 100);
}

TEST_F(TableTest, InsertsAllRowsOrNone) {
  std::vector<Row> rows(5000);
  for (std::uint32_t n = 0; n < rows.size(); ++n) rows[n].ref = n + 1;
  rows.back().ref = 1;
  EXPECT_NE(T.insert(e, rows), 0);
  EXPECT_EQ(SqlStateToErrorCode(e), 4);
  std::int32_t count = -1;
  EXPECT_EQ(T.count(e, {}, count), 0);
  EXPECT_EQ(count, 0);
}

TEST_F(TableTest, WritesAllRowsOrNone) {
  std::vector<Row> old(3), next(1500);
  for (std::uint32_t n = 0; n < next.size(); ++n) next[n] = {.ref = n + 1, .kind = 'n'};
  for (std::uint32_t n = 0; n < old.size(); ++n) old[n] = {.ref = n + 1, .kind = 'o'};
  const auto kinds = [&] {
    std::string all;
    EXPECT_EQ(T.each(e, {.order = "StuRefNum"}, [&](const Row& r) { all += r.kind; }), 0) << e.message;
    return all;
  };
  const struct {
    const char* name;
    std::function<Rc()> write;
    std::string after;
  } cases[] = {{"replace", [&] { return T.replace(e, {}, next); }, std::string(1500, 'n')},
               {"insert", [&] { return T.insert(e, std::span(next).subspan(3)); }, "ooo" + std::string(1497, 'n')},
               {"save rows", [&] { return T.save(e, next); }, std::string(1500, 'n')},
               {"save one", [&] { return T.save(e, next[0]); }, "noo"},
               {"update", [&] { return T.update(e, next); }, "nnn"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    ASSERT_EQ(T.replace(e, {}, old), 0) << e.message;
    SqlFault_EachStatement([&] { return c.write() == 0; }, [&](int) { EXPECT_EQ(kinds(), "ooo"); });
    EXPECT_EQ(kinds(), c.after);
  }
}

// The connection dies before the n-th statement of the write: before, within and after its transaction.
TEST_F(TableTest, ReplacesAllOrNothingWhenTheConnectionIsLost) {
  std::vector<Row> old(3), next(1500);
  for (std::uint32_t n = 0; n < next.size(); ++n) next[n].ref = n + 1;
  for (std::uint32_t n = 0; n < old.size(); ++n) old[n].ref = n + 1;
  for (int n = 1, sent = n; sent >= n; ++n) {
    ASSERT_EQ(T.replace(e, {}, old), 0) << e.message;
    UiScript ui;
    sent = 0;
    bool killing = false;
    sqlFault = [&](std::string_view) {
      if (killing || ++sent != n) return false;
      killing = true;
      if (SqlDefaultConnection.inTransaction)
        ui.answer("The connection to the server was lost during this transaction.");
      TestDatabase_KillConnection(SqlDefaultConnection);
      return false;
    };
    const bool written = T.replace(e, {}, next) == 0;
    sqlFault = {};
    EXPECT_EQ(written, n == 1 || !killing) << n;  // nothing was lost before it began
    std::int32_t count = 0;
    EXPECT_EQ(T.count(e, {}, count), 0) << e.message;
    EXPECT_EQ(count, written ? 1500 : 3) << n;
    EXPECT_FALSE(SqlDefaultConnection.inTransaction || SqlDefaultConnection.workLost);
  }
}
}  // namespace
