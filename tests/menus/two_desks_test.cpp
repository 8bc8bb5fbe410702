// Two desks against each other in the windows that write: both have read the same, the connection of the first one ends
// when it saves, the second one has saved by then. What the second one has stored is still there, or the first was
// asked.
#include <gtest/gtest.h>

#include "menus/sample_district.h"
#include "menus/visitor.h"
#include "session/session.h"
#include "shell/commands.h"
#include "shell/shell.h"
#include "sql/table.h"
#include "support/database.h"
#include "support/fixed_clock.h"

namespace {
// The other desk changes a column of every row in the first table that a window is about to write.
class OtherDesk {
 public:
  OtherDesk() {
    TestDatabase_Open(desk_);
    sqlFault = [this](std::string_view text) {
      if (table_.empty() && isChange(text)) meet(text);
      return false;
    };
  }
  ~OtherDesk() { sqlFault = {}; }

  std::string lost() {  // what has been overwritten, or ""
    if (before_.all == 0) return "";
    const Rows now = rows();
    const std::int64_t deleted = std::max(before_.all - now.all, std::int64_t{0});
    return before_.changed - now.changed > deleted ? table_ + "." + column_ : "";
  }
  const std::string& table() const { return table_; }  // that the window has written

 private:
  struct Rows {
    std::int64_t all = 0, changed = 0;
  };

  static bool isChange(std::string_view text) {
    return text.starts_with("UPDATE") || text.starts_with("INSERT") || text.starts_with("DELETE") ||
           text.starts_with("REPLACE");
  }

  // Whoever holds a lock table is alone with its subject, also after a loss.
  bool isLockedOut() {
    SqlErrorList e;
    bool held = false;
    for (const TableCore* table : AllTables())
      if (table->name().find("Lock_") != std::string::npos)
        desk_.rows(e, "SELECT 1 FROM " + SqlName(table->name()) + " WHERE IsLocked=1", {}, [&](auto) { held = true; });
    return held;
  }

  void meet(std::string_view text) {
    for (const TableCore* table : AllTables()) {
      if (text.find(SqlName(table->name())) == text.npos || table->name().find("Lock_") != std::string::npos) continue;
      for (const Sql type : {Sql::SmallInt, Sql::VarChar})  // a text, if there is one; the key comes first
        for (const ColumnInfo& column : table->columns())
          if (column.type == type && column.id && !*column.extra) column_ = column.name;
      if (column_.empty()) continue;
      table_ = table->name();
      TestDatabase_KillConnection(SqlDefaultConnection);
      if (isLockedOut()) return;
      SqlErrorList e;
      EXPECT_EQ(desk_.run(e, "UPDATE " + SqlName(table_) + " SET " + SqlName(column_) + "='7'"), 0) << e.message;
      before_ = rows();
      return;
    }
  }

  Rows rows() {
    SqlErrorList e;
    Rows found;
    desk_.rows(e, "SELECT COUNT(*),COALESCE(SUM(" + SqlName(column_) + "='7'),0) FROM " + SqlName(table_), {},
               [&](std::span<const Value> row) {
                 found = {row[0].i, row[1].i};
               });
    return found;
  }

  Connection desk_;
  std::string table_, column_;
  Rows before_;
};

struct Visit {
  SampleDistrict::Place place;
  std::vector<int> commands;
};
const Visit visits[] = {
    {SampleDistrict::HighSchool, {204,  205,  206,  310,   311,   402,   602,   701,   703,   901,   1001,  1303, 1503,
                                  1506, 1803, 1812, 3503,  3504,  3901,  3902,  4901,  4903,  4904,  5401,  5402, 5403,
                                  7701, 7702, 9501, 10001, 10002, 10006, 10007, 15901, 15902, 15913, 18301, 18302}},
    {SampleDistrict::District, {15910, 15911, 15912}}};

void play(int command) {
  Visitor visitor(Visitor::Confirms);
  OtherDesk other;
  std::string trail;
  for (int run = 0; run < 6 && other.table().empty() && (run == 0 || visitor.hasMoreToTry()); ++run) {
    visitor.begin();
    try {
      DoMenuCommand(command);
    } catch (const Visitor::Stuck& stuck) { trail += stuck.why; }
    trail += visitor.trail();
    QuitFlag = false;
  }
  const bool isAsked = trail.find("has changed") != std::string::npos || trail.find("meanwhile") != std::string::npos;
  EXPECT_NE(other.table(), "") << command << " has written nothing: " << trail;
  if (!isAsked) EXPECT_EQ(other.lost(), "") << command << ": " << trail;
}

TEST(TwoDesks, NeitherOverwritesTheOtherUnasked) {
  const FixedClock clock({2018, 2, 6, 9});
  const SampleDistrict district("--students 26", Minnesota);
  for (const auto& [place, commands] : visits) {
    district.open(place, RightLevel::MakeChanges);
    for (const int command : commands) play(command);
  }
}
}  // namespace
