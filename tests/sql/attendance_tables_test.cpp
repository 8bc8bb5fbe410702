#include <gtest/gtest.h>

#include "sql/other_tables.h"
#include "sql/tables/Sql_Attendance.h"
#include "support/database.h"

namespace {
std::int64_t Count(const TableName& table, const std::string& where = "1=1") {
  SqlErrorList e;
  std::int64_t rows = -1;
  SqlDefaultConnection.rows(e, "SELECT COUNT(*) FROM `" + table.text() + "` WHERE " + where, {},
                            [&](std::span<const Value> v) { rows = v[0].i; });
  return rows;
}

class AttendanceTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::PeriodAttendance,
                       &names::TeacherAttendanceCounts, &names::DayNames});
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  AttendanceRec Read(std::uint32_t stuRefNum, std::int16_t lock = 0) {
    AttendanceRec record{.AttCodes = {9}, .AttendanceValue = {9}, .LastLocation = 9};
    EXPECT_EQ(SqlFetchOneStudentAttendance(e, record, lock, stuRefNum), 0) << e.message;
    return record;
  }
  SqlErrorList e;
};

const AttendanceRec sick = [] {
  AttendanceRec r{.LastLocation = 200};
  r.AttCodes[0] = 214;
  r.AttCodes[4] = 104;
  r.AttCodes[19] = 255;
  r.AttendanceValue[0] = 0x80;
  r.AttendanceValue[254] = 0x1E;
  return r;
}();

TEST_F(AttendanceTablesTest, KeepsAStudentsYearWholeWhateverFails) {
  constexpr std::uint32_t ann = 4'000'000'000, bob = 7;
  ASSERT_EQ(SqlWriteStudent_Attendance(e, bob, sick), 0) << e.message;
  ASSERT_EQ(SqlWriteStudent_Attendance(e, ann, sick), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteStudent_Attendance(e, ann, {}) == 0; },
                         [&](int) { EXPECT_EQ(Read(ann), sick); });
  EXPECT_EQ(Read(ann), AttendanceRec{});
  EXPECT_EQ(Read(bob), sick);
  EXPECT_EQ(Count(names::Attendance), 2 * 255);
  EXPECT_EQ(Count(names::AttCodes), 3);
  EXPECT_EQ(Count(names::AttLastLocation), 1);
  EXPECT_EQ(SqlWriteStudent_Attendance(e, 0, sick), -1);
  EXPECT_EQ(e.message, "Unable to save record.");
}

TEST_F(AttendanceTablesTest, WritesManyStudentsTogether) {
  ASSERT_EQ(SqlWriteStudents_Attendance(e, {{1, sick}, {2, sick}, {3, sick}}), 0) << e.message;
  AttendanceRec well;
  well.AttendanceValue[5] = 0x06;
  SqlFault_EachStatement(
      [&] {
        return SqlWriteStudents_Attendance(e, {{1, well}, {2, {}}}) == 0;
      },
      [&](int) { EXPECT_TRUE(Read(1) == sick && Read(2) == sick); });
  EXPECT_TRUE(Read(1) == well && Read(2) == AttendanceRec{} && Read(3) == sick);
  EXPECT_EQ(SqlWriteStudents_Attendance(e, {{1, sick}, {0, sick}}), -1);
  EXPECT_EQ(Read(1), well);
}

TEST_F(AttendanceTablesTest, PassesOverWhatHasNoPlace) {
  Run("INSERT INTO `1718_Attendance` VALUES (1,0,6),(1,256,6),(1,3,262)");
  Run("INSERT INTO `1718_AttCodes` VALUES (1,0,6),(1,21,6)");
  AttendanceRec third;
  third.AttendanceValue[2] = 6;  // 262, and only the low byte counts
  EXPECT_EQ(Read(1), third);
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 2, sick), 0);
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 3, sick), 0);
  AttendanceRec first, second;
  ASSERT_EQ(LoadFileIntoMem_Attendance(
                e, [&](std::uint32_t ref) { return ref == 1   ? &first
                                                   : ref == 2 ? &second
                                                              : nullptr; }),
            0);
  EXPECT_EQ(first, third);
  EXPECT_EQ(second, sick);
}

TEST_F(AttendanceTablesTest, ReadsABuildingOrTheDistrict) {
  TestDatabase_Make({&names::Students});
  Run("INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum,DbBuildingNumber) VALUES (1,1,5),(2,2,6)");
  for (const std::uint32_t student : {1, 2}) ASSERT_EQ(SqlWriteStudent_Attendance(e, student, sick), 0);
  for (const std::int32_t building : {0, 5}) {
    std::map<std::uint32_t, AttendanceRec> read;
    ASSERT_EQ(LoadFileIntoMem_Attendance(
                  e, [&](std::uint32_t student) { return &read[student]; }, building),
              0);
    EXPECT_EQ(read[1], sick);
    EXPECT_EQ(read.size(), building ? 1u : 2u);
  }
}

TEST_F(AttendanceTablesTest, LockedReadHoldsEveryDayOfOneStudent) {
  Run("INSERT INTO `1718_Attendance` VALUES (1,10,6),(1,20,0),(2,1,6)");
  EXPECT_EQ(Read(1).AttendanceValue[9], 6);
  EXPECT_EQ(Count(names::Attendance), 3);
  AllOrNothing locking;
  EXPECT_EQ(Read(1, 1).AttendanceValue[9], 6);
  EXPECT_EQ(Count(names::Attendance, "StuRefNum=1"), 255);

  Connection other;
  TestDatabase_Open(other);
  other.setLockWait(e, 0);
  EXPECT_EQ(other.run(e, "UPDATE `1718_Attendance` SET AttendanceValue=1 WHERE StuRefNum=2"), 0);
  EXPECT_LT(other.run(e, "UPDATE `1718_Attendance` SET AttendanceValue=1 WHERE StuRefNum=1 AND DayNumber=200"), 0);
  EXPECT_EQ(SqlStateToErrorCode(e), 1);
  EXPECT_EQ(locking.commit(e), 0);
}

TEST_F(AttendanceTablesTest, LeavesAStatusChangeThatAnotherOfficeMadeMeanwhile) {
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 2, sick), 0);
  Connection other;
  TestDatabase_Open(other);
  AllOrNothing locking;
  Read(1, 1);
  ASSERT_EQ(other.run(e, "INSERT INTO `1718_AttCodes` VALUES (2,6,105)"), 0);
  AttendanceRec second = Read(2, 1);
  second.AttendanceValue[9] = 6;
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 2, second), 0) << e.message;
  ASSERT_EQ(locking.commit(e), 0);
  EXPECT_EQ(Read(2).AttCodes[5], 105);
  EXPECT_EQ(Read(2).AttendanceValue[9], 6);
}

TEST_F(AttendanceTablesTest, ReplacesADayOfPeriodsWithoutLosingAnybody) {
  std::vector<PeriodAttendanceRow> day, read;
  for (std::uint32_t ref = 1; ref <= 700; ++ref)
    day.push_back({.DayNum = 5, .StuRefNum = ref, .Attend = {0xE0, 0}, .Reason = {3, 4}});
  ASSERT_EQ(SqlWriteDay_PeriodAttendance(e, 4, day), 0) << e.message;
  ASSERT_EQ(SqlWriteDay_PeriodAttendance(e, 5, day), 0) << e.message;
  for (auto& row : day) row.Reason[1] = 0;  // no mark, no reason
  SqlFault_EachStatement([&] { return SqlWriteDay_PeriodAttendance(e, 4, {}) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchByDayNum_PeriodAttendance(e, read, 5, 0), 0);
                           EXPECT_EQ(read, day);
                         });
  ASSERT_EQ(SqlFetchByDayNum_PeriodAttendance(e, read, 5, 0), 0);
  EXPECT_TRUE(read.empty());
  EXPECT_EQ(Count(names::PeriodAttendance, "DayNum=5"), 1);  // there is always a row to lock
  ASSERT_EQ(SqlFetchAll_PeriodAttendance(e, read), 0);
  EXPECT_EQ(read.size(), 700u);
}

TEST_F(AttendanceTablesTest, HoldsADayWithoutPeriodMarks) {
  std::vector<PeriodAttendanceRow> rows;
  AllOrNothing locking;
  for (int twice = 0; twice < 2; ++twice) {
    ASSERT_EQ(SqlFetchByDayNum_PeriodAttendance(e, rows, 9, 1), 0) << e.message;
    EXPECT_TRUE(rows.empty());
    EXPECT_EQ(Count(names::PeriodAttendance), 1);
  }
  EXPECT_EQ(locking.commit(e), 0);
}

TEST_F(AttendanceTablesTest, FindsTheDaysOnWhichAStudentIsMarked) {
  const auto row = [](std::int16_t day, std::uint32_t ref, std::size_t period) {
    PeriodAttendanceRow r{.DayNum = day, .StuRefNum = ref};
    if (period) r.Attend[period - 1] = 0x80;
    return r;
  };
  for (const auto& r : {row(200, 1, 10), row(3, 1, 1), row(4, 1, 0), row(5, 2, 1)})
    ASSERT_EQ(SqlWriteDay_PeriodAttendance(e, static_cast<std::int16_t>(r.DayNum - 1), std::span(&r, 1)), 0)
        << e.message;
  std::vector<std::int16_t> days;
  ASSERT_EQ(SqlFetchMarkedDays_PeriodAttendance(e, days, 1), 0) << e.message;
  EXPECT_EQ(days, (std::vector<std::int16_t>{3, 200}));
}

TEST_F(AttendanceTablesTest, KeepsWhatATeacherReported) {
  TeacherLunchCountRec sent;
  sent.Periods = {'A', 0, 'P'};
  const auto write = [&](std::int32_t teacher) { return SqlInsert_TeacherAttendanceCounts(e, 5, teacher, sent) == 0; };
  ASSERT_TRUE(write(12) && write(13)) << e.message;
  EXPECT_EQ(Count(names::TeacherAttendanceCounts), 18);
  sent.Periods = {0, 'A', 0, 0, 0, 0, 0, 0, 0, 'A'};
  SqlFault_EachStatement(
      [&] { return write(12); },
      [&](int) { EXPECT_EQ(Count(names::TeacherAttendanceCounts, "TeacherNum=12 AND Value<>''"), 2); });
  Run("INSERT INTO `000_1718_TeacherAttendanceCounts` VALUES (5,12,-1,'A'),(5,12,10,'A')");
  TeacherLunchCountsOfDay read;
  ASSERT_EQ(SqlFetchByDayNumber_TeacherAttendanceCounts(e, 5, read), 0);
  EXPECT_EQ(read[12], sent);
  EXPECT_EQ(Count(names::TeacherAttendanceCounts, "TeacherNum=13"), 9);
}

TEST_F(AttendanceTablesTest, ReplacesTheCalendarAndReleasesIt) {
  DayNames days, read;
  days[0] = Date_RecordToSeconds({2017, 9, 5});
  days[179] = Date_RecordToSeconds({2018, 6, 1});
  ASSERT_EQ(SqlWriteAll_DayNames(e, days), 0) << e.message;
  SqlFault_EachStatement([&] { return SqlWriteAll_DayNames(e, {}) == 0; },
                         [&](int) {
                           EXPECT_FALSE(SqlDefaultConnection.inTransaction);
                           ASSERT_EQ(SqlFetchAll_DayNames(e, read), 0);
                           EXPECT_EQ(read[179], days[179]);
                         });
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  Run("DELETE FROM `1718_DayNames` WHERE DayNumber=255");
  Run("INSERT INTO `1718_DayNames` VALUES (256,'2018-06-01')");
  ASSERT_EQ(SqlFetchAll_DayNames(e, read), 0);
  EXPECT_EQ(read[0], 0u);
  EXPECT_EQ(read[254], std::nullopt);
}

TEST_F(AttendanceTablesTest, ReadsAnotherYearOverAnotherConnection) {
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 1, sick), 0);
  TestDatabase_Open(SqlSecondConnection);
  {
    const OtherTables lastYear(2016, 3, SqlSecondConnection);
    EXPECT_EQ(names::PeriodAttendance.text(), "003_1617_PeriodAttendance");
    TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation});
    SqlDefaultConnection.close();
    EXPECT_EQ(Read(1), AttendanceRec{});
  }
  TestDatabase_Open();
  EXPECT_EQ(Read(1), sick);
  SqlSecondConnection.close();
}
}  // namespace
