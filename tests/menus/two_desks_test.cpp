// Sets two users against each other in every window that writes what it has shown. Both read the same data, the first
// one's connection ends, the second one saves, then the first. What the second one stored must still be there, or the
// first was asked. Other commands (imports, mass changes, calculations) read what they change when they change it.
#include <gtest/gtest.h>

#include "menus/sample_district.h"
#include "menus/visitor.h"
#include "platform/qt/ui.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "shell/commands.h"
#include "shell/shell.h"
#include "sql/table.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/other_editor.h"

namespace {
// The other user changes a column in every row of a table. By then, the first user's connection has ended, and an
// administrator has released its locks.
class OtherDesk {
 public:
  OtherDesk() {
    TestDatabase_Open(desk_);
    sqlFault = [this](std::string_view text) {
      if (const TableCore* table = tableChangedBy(text)) {
        if (!table_) save(*table);
        isMet_ |= table == table_;
      }
      return false;
    };
  }
  ~OtherDesk() {  // the next window finds the same data as this one
    sqlFault = {};
    if (!table_) return;
    run("DELETE FROM " + name_);
    run("INSERT INTO " + name_ + " SELECT * FROM Former");
  }

  void save(const TableCore& table) {
    if (table_) return;
    table_ = &table;
    name_ = SqlName(table.name());  // of the building in which it is written
    TestDatabase_KillConnection(SqlDefaultConnection);
    for (const TableCore* lock : AllTables())
      if (isLock(*lock)) run("UPDATE " + SqlName(lock->name()) + " SET IsLocked=0,User='OTHER' WHERE IsLocked=1");
    chooseColumn();
    run("CREATE TEMPORARY TABLE Former SELECT * FROM " + name_);
    run("UPDATE IGNORE " + name_ + " SET " + SqlName(column_) + "='7'");
    before_ = rows();
    isMet_ = false;  // its own writes were seen, too
  }

  bool isMet() const { return isMet_; }  // the first user has written to the same table
  std::string lost() {                   // the column that was overwritten, or ""
    if (!table_) return "";
    const Rows now = rows();
    const std::int64_t deleted = std::max(before_.all - now.all, std::int64_t{0});
    return before_.changed - now.changed > deleted ? name_ + "." + column_ : "";
  }

 private:
  struct Rows {
    std::int64_t all = 0, changed = 0;
  };

  void run(const std::string& text) {
    SqlErrorList e;
    EXPECT_EQ(desk_.run(e, text), 0) << text << ": " << e.message;
  }

  static bool isLock(const TableCore& table) { return table.name().find("Lock_") != std::string::npos; }
  static const TableCore* tableChangedBy(std::string_view text) {
    const auto begins = [&](const char* word) { return text.starts_with(word); };
    if (std::ranges::none_of(std::array{"UPDATE", "INSERT", "DELETE", "REPLACE"}, begins)) return nullptr;
    const auto found = std::ranges::find_if(AllTables(), [&](const TableCore* table) {
      return !isLock(*table) && text.find(SqlName(table->name())) != text.npos;
    });
    return found == AllTables().end() ? nullptr : *found;
  }

  void chooseColumn() {  // a text column, if there is one
    SqlErrorList e;
    const auto take = [&](std::span<const Value> row) {
      const auto isHeld = [&](const ColumnInfo& column) { return column.id && column.name == row[0].s; };
      if (column_.empty() && std::ranges::any_of(table_->columns(), isHeld)) column_ = row[0].s;
    };
    desk_.rows(
        e,
        "SELECT COLUMN_NAME FROM information_schema.COLUMNS WHERE TABLE_SCHEMA=DATABASE() AND TABLE_NAME=? ORDER BY "
        "COLUMN_KEY='PRI',FIELD(DATA_TYPE,'decimal','int','smallint','char','varchar','text','mediumblob') DESC,"
        "ORDINAL_POSITION DESC",
        std::array{Arg(table_->name())}, take);
  }

  Rows rows() {
    SqlErrorList e;
    Rows found;
    const bool hasEmptyDays = &table_->tableName() == &names::PeriodAttendance;  // each has a row without a student
    const std::string from = " FROM " + name_ + (hasEmptyDays ? " WHERE StuRefNum" : "");
    desk_.rows(e, "SELECT COUNT(*),COALESCE(SUM(" + SqlName(column_) + "='7'),0)" + from, {},
               [&](std::span<const Value> row) {
                 found = {row[0].i, row[1].i};
               });
    return found;
  }

  Connection desk_;
  const TableCore* table_ = nullptr;
  std::string name_, column_;
  bool isMet_ = false;
  Rows before_;
};

struct Visit {
  SampleDistrict::Place place;
  std::vector<int> commands;
};
const Visit visits[] = {
    {SampleDistrict::HighSchool, {309,  310,   402,   602,   701,   703,   1001,  1303,  1503,  1506,  1812,  3503,
                                  3504, 3901,  3902,  4903,  4904,  5401,  5402,  5403,  7701,  7702,  7703,  9501,
                                  9502, 10001, 10002, 10004, 10006, 10007, 15901, 15902, 15903, 15904, 15913, 18301}},
    {SampleDistrict::District, {15911, 15912}}};

// Windows that need these keys. The last key saves, and the user declines to replace anything.
struct Case {
  int command;
  const char* typed;
  const TableName* table = nullptr;  // the other user changes it before that key
  SampleDistrict::Place place = SampleDistrict::HighSchool;
};
const std::string throughEverySection = [] {  // of the sample
  std::string keys;
  for (int n = 0; n < 100; ++n) keys += "Return ";
  return keys;
}();
const Case cases[] = {
    {204, "Alt+N Bus Alt+S", &names::CustomFields_TableDescriptions},
    {205, "Alt+P 8 Alt+S", &names::SysInfo_AdminInfo},
    {206, "Alt+A Ann Alt+P Secret1 Tab Secret1 Return Alt+S", &names::Privs},
    {311, "Down 1/5/18 Return Alt+S", &names::CustomFields_StudentData},
    {312, "Alt+T Down Down Return Return Return Alt+S", &names::StudentLunchTransactions},
    {401, "Return 10005 Return 1", &names::Attendance},
    {404, "Down Return Alt+N Alt+S Return", &names::ReportSettings},
    {405, "Down Return Alt+B Down Down Return Alt+S Return", &names::ReportSettings},
    {408, "Down Return Alt+M Alt+S", &names::Templates_StudentInfoForms},
    {417, "10005 Alt+D 50 Return Return Alt+Y", &names::Students},
    {416, "10005 Alt+D 100 Return Return Alt+Y", &names::Students},
    {418, "10005 Alt+D 101 Return", &names::Students},
    {601, "9/1/17 Alt+U Alt+N"},
    {803, throughEverySection.c_str()},
    {901, "10006 Return Tab Tab Right Right 0 Return Alt+Y Alt+S", &names::ScheduleGrades},
    {907, "Alt+A Down Space Alt+Y Alt+D", &names::ScheduleGrades},
    {1009, "Space Alt+S", &names::Courses},
    {1201, "5 Tab Alt+S", &names::SysInfo_StudyData},
    {1301, "10006 Return Tab Tab A Return Alt+S", &names::ScheduleGrades},
    {1401, "Alt+M Hello Alt+D", &names::ReportCardMessagesForEveryone},
    {1415, "Down Return Alt+M Alt+S", &names::Templates_ReportCardForms},
    {1803, "10006 Return Tab Tab Down Down Down Down Down Right Right Right B Return Alt+S",
     &names::Transcript_Students},
    {1806, "Down Down Return Return 601 Return Alt+N BAND Alt+S", &names::Transcript_Courses},
    {1808, "Down Down Return Return Tab Right Q Return Alt+S", &names::Transcript_Grades},
    {3604, "5 Tab Alt+D"},
    {3904, "Alt+D Return", &names::SysInfo_LunchCounts},
    {5405, "5 Tab Alt+D"},
    {7705, "Alt+A Down Space Return", &names::Standards_Courses},
    {7706, "Alt+L Down Down Return Alt+S", &names::GraduationRequirements},
    {15910, "Alt+G 3 Return Alt+Y", &names::MealPrices_PricingGroups},
    {18302, "Alt+A 7 Tab Seven Alt+O Alt+S", &names::SB_Standards},
    {18303, "Alt+A Return Alt+S", &names::SB_StandardInstances},
    {18304, "Alt+A 7 Tab Seven Alt+O Alt+S", &names::SB_BenchmarkGroups},
    {18305, "Alt+A 7 Tab Seven Alt+O Alt+S", &names::SB_Benchmarks},
    {18306, "Alt+A Return Alt+S", &names::SB_BenchmarkInstances},
    {18308, "Alt+A 5 Tab Top Tab 99 Alt+O Alt+S", &names::SB_ResultDefs},
    {18401, "Alt+R Alt+E S1 Alt+U 4 Return Alt+S", &names::SB_StandardResults},
    {22003, "Down Return Alt+H Down Return Alt+S", &names::Templates_StandardsBenchmarkForms},
    {16006, "Return X Alt+S", &names::SysInfo_LunchNoticeMsg, SampleDistrict::District},
    {4901, "10020 Return Alt+E Alt+P Jones Alt+D", &names::Discipline, SampleDistrict::ElementarySchool},
};

void play(int command, const char* typed = "", const TableName* table = nullptr) {
  Visitor visitor(*typed ? Visitor::Cancels : Visitor::Confirms);
  OtherDesk other;
  std::string trail;
  for (int run = 0; run < 6 && !other.isMet() && (run == 0 || visitor.hasMoreToTry()); ++run) {
    visitor.begin(typed, [&] {
      if (table) other.save(*TableOf(*table));
    });
    try {
      DoMenuCommand(command);
    } catch (const Visitor::Stuck& stuck) { trail += stuck.why; }
    trail += visitor.trail();
    QuitFlag = false;
  }
  const auto reads = [&](const char* words) { return trail.find(words) != trail.npos; };
  const bool isAsked =
      std::ranges::any_of(std::array{"has changed", "in the meantime", "could not be saved", "another user has",
                                     "changed by another user", "Replace the office's"},
                          reads);
  EXPECT_TRUE(isAsked || reads("you can try Save again") || other.isMet())
      << command << " has written nothing: " << trail;
  if (*typed || !isAsked) EXPECT_EQ(other.lost(), "") << command << ": " << trail;
}

class TwoDesks : public testing::Test {
 protected:
  explicit TwoDesks(int state = Minnesota) : district_("--students 26", state) {
    open(SampleDistrict::HighSchool);
    TestDatabase_Open(other);
  }

  void open(SampleDistrict::Place place) {  // as this user
    if (std::exchange(place_, place) != place) district_.open(place, RightLevel::MakeChanges);
  }
  void run(const std::string& statement) { EXPECT_EQ(other.run(e, statement), 0) << e.message; }  // as the other

 private:
  const FixedClock clock_{{2018, 2, 6, 9}};
  const SampleDistrict district_;
  std::optional<SampleDistrict::Place> place_;

 protected:
  Connection other;
  SqlErrorList e;
};

TEST_F(TwoDesks, NeitherOverwritesTheOtherUnasked) {
  for (const auto& [command, typed, table, place] : cases) {
    open(place);
    play(command, typed, table);
  }
  for (const auto& [place, commands] : visits) {
    open(place);
    for (const int command : commands) play(command);
  }
}

// Both change a value. This user changes another one, too, and answers No.
struct Declined {
  int command;
  const char* typed;
  const TableName& table;
  const char *theirs, *stored, *from, *expected, *shown;
};
const Declined declined[] = {
    {205, "Alt+P 8 Alt+I me Alt+S", names::SysInfo_AdminInfo, "SchoolPeriods=6",
     "CONCAT(SchoolPeriods,SMTP_AuthUsername)", "", "6me", "Administrator Options: 6"},
    {311, "Down 1/5/18 Return Nay Return Alt+S", names::CustomFields_StudentData, "DataField='02/02/18'",
     "GROUP_CONCAT(DISTINCT DataField ORDER BY DataField)", "", "01/05/18,02/02/18",
     "Student Custom Data: Photo Release | 02"},
    {601, "9/4/17 Return Alt+U", names::DayNames, "DayDate='2017-09-30' WHERE DayNumber=5",
     "GROUP_CONCAT(DayDate ORDER BY DayNumber)", "WHERE DayNumber IN (1,5)", "2017-09-05,2017-09-30",
     "Day Names: 5 | 093017"},
    {602, "Up Up Up Up Up Return Alt+N Down Alt+A Alt+S", names::SysInfo_SpecialAtt_09, "AttCode=2 WHERE DayNumber=1",
     "GROUP_CONCAT(AttCode ORDER BY DayNumber)", "WHERE DayNumber<3", "2,1", "Edit Special Days: 1 |"},
    {1503, "Up Up Up Up Up Up Up Up Up Up Mine Return Alt+Y Also Alt+S", names::SysInfo_Comments,
     "Comment='Theirs' WHERE CommentNumber=1", "GROUP_CONCAT(Comment ORDER BY CommentNumber)",
     "WHERE CommentNumber IN (1,2)", "Theirs,Also", "Comments: 1 | Theirs | "},
    {1506, "Down Down Right 9 Return Alt+S", names::SysInfo_GradeValues,
     "Value=3 WHERE LineNumber=5",  // a scale counts as one value
     "GROUP_CONCAT(Value ORDER BY LineNumber)", "WHERE LineNumber IN (2,5)", "0.000,3.000", "Edit Grade Values: 5 |"},
    {1820, "Alt+A ART Tab Arts Return Alt+S", names::CreditRequirements,
     "FileData=REPLACE(FileData,'English','Reading')", "CONCAT(FileData LIKE '%Reading%',FileData LIKE '%Arts%')", "",
     "10", "Edit Subject Areas: EN | Reading"},
    {1821, "Alt+R 30 Tab Alt+S", names::CreditRequirements, "FileData=REPLACE(FileData,'Reading','Writing')",
     "CONCAT(FileData LIKE '%Writing%',FileData LIKE '%30.000%')", "", "10",
     "Edit Graduation Credit Requirements: Writing"},
    {3503, "Alt+G 5 Down 6 Return Alt+S", names::SysInfo_SchoolData, "SchoolGradeData03=9 WHERE LineNumber=8",
     "GROUP_CONCAT(SchoolGradeData03 ORDER BY LineNumber)", "WHERE LineNumber IN (8,9)", "9,6",
     "MARSS Edit School Data: 1 | 9 |"},
    {5401, "Alt+D Mia Alt+B 1000 Alt+S", names::Staff_Licensed, "BaseSalaryNum=7", "CONCAT(BaseSalaryNum)",
     "WHERE StaffMiddleName='Mia'", "7", "Edit Licensed Staff: 7"},
    {9501, "Alt+C Duluth Alt+R Amelia Alt+S", names::Contacts, "Address='Elsewhere'", "CONCAT(Address,City='Duluth')",
     "WHERE FirstName='Amelia'", "Elsewhere0", "Edit Contacts: Elsewhere"},
    {811, "Alt+T Return", names::Lock_Schedule, "IsLocked=2", "CONCAT(IsLocked)", "", "2",
     "Schedule Locking Options: "}};

TEST_F(TwoDesks, ANoKeepsTheirsAndStoresTheRest) {
  for (const Declined& each : declined) {
    const std::string table = SqlName(each.table);
    Visitor::Sights seen;
    Visitor visitor(Visitor::Cancels, &seen);
    visitor.begin(each.typed, [&] {
      TestDatabase_KillConnection(SqlDefaultConnection);
      run("UPDATE " + table + " SET " + each.theirs);
    });
    std::string trail;
    try {
      DoMenuCommand(each.command);
    } catch (const Visitor::Stuck& stuck) { trail = stuck.why; }
    trail += visitor.trail();
    EXPECT_NE(trail.find("Replace those changes with yours?"), trail.npos) << each.command << ": " << trail;
    std::string stored;
    other.rows(e, Fmt("SELECT %s FROM %s %s", each.stored, table.c_str(), each.from), {},
               [&](std::span<const Value> row) { stored = row[0].s; });
    EXPECT_EQ(stored, each.expected) << each.command << ": " << trail;
    const auto isShown = [&](const std::string& line) { return line.starts_with(each.shown); };
    EXPECT_TRUE(std::ranges::any_of(seen, isShown)) << each.command << ": " << testing::PrintToString(seen);
  }
}

TEST_F(TwoDesks, WhenTheStudentShownLastIsGoneTheWindowsOpenWithAnother) {
  const auto set = [&](const std::string& column, int value, int student) {
    run(Fmt("UPDATE %s SET %s=%d WHERE QELRecordNumber=%d", SqlName(names::Students).c_str(), column.c_str(), value,
            student));
  };
  for (const int command : {310, 311, 312, 402, 901, 907, 1803, 3504, 10006, 15901})
    for (const auto& [column, value] : {std::pair{"IsInUse", 0}, {"DbBuildingNumber", 99}}) {
      ASSERT_TRUE(RefreshMemoryList());
      const int shown = EditStudentPosition = StuIndex_BuildForGrade(AllGrades, true).front();
      set(column, value, shown);
      Visitor visitor(Visitor::Cancels);
      visitor.begin();
      DoMenuCommand(command);
      for (const char* words : {"deleted", "moved", "building"})
        EXPECT_EQ(visitor.trail().find(words), std::string::npos) << command << ": " << visitor.trail();
      set("IsInUse", 1, shown);
      set("DbBuildingNumber", LoggedInBuilding(), shown);
    }
}

bool isReadOnly(const Visitor::Sights& seen) {
  return std::ranges::any_of(seen, [](const std::string& line) {
    return line.find("READ-ONLY | ") != line.npos && line.find(" has ") != line.npos;
  });
}

// The last key changes something. It is typed after the other user has left.
struct Left {
  int command;
  const TableName& table;
  const char *typed, *theirs = "";
  SampleDistrict::Place place = SampleDistrict::HighSchool;
};
const Left left[] = {{310, names::Students, "Alt+L X"},
                     {310, names::Students, "Alt+L X", "LockerNumber='9'"},
                     {204, names::CustomFields_TableDescriptions, "Alt+N X"},
                     {205, names::SysInfo_AdminInfo, "Alt+P 8"},
                     {206, names::Privs, "Alt+A"},
                     {601, names::DayNames, "9"},
                     {601, names::DayNames, "9", "DayDate='2017-09-30' WHERE DayNumber=5"},
                     {602, names::SysInfo_SpecialAtt_KA, "Up Up Up Up Up Return Alt+N"},
                     {701, names::SysInfo_Teachers, "X"},
                     {811, names::Lock_Schedule, "Return"},
                     {1001, names::Courses, "Alt+W 5"},
                     {1009, names::Courses, "Space"},
                     {1201, names::SysInfo_StudyData, "5"},
                     {1503, names::SysInfo_Comments, "X"},
                     {1503, names::SysInfo_Comments, "X", "Comment='Theirs' WHERE CommentNumber=1"},
                     {1506, names::SysInfo_GradeValues, "X"},
                     {1820, names::CreditRequirements, "Alt+A"},
                     {1821, names::CreditRequirements, "Alt+R 3", "FileData=REPLACE(FileData,'English','Reading')"},
                     {3503, names::SysInfo_SchoolData, "Alt+G 5"},
                     {3504, names::Students, "Alt+H 5"},
                     {3504, names::Students, "Alt+H 5", "NativeLanguage='012'"},
                     {3904, names::SysInfo_LunchCounts, "Alt+D"},
                     {4903, names::Violations, "X"},
                     {4904, names::Consequences, "X"},
                     {7706, names::GraduationRequirements, "Alt+L Down Down Return"},
                     {15910, names::MealPrices_MealDefs, "Alt+G 3"},
                     {15913, names::MealPrices_PricingGroups, "5"},
                     {21301, names::Prerequisites, "Tab Down Down Down Return"},
                     {15911, names::MealPrices_MealDefs, "5", "", SampleDistrict::District}};

TEST_F(TwoDesks, TheNextKeyTakesWhatOthersHaveLeftOrShowsTheirChanges) {
  for (const Left& each : left) {
    open(each.place);
    EditStudentPosition = StuIndex_BuildForGrade(AllGrades, true).front();
    OtherEditor editor(each.table, &each.table == &names::Students ? EditStudentPosition : AllRecords);
    Visitor::Sights seen;
    Visitor visitor(Visitor::Cancels, &seen);
    visitor.begin(each.typed, [&] {
      if (*each.theirs) editor.change(each.theirs);
      editor.leave();
    });
    std::string trail;
    try {
      DoMenuCommand(each.command);
    } catch (const Visitor::Stuck& stuck) { trail = stuck.why; }
    trail += visitor.trail();
    EXPECT_EQ(trail.find("has it open"), trail.npos) << each.command << ": " << trail;
    EXPECT_EQ(trail.find("Someone else has changed") != trail.npos, *each.theirs != 0) << each.command << ": " << trail;
    EXPECT_FALSE(isReadOnly(seen)) << each.command << ": " << testing::PrintToString(seen);
  }
}

// Commands read their data after the user has chosen what they show.
TEST_F(TwoDesks, WhatIsSavedWhileADialogIsOpenIsOnPaper) {
  static const std::set<int> agreeWithTheirCheck{3601, 3602};  // which is shown before the file is written
  const auto nameAll = [&](const char* name) {
    run("UPDATE " + SqlName(names::Students) + " SET LastName='" + name + "'");
  };
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  std::set<int> visited = agreeWithTheirCheck;
  int late = 0;
  for (const auto& [module, menu] : MenusOfState(Minnesota))
    for (const Command& command : menu->commands) {
      if (!visited.insert(command.id).second || !CommandAllowed(command.id) || command.window) continue;
      nameAll("Oldname");
      Visitor::Sights seen;
      Visitor visitor(Visitor::Exports, &seen);
      bool isChosen = false;
      visitor.begin("Return", [&] {
        constexpr ItemId pagesBelow = 2801;
        isChosen = Dlg_Front()->message.empty() && !Dlg_Front()->Item(pagesBelow);  // otherwise all has been read
        if (isChosen) nameAll("Newname");
      });
      SwitchModuleMenuBar(module);
      try {
        DoMenuCommand(command.id);
      } catch (const Visitor::Stuck& stuck) { isChosen = false; }
      std::string lines;
      for (const std::string& line : visitor.printed()) lines += line + "\n";
      for (const std::string& line : visitor.exported()) lines += line + "\n";
      if (isChosen) EXPECT_EQ(lines.find("Oldname"), lines.npos) << command.id << ": " << visitor.trail() << lines;
      late += lines.find("Newname") != lines.npos;
      QuitFlag = false;
    }
  EXPECT_GT(late, 20);
}

struct TwoDesksInSouthDakota : TwoDesks {
  TwoDesksInSouthDakota() : TwoDesks(SouthDakota) {}
};
TEST_F(TwoDesksInSouthDakota, NeitherOverwritesTheOther) {
  for (const int command : {7907, 7908}) play(command);
}
}  // namespace
