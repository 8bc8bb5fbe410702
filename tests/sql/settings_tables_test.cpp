#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "sql/tables/Sql_Privileges.h"
#include "sql/tables/Sql_Staff.h"
#include "sql/tables/Sql_SysInfo.h"
#include "support/database.h"

namespace {
class SettingsTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  std::int64_t Number(const std::string& query) {
    std::int64_t n = -1;
    EXPECT_EQ(SqlDefaultConnection.rows(e, query, {}, [&](std::span<const Value> v) { n = v[0].i; }), 0) << e.message;
    return n;
  }
  void MakeSpecialDays() {
    for (const TableName* name : AllTableNames())
      if (std::string_view(name->base()).starts_with("SysInfo_SpecialAtt")) TestDatabase_Make({name});
  }
  SqlErrorList e;
};

TEST_F(SettingsTablesTest, KeepsOneRowOfSettings) {
  TestDatabase_Make({&names::SysInfo_AdminInfo});
  AdminInfoRow read;
  read.AdminPassword = "old";
  read.SchoolPeriods = 9;
  ASSERT_EQ(SqlFetchAll_SysInfo_AdminInfo(e, read), 0);
  EXPECT_EQ(read.AdminPassword, "");
  EXPECT_EQ(read.SchoolPeriods, 9);

  Run("ALTER TABLE `000_1718_SysInfo_AdminInfo` MODIFY AdminPassword varchar(10)");
  ASSERT_EQ(SqlWidenColumns_SysInfo_AdminInfo(e), 0) << e.message;
  AdminInfoRow saved{.AdminPassword = std::string(128, '$'), .IsSecurityDisabled = true, .Build = -5, .RegChoice = 0};
  saved.RegFromDate = Date_RecordToSeconds({2018, 3, 1});
  saved.ParentReportCardTerm = 200;
  saved.SMTP_AuthPassword = "it's";
  ASSERT_EQ(SqlWriteAll_SysInfo_AdminInfo(e, saved), 0) << e.message;
  EXPECT_EQ(saved.RegChoice, 1);
  ASSERT_TRUE(SqlUpdateLowBalanceLimit_SysInfo_AdminInfo(-500));
  ASSERT_EQ(SqlUpdateLunchAttFactor_SysInfo_AdminInfo(e, 9350), 0);
  saved.LunchAttFactor = 9350;
  ASSERT_EQ(SqlFetchAll_SysInfo_AdminInfo(e, read), 0);
  EXPECT_EQ(read, saved);

  AdminInfoRow next;
  SqlFault_EachStatement([&] { return SqlWriteAll_SysInfo_AdminInfo(e, next) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchAll_SysInfo_AdminInfo(e, read), 0);
                           EXPECT_EQ(read, saved);
                         });
  std::int32_t limit = 0;
  ASSERT_TRUE(SqlFetchAll_Extra_SysInfo_AdminInfo(limit));
  EXPECT_EQ(limit, -500);
  EXPECT_EQ(Number("SELECT COUNT(*) FROM `000_1718_SysInfo_AdminInfo`"), 1);
}

TEST_F(SettingsTablesTest, CountsTheDaysOfTheCycleByTheirRows) {
  TestDatabase_Make({&names::SysInfo_DaysCycle});
  DaysCycle cycle;
  cycle.DaysInCycle = 5;
  for (std::size_t n = 0; n < 12; ++n) cycle.DayLabels[n] = std::string(1, static_cast<char>('A' + n));
  cycle.DayLabels[1] = "'";
  ASSERT_EQ(SqlWriteAll_SysInfo_DaysCycle(e, cycle), 0) << e.message;
  Run("DELETE FROM `000_1718_SysInfo_DaysCycle` WHERE LineNumber=4");
  Run("INSERT INTO `000_1718_SysInfo_DaysCycle` VALUES (13,'Z'),(0,'Z')");
  DaysCycle read;
  read.DayLabels[3] = "x";
  ASSERT_EQ(SqlFetchAll_SysInfo_DaysCycle(e, read), 0);
  EXPECT_EQ(read.DaysInCycle, 6);
  EXPECT_EQ(read.DayLabels[1], "'");
  EXPECT_EQ(read.DayLabels[3], "x");
  EXPECT_EQ(read.DayLabels[4], "E");
  EXPECT_EQ(read.DayLabels[5], "");
  for (int line = 14; line < 24; ++line) Run(Fmt("INSERT INTO `000_1718_SysInfo_DaysCycle` VALUES (%d,'Z')", line));
  ASSERT_EQ(SqlFetchAll_SysInfo_DaysCycle(e, read), 0);
  EXPECT_EQ(read.DaysInCycle, 12);  // there are no labels for more
}

// Fills a set of numbered rows and reads it back. It must stay as it was when a later save fails anywhere.
template <class V>
void ExpectWholeOrNothing(const TableName& table, int rows, const V& value, Rc (*load)(SqlErrorList&, V&),
                          Rc (*save)(SqlErrorList&, const V&)) {
  SCOPED_TRACE(table.base());
  const auto read = [&] {
    auto v = std::make_unique<V>();
    SqlErrorList e;
    EXPECT_EQ(load(e, *v), 0) << e.message;
    return v;
  };
  SqlErrorList e;
  ASSERT_EQ(save(e, value), 0) << e.message;
  const auto empty = std::make_unique<V>();
  SqlFault_EachStatement([&] { return save(e, *empty) == 0; }, [&](int) { EXPECT_TRUE(*read() == value); });
  EXPECT_TRUE(*read() == *empty);
  std::int64_t count = 0;
  SqlDefaultConnection.rows(e, "SELECT COUNT(*) FROM `" + table.text() + "`", {}, [&](auto v) { count = v[0].i; });
  EXPECT_EQ(count, rows);
}

TEST_F(SettingsTablesTest, ReplacesNumberedRowsWholeOrNotAtAll) {
  TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms, &names::SysInfo_Reasons, &names::SysInfo_Cutoffs,
                     &names::EndingDays, &names::Privs});
  MakeSpecialDays();

  TeacherRoomTables teachers, rooms;
  teachers.TeacherNames[0] = "O'Neil";
  teachers.TeacherLogins[99] = {"oneil", "12345678"};
  teachers.TeacherEmails[7] = "o@example.org";
  teachers.TeacherDemographics[7] = {"Ann", "O'Neil", "12", 4294967295u, 5, 7, 1};
  teachers.TeacherFormerLastNames[7] = "Smith";
  ExpectWholeOrNothing<TeacherRoomTables>(
      names::SysInfo_Teachers, 100, teachers,
      [](SqlErrorList& e, TeacherRoomTables& t) { return SqlLoadAll_SysInfo_Teachers(e, t, 0); },
      SqlWriteAll_SysInfo_Teachers);
  rooms.RoomNames[99] = "Gym";
  rooms.RoomSites[99] = 999;
  ExpectWholeOrNothing<TeacherRoomTables>(
      names::SysInfo_Rooms, 100, rooms,
      [](SqlErrorList& e, TeacherRoomTables& t) { return SqlLoadAll_SysInfo_Rooms(e, t, 0); },
      SqlWriteAll_SysInfo_Rooms);

  ReasonsAndCutoffs reasons, cutoffs;
  reasons.ReasonTexts[99] = "Sick";
  reasons.ReasonValidFlags[0] = true;
  ExpectWholeOrNothing(names::SysInfo_Reasons, 100, reasons, SqlLoadAll_SysInfo_Reasons, SqlWriteAll_SysInfo_Reasons);
  cutoffs.AttendanceCutoffs[12] = {2, 255};
  ExpectWholeOrNothing(names::SysInfo_Cutoffs, 13, cutoffs, SqlLoadAll_SysInfo_Cutoffs, SqlWriteAll_SysInfo_Cutoffs);

  ExpectWholeOrNothing(names::EndingDays, 8, {45, 90, 135, 180, 0, 0, 0, 255}, SqlFetchByLineNumber_EndingDays,
                       SqlWriteAll_EndingDays);

  SpecialDaysGrid days{};
  days[0][0] = 3;
  days[254][18] = 200;
  ExpectWholeOrNothing(names::SysInfo_SpecialAtt_12, 255, days, LoadAll_SysInfo_SpecialAtt, SaveAll_SysInfo_SpecialAtt);

  const auto users = std::make_unique<UserPrivileges>();
  (*users)[0] = {"ann", "$argon2id$", 'U'};
  (*users)[199] = {"bob", "", 'U', true};
  (*users)[199].Rows[0].Attendance = 1;
  (*users)[199].Rows[9].StandardsAndBenchmarks = 3;
  ExpectWholeOrNothing(names::Privs, 0, *users, SqlFetchAll_Privileges, SqlWriteAll_Privileges);
}

TEST_F(SettingsTablesTest, PassesOverNumbersOutOfRange) {
  TestDatabase_Make({&names::SysInfo_Rooms, &names::EndingDays, &names::Privs});
  TeacherRoomTables tables;
  Run("INSERT INTO `000_1718_SysInfo_Rooms` VALUES (-1,'a',1),(100,'b',1),(0,'c',1)");
  ASSERT_EQ(SqlLoadAll_SysInfo_Rooms(e, tables, 0), 0);
  EXPECT_EQ(tables.RoomNames[0], "c");
  for (int n = 1; n < 99; ++n) Run("INSERT INTO `000_1718_SysInfo_Rooms` VALUES (" + std::to_string(n) + ",'d',1)");
  EXPECT_EQ(SqlLoadAll_SysInfo_Rooms(e, tables, 0), -1);
  EXPECT_EQ(e.message, "There are too many records.\n\nTable: 000_1718_SysInfo_Rooms");
  EXPECT_EQ(tables.RoomNames[1], "");

  EndingDayNumbers days{};
  Run("INSERT INTO `000_1718_EndingDays` VALUES (0,5),(9,5),(2,300)");
  ASSERT_EQ(SqlFetchByLineNumber_EndingDays(e, days), 0);
  EXPECT_EQ(days, (EndingDayNumbers{0, 44}));

  const auto users = std::make_unique<UserPrivileges>();
  Run("INSERT INTO `1617_Privs` (RecordNum,Username,Password,IsNotInUse,PrivBldg10_Standards) VALUES (200,'x','',0,1),"
      "(-1,'x','',0,1),(3,'ann','plain',2,300)");
  ASSERT_EQ(SqlFetchAll_Privileges(e, *users), 0);
  EXPECT_EQ(std::ranges::count((*users), 'U', &UserPrivilegeRecord::InUseMark), 1);
  EXPECT_FALSE((*users)[3].IsDisabled);
  EXPECT_EQ((*users)[3].Rows[9].StandardsAndBenchmarks, 44);
  ASSERT_EQ(SqlWriteAll_Privileges(e, *users), 0);
  EXPECT_EQ(Number("SELECT COUNT(*) FROM `1617_Privs` WHERE Password='plain'"), 1)
      << "another program's users keep theirs";
}

TEST_F(SettingsTablesTest, NumbersStaffFromOneInTheTables) {
  TestDatabase_Make({&names::Staff_Assignments});
  const auto& table = StaffAssignmentRec::table();
  ASSERT_EQ(table.insert(e, std::array{StaffAssignmentRec{.Index = 0, .ParentStaffRecNum = 4},
                                       StaffAssignmentRec{.Index = 1, .ParentStaffRecNum = 3}}),
            0)
      << e.message;
  EXPECT_EQ(Number("SELECT ParentStaffRecNum FROM `1718_Staff_Assignments` WHERE RecordNum=1"), 5);
  Run("UPDATE `1718_Staff_Assignments` SET TeachingMode='TX'");
  StaffAssignmentRec read;
  ASSERT_EQ(table.one(e, {.where = StaffAssignmentRec::of(4)}, read), 0);
  EXPECT_EQ(read, (StaffAssignmentRec{.Index = 0, .ParentStaffRecNum = 4, .TeachingMode = "T"}));
  EXPECT_LT(table.insert(e, read), 0);
  EXPECT_EQ(SqlStateToErrorCode(e), 4);
}

TEST_F(SettingsTablesTest, RemembersTheRestrictionOfSubmissions) {
  TestDatabase_Make({&names::SysInfo_RestrictCAESubmissionDate});
  bool restricted = true;
  EXPECT_EQ(SqlGet_SysInfo_RestrictCAESubDate(e, restricted), 100);
  EXPECT_TRUE(restricted);
  for (const bool value : {false, true}) {
    ASSERT_EQ(SqlSet_SysInfo_RestrictCAESubDate(e, value), 0);
    ASSERT_EQ(SqlGet_SysInfo_RestrictCAESubDate(e, restricted), 0);
    EXPECT_EQ(restricted, value);
  }
}

TEST_F(SettingsTablesTest, SchoolDataHaveARowForEachGrade) {
  TestDatabase_Make({&names::SysInfo_SchoolData});
  SchoolDataRecord data, read;
  data.YearCapture = 175;
  data.MaxGpa = 4.33F;
  data.IsOptionalChecked[17] = true;
  data.Lines[0].KindergartenIndicator = 'B';
  data.Lines[18] = {.SchoolGradeData03 = 170, .BuildingNumber = 30, .TitleOne = 'A'};
  ASSERT_EQ(SqlWriteAll_SysInfo_SchoolData(e, data), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteAll_SysInfo_SchoolData(e, {}) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlLoadAll_SysInfo_SchoolData(e, read), 0) << e.message;
                           EXPECT_EQ(read, data);
                         });
  EXPECT_EQ(Number("SELECT SUM(GradeLevel*(KindergartenIndicator='0')) FROM `000_1718_SysInfo_SchoolData`"), 105);
}
}  // namespace
