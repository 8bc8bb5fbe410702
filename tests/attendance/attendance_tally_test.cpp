#include "attendance/attendance_tally.h"

#include <gtest/gtest.h>

#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "support/database.h"
#include "support/district.h"

namespace {
constexpr int mathGrade = 11, column = mathGrade + 6;

class AttendanceTallyTest : public testing::Test {
 protected:
  void TearDown() override { MemList_Set({}); }
  static StudentSummaryRecord student(std::uint8_t grade = mathGrade) {
    StudentSummaryRecord s;
    s.IsInUse = s.IsMember = true, s.DbBuildingNumber = 5, s.Grade = grade;
    return s;
  }
  void special(std::size_t dayNumber, SpecialDayCode code) {
    AdminInfoOfBuilding(1)->SpecialDaysGrid[dayNumber - 1][column] = code;
  }
  AttendanceTally tally(const TallyOptions& options = {}) {
    return {options, [this](int n) { return &records[static_cast<std::size_t>(n)]; }};
  }
  TestDistrict school;
  std::array<AttendanceRec, 20> records{};
};

TEST_F(AttendanceTallyTest, CountsHalfDays) {
  struct Case {
    std::uint8_t code;
    double nonmember, excused, unexcused, tardyExc, tardyUnx, present;
  };
  for (const Case& c : {Case{0x00, 0, 0, 0, 0, 0, 1},
                        {0x01, 0, 0, 0, 0, 0, 1},
                        {0x1E, 0, 0, 1, 0, 0, 0},
                        {0x04, 0, 0.5, 0, 0, 0, 0.5},
                        {0x48, 0, 0, 0, 0, 1, 1},
                        {0x78, 0, 0, 0, 0, 2, 1},
                        {0x2C, 0, 0, 0.5, 1, 0, 0.5},
                        {0x81, 1, 0, 0, 0, 0, 0}}) {
    AttendanceRec r;
    r.AttendanceValue[254] = c.code;
    const AttendanceTotals t = AccumulateAttendanceTotals(r, {254, 300});
    EXPECT_EQ(
        (std::array{t[TotalOf::Nonmember], t[TotalOf::DaysAbsentExc], t[TotalOf::DaysAbsentUnx], t[TotalOf::TardiesExc],
                    t[TotalOf::TardiesUnx], (t[TotalOf::PresentAm] + t[TotalOf::PresentPm]) / 2}),
        (std::array{c.nonmember, c.excused, c.unexcused, c.tardyExc, c.tardyUnx, c.present}))
        << int(c.code);
  }
  AttendanceRec r;
  r.AttendanceValue[3] = 0x2C;
  EXPECT_EQ(halfMarks(AccumulateAttendanceTotals(r, {3, 3})), (std::array<std::uint8_t, 4>{0, 1, 2, 0}));
}

// One day, as the office counts it and as states do.
TEST_F(AttendanceTallyTest, LeavesOutTimeWithoutSchool) {
  MemList_Put(1, student());
  struct Case {
    SpecialDayCode special;
    std::uint8_t code;
    double nonmember, absent, present;
    double member, presentForState;
    int unexcused;
  };
  for (const Case& c : {Case{NoSchool, 0x1E, 0, 0, 0, 0, 0, 0},
                        {NoSchool, 0x80, 0, 0, 0, 0, 0, 0},
                        {NoMorning, 0x06, 0, 0.5, 0, 1, 0, 0},
                        {NoMorning, 0x12, 0, 0.5, 0, 1, 0, 1},
                        {NoMorning, 0x16, 0, 0.5, 0, 1, 0, 1},
                        {NoMorning, 0x0C, 0, 0, 0.5, 1, 1, 0},
                        {NoAfternoon, 0x0E, 0, 0.5, 0, 1, 0, 1},
                        {NoAfternoon, 0x16, 0, 0.5, 0, 1, 0, 0},
                        {NoMorning, 0x00, 0, 0, 0.5, 1, 1, 0},
                        {NoMorning, 0x80, 0.5, 0, 0, 0, 0, 0},
                        {NoMorning, 0x81, 0.5, 0, 0, 0, 0, 0},
                        {NoAfternoon, 0x0C, 0, 0.5, 0, 1, 0, 1},
                        {NoAfternoon, 0x40, 0, 0, 0.5, 1, 1, 0}}) {
    SCOPED_TRACE(c.special * 1000 + c.code);
    special(8, c.special);
    records[1].AttendanceValue[7] = c.code;
    const TallyRow t = tally({.days = {7, 7}}).student(1)->values;
    EXPECT_EQ((std::array{t[TallyOf::NonmemberDays], t[TallyOf::DaysAbsent], t[TallyOf::DaysPresent]}),
              (std::array{c.nonmember, c.absent, c.present}));
    const MembershipDays days = ComputeReportAttendanceDays(records[1], 1, column, {7, 7});
    EXPECT_EQ((std::tuple(days.member, days.present, days.absentUnexcused)),
              (std::tuple(c.member, c.presentForState, c.unexcused)));
  }
}

TEST_F(AttendanceTallyTest, CountsAHalfDayOfAKindergartnerAsTheStateWants) {
  records[1].AttendanceValue = {0x02, 0x04, 0x80, 0x1E};
  special(6, NoSchool);
  const auto days = [&](HalfAbsence halves) {
    const MembershipDays d = CountMembership(records[1], 1, column, {0, 9}, halves);
    return std::pair(d.member, d.present);
  };
  EXPECT_EQ(days(HalfAbsence::Half), std::pair(8.0, 6.0));
  EXPECT_EQ(days(HalfAbsence::Whole), std::pair(8.0, 5.0));
}

TEST_F(AttendanceTallyTest, AddsUpTheStudentsWhoCount) {
  MemList_Put(1, student());
  MemList_Put(2, student(0));
  StudentSummaryRecord s = student(0);
  s.KindergartenGroup = 5, s.Race = 4, s.County = 7;
  MemList_Put(3, s);
  MemList_Put(4, student(98));
  s = student();
  s.IsLeftOutOfAttendance = true;
  MemList_Put(5, s);
  s = student();
  s.DbBuildingNumber = 12;
  MemList_Put(6, s);
  records.fill({.AttendanceValue = {0x06, 0x40}});
  records[3].AttCodes = {205, 104};
  records[1].AttCodes = {104};
  records[1].LastLocation = 9;

  const GradeTally all = tally({.days = {0, 9}}).all();
  for (const int row : {4, 6, column})
    EXPECT_EQ(all[static_cast<std::size_t>(row)], (TallyRow{0, 1, 0, 1, 1, 0, 1, 9})) << row;
  EXPECT_EQ(all[19], (TallyRow{0, 3, 0, 3, 3, 0, 3, 27}));
  EXPECT_EQ(tally().student(3)->lastLocation, 5);
  EXPECT_EQ(tally().student(1)->lastLocation, 9);
  EXPECT_EQ(tally().student(1, DayRange{1, 2})->values[TallyOf::DaysPresent], 2);
  for (const int nobody : {0, 4, 5, 6, 99}) EXPECT_FALSE(tally().student(nobody)) << nobody;

  EXPECT_TRUE(tally({.ethnicChoice = 5}).student(3));
  EXPECT_TRUE(tally({.ethnicChoice = 6}).student(1));
  EXPECT_FALSE(tally({.ethnicChoice = 5}).student(1));
  const CodeRanges county{{7, 8}, {0, 9}, {0, 9}};
  EXPECT_TRUE(tally({.codes = county}).student(3));
  EXPECT_FALSE(tally({.codes = county}).student(1));
}

TEST_F(AttendanceTallyTest, TakesWhatARunHasRead) {
  TestDatabase_Open();
  TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation});
  StudentSummaryRecord s = student();
  s.StuRefNum = 7;
  MemList_Put(1, s);
  SqlErrorList e;
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 7, {.AttendanceValue = {0x06, 0x40}}), 0) << e.message;
  const auto run = StudentRun::load(Rows::Attendance), without = StudentRun::load(0);
  ASSERT_TRUE(run && without);
  const TallyOptions days{.days = {0, 9}};
  const TallyRow expected{0, 1, 0, 1, 1, 0, 1, 9};
  EXPECT_EQ(AttendanceTally::load(days, &*without)->student(1)->values, expected);
  TestDatabase_Make({&names::Attendance});
  EXPECT_EQ(AttendanceTally::load(days, &*run)->student(1)->values, expected);
}
}  // namespace
