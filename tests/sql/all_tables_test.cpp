#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>

#include "sql/table.h"
#include "support/database.h"

namespace {
using Values = TableCore::Values;

// Texts get `tooLong` more letters, for members wider than their columns. In `numbers`, all bits set is the highest
// unsigned number, and 0x7F in every byte is near the highest signed one.
constexpr std::size_t tooLong = 50;
constexpr std::int64_t numbers[] = {0, -1, 0x7F7F7F7F7F7F7F7F};

Value sample(const ColumnInfo& c, std::int64_t number) {
  const bool widest = number != 0;
  const std::string marks = R"(O'Brien\"%_?`)";
  const auto text = [&](std::size_t size) { return widest ? (marks + std::string(size, 'x')).substr(0, size) : ""; };
  switch (c.type) {
    case Sql::Boolean: return {.i = widest};
    case Sql::VarChar: return {.s = text(c.width + tooLong)};
    case Sql::Text:
    case Sql::Bytes:
    case Sql::Blob: return {.s = text(65535)};
    case Sql::MediumBlob: return {.s = text(300'000) + std::string(widest, '\0')};
    case Sql::Date: return {.t = widest ? 3597868800u : 0};
    case Sql::DateTime: return {.t = widest ? 3597912345u : 0};
    case Sql::Float:
    case Sql::Double: return {.d = widest ? 0.5 : 0};
    case Sql::Decimal: {
      std::string nines(c.width / 100u, widest ? '9' : '0');
      return {.s = nines.insert(nines.size() - c.width % 100u, ".")};
    }
    case Sql::Char: return {.i = widest ? 'Q' : 0};
    case Sql::SmallInt: return {.i = number > 0 ? 0x7F7F : number};
    default: return {.i = number};
  }
}

std::vector<const ColumnInfo*> Kept(const TableCore& table) {  // in its records
  std::vector<const ColumnInfo*> columns;
  for (const ColumnInfo& c : table.columns())
    if (c.id != 0) columns.push_back(&c);
  return columns;
}

bool Counts(const ColumnInfo& c) { return std::string_view(c.extra).find("AUTO_INCREMENT") != std::string_view::npos; }

bool same(const Value& a, const Value& b) { return a.i == b.i && a.d == b.d && a.s == b.s && a.t == b.t; }

class AllTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
  }
  // Sends one row to the server and reads it back. Columns that change even a value that has been through the record
  // once have their own rule.
  void Check(const TableCore& table, const std::vector<const ColumnInfo*>& columns, const Values& sent,
             const Values& expected) {
    std::vector<Values> read;
    ASSERT_EQ(table.remove(e, {}), 0) << e.message;
    ASSERT_EQ(table.insertValues(e, std::span(&sent, 1)), 0) << table.name() << ": " << e.message;
    ASSERT_EQ(table.readValues(e, {}, read), 0) << table.name() << ": " << e.message;
    ASSERT_EQ(read.size(), 1u) << table.name();
    const Values found = table.kept(read[0]), again = table.kept(expected);
    for (std::size_t k = 0; k < columns.size(); ++k) {
      EXPECT_TRUE(Counts(*columns[k]) || same(found[k], expected[k]) || !same(again[k], expected[k]))
          << table.name() << "." << columns[k]->name;
    }
  }
  SqlErrorList e;
};

TEST_F(AllTablesTest, DescribeEveryTableThatHasAName) {
  for (const TableName* name : AllTableNames())
    EXPECT_TRUE(TableOf(*name) || name == &names::FamilyLunchBalance_View) << name->base();
}

// The list has a line for each table of the first release, with its columns. Add a later table once districts have it.
TEST_F(AllTablesTest, SayWhichColumnsOlderDistrictsLack) {
  std::ifstream list(std::string(std::getenv("QEL_SOURCE_DIR")) + "/tests/sql/first_columns.txt");
  ASSERT_TRUE(list);
  for (std::string line, name; std::getline(list, line);) {
    std::istringstream words(line);
    words >> name;
    const std::set<std::string> first{std::istream_iterator<std::string>(words), {}};
    const auto table = std::ranges::find(AllTables(), name, [](const TableCore* t) { return t->tableName().base(); });
    ASSERT_NE(table, AllTables().end()) << name;
    for (const ColumnInfo& c : (*table)->columns())
      EXPECT_TRUE(c.addedLater || first.contains(c.name))
          << "Older districts have no " << name << "." << c.name << ": write AddedLater{COLUMN(" << c.name << ")}.";
  }
}

TEST_F(AllTablesTest, KeepTheEmptiestAndTheWidestValues) {
  for (const TableCore* table : AllTables()) {
    SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS " + SqlName(table->name()));
    ASSERT_EQ(table->create(e), 0) << table->name() << ": " << e.message;
    const auto columns = Kept(*table);
    const auto row = [&](std::int64_t number) {
      Values values;
      for (const ColumnInfo* c : columns) values.push_back(sample(*c, number));
      values = table->kept(values);
      for (std::size_t k = 0; k < columns.size(); ++k) {
        const ColumnInfo& c = *columns[k];
        Value& v = values[k];
        if (c.type == Sql::VarChar && v.s.size() == c.width + tooLong) v.s.resize(c.width);  // a member without a limit
        if (Counts(c) || (c.type == Sql::UBigInt && v.i < 0)) v.i = 0;
      }
      return values;
    };
    for (const std::int64_t number : numbers) Check(*table, columns, row(number), row(number));

    std::set<std::string> nullable;
    ASSERT_EQ(SqlDefaultConnection.rows(e, "SHOW COLUMNS FROM " + SqlName(table->name()) + " WHERE `Null`='YES'", {},
                                        [&](std::span<const Value> v) { nullable.insert(v[0].s); }),
              0)
        << e.message;
    Values nulls = row(0);
    for (std::size_t k = 0; k < columns.size(); ++k)
      nulls[k].null = !*columns[k]->extra && nullable.contains(columns[k]->name);
    Check(*table, columns, nulls, row(0));
  }
}

TEST_F(AllTablesTest, KeepEveryColumnInAMemberOfItsOwn) {
  for (const TableCore* table : AllTables()) {
    if (&table->tableName() == &names::Privs) continue;  // a password is in one of two columns
    const auto columns = Kept(*table);
    const Values none = table->kept(Values(columns.size()));
    for (std::size_t k = 0; k < columns.size(); ++k) {
      Values one(columns.size());
      one[k] = sample(*columns[k], 1);
      one = table->kept(one);
      for (std::size_t n = 0; n < columns.size(); ++n)
        EXPECT_TRUE(n == k || same(one[n], none[n]))
            << table->name() << ": " << columns[n]->name << " changes with " << columns[k]->name;
    }
  }
}
}  // namespace
