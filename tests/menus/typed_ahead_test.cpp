// Types what an office types all day, with a slip in it, without a look at the screen. What came before the slip must
// be where it was meant. A message quotes the slip, and neither it nor what follows may go anywhere.
#include <gmock/gmock.h>

#include "menus/sample_district.h"
#include "session/session.h"
#include "shell/shell.h"
#include "sql/table.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {
using Cells = std::vector<std::string>;  // "Column=value"

Cells everything(Connection& desk) {
  Cells cells;
  for (const TableName* name : {&names::Students, &names::StudentLunchTransactions, &names::Attendance,
                                &names::ScheduleGrades, &names::Discipline, &names::Courses, &names::Contacts}) {
    std::string columns;
    for (const ColumnInfo& column : TableOf(*name)->columns())
      Str_AppendTo(columns, ",", Fmt("CONCAT('%s=',%s)", column.name, SqlName(column.name).c_str()));
    SqlErrorList e;
    const auto add = [&](std::span<const Value> row) {
      for (const Value& value : row) cells.push_back(value.s);
    };
    EXPECT_EQ(desk.rows(e, "SELECT " + columns + " FROM " + SqlName(*name), {}, add), 0) << e.message;
  }
  std::ranges::sort(cells);
  return cells;
}

// #: the speed's number, so that each run changes something.
struct Case {
  int command;
  const char *typed, *slip;
  const char* end;  // the keys that leave the window when the message has been read
  Cells meant;      // everything else stays as it was
};
const Case cases[] = {
    {205, "Alt+B A,B Alt+V 5577", "A,B", "Esc", {}},
    {310, "Alt+K C1# Tab Tab 1o Tab 5577", "1o", "Esc Alt+Y", {"LockerNumber=C1#"}},
    {310,
     "Ctrl+Tab Ctrl+Tab Alt+K C2# Tab Tab 1o Tab 5577",
     "1o",
     "Esc Alt+Y",
     {"LockerNumber=C2#"}},  // from other panes
    {310, "10005 Return Alt+M Ro# Alt+S 99999 Return Alt+M 5577", "99999", "Alt+D", {"MiddleName=Ro#"}},
    {310, "10005 Return Alt+K S# Alt+S Alt+K S# Alt+S 99999 Return Alt+M 5577", "99999", "Alt+D", {"LockerNumber=S#"}},
    {310, "10005 Return Alt+M Re# Return 99999 Return Alt+K 5577", "99999", "Alt+D Alt+Y", {"MiddleName=Re#"}},
    {310, "10005 Return Alt+C OldHomeNuts10012 Return Alt+K 5577 Alt+S", "ends in the number of", "Esc Alt+N", {}},
    {310, "Ye Return Ctrl+Tab Alt+K 5577 Alt+S", "Several match \"Ye\"", "Esc", {}},
    {401,
     "Return 10005 Return # Return 99999 Return 1 Return 10012 Return # Return Esc",
     "99999",
     "",
     {"AttendanceValue="}},
    {402, "99999 Return Alt+A 2", "99999", "Esc", {}},
    {402, "Ye Return Down 20 Return 2 Return Alt+S", "Several match \"Ye\"", "Esc", {}},
    {416, "99999 Return 72 Return", "99999", "Esc", {}},
    {901, "10006 Return 99999 Return Down Delete", "99999", "Esc", {}},
    {1001, "Alt+W 0.7# Tab Alt+W 0,5 Tab 5577", "0,5", "Esc Alt+Y", {"Weight=0.7#"}},
    {1301, "10006 Return Kelller Tab A Return", "Kelller", "Esc", {}},
    {1303, "Alt+Q 1o Tab 5577 Return", "Enter a course number", "Esc", {}},
    {4901, "Alt+N 2/5/18 Tab 9:3x Tab 5577", "9:3x", "Esc Alt+N Esc", {}},
    {4901, "Alt+N Alt+L Hall Alt+R 5577 Alt+D", "\"Alt+R\" can't be used here", "Esc Alt+N Esc", {}},  // it is Alt+P
    {4901, "10006 Return Alt+N Alt+L Hall10012 Alt+N Alt+L 5577 Alt+D", "ends in the number of", "Esc Alt+N Esc", {}},
    {9501, "Dahl,Sarah Return Alt+H 218555010# Alt+S Zzzz Return", "Zzzz", "Esc", {"Phone02_Number=218-555-010#"}},
    {15901,
     "Alt+D Alt+C 5.2# Alt+K 7# Return Alt+D Alt+C 12,50 Tab 5577 Return",
     "12,50",
     "Esc Esc Alt+Y",
     {"Amount=52#", "CheckNumber=7#"}},
    {15901, "Alt+D Alt+2 5.4# Return Alt+S 99999 Return", "99999", "Esc", {"Amount=254#"}},  // before Alt is up
};

TEST(TypedAhead, EndsUpWhereItWasMeantOrNowhere) {
  const FixedClock clock({2018, 2, 6, 9});
  const SampleDistrict district("--students 26", Minnesota);
  district.open(SampleDistrict::HighSchool, RightLevel::MakeChanges);
  Connection desk;
  TestDatabase_Open(desk);
  const auto at = [](std::string text, int speed) {
    std::ranges::replace(text, '#', static_cast<char>('1' + speed));
    return text;
  };
  Cells stored = everything(desk);
  for (const Case& c : cases)
    for (const UiScript::Speed speed : UiScript::speeds) {
      SCOPED_TRACE(Fmt("%d: %s", c.command, at(c.typed, speed).c_str()));
      UiScript ui;
      ui.stream(at(c.typed, speed), speed).answer(c.slip);
      for (const std::string& key : Str_Split(c.end, ' '))
        if (!key.empty()) ui.key(key);
      DoMenuCommand(c.command);
      const Cells former = std::exchange(stored, everything(desk));
      Cells changed;
      std::ranges::set_difference(stored, former, std::back_inserter(changed));
      for (const std::string& cell : c.meant) EXPECT_THAT(changed, Contains(HasSubstr(at(cell, speed))));
      EXPECT_THAT(changed, Not(Contains(HasSubstr("5577"))));
      if (c.meant.empty()) EXPECT_THAT(changed, IsEmpty());
    }
}
}  // namespace
