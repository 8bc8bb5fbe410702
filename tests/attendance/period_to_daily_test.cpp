#include "attendance/period_to_daily.h"

#include <gtest/gtest.h>

#include "session/admin_info.h"
#include "session/student_index.h"
#include "support/district.h"

namespace {
// A mark for each period: a absent, t tardy; upper case: unexcused; x absent, y tardy for a reason that doesn't count.
struct Case {
  int district;
  std::uint8_t grade;
  AttendanceCutoff cutoff;
  const char* marks;  // one for each period of the school
  int code;
  int day = 2;  // a Monday
};

class PeriodToDailyTest : public testing::Test {
 protected:
  void SetUp() override {
    CurrentAdminInfo->ReasonValidFlags[1] = true;
    DayNames days;
    for (Seconds1904 n = 0; n < 7; ++n) days[n] = Date_RecordToSeconds({2018, 2, 4}) + n * 86'400;  // from a Sunday
    calendar = SchoolCalendar(days);
  }
  void TearDown() override {
    DistrictNumber = 0;
    LastPeriodNumber = 7;
    MemList_Set({});
  }
  int convert(const Case& c) {
    DistrictNumber = c.district;
    CurrentAdminInfo->AttendanceCutoffs.fill(c.cutoff);
    StudentSummaryRecord s;
    s.IsInUse = true, s.StuRefNum = 9, s.DbBuildingNumber = 5, s.Grade = c.grade;
    MemList_Put(1, s);
    PeriodAttendanceRow row{.StuRefNum = 9};
    const std::string_view marks = c.marks;
    LastPeriodNumber = static_cast<std::int16_t>(marks.size() - 1);
    row.Attend.fill(0xC0);  // periods after the last one do not count
    row.Reason.fill(1);
    for (std::size_t n = 0; n < marks.size(); ++n) {
      const char mark = marks[n];
      row.Attend[n] = mark == '.' ? 0x40 : std::string_view("Aax").find(mark) != std::string_view::npos ? 0xC0 : 0x80;
      if (std::islower(mark)) row.Attend[n] |= 0x20;
      if (mark == 'x' || mark == 'y') row.Reason[n] = 2;
    }
    AttendanceRec record;
    record.AttendanceValue.fill(0x60);
    EXPECT_TRUE(ConvertPeriodToDailyAttendance(row, c.day - 1, record, calendar));
    return record.AttendanceValue[static_cast<std::size_t>(c.day - 1)];
  }
  TestDistrict school;
  SchoolCalendar calendar{DayNames{}};
};

TEST_F(PeriodToDailyTest, FollowsTheCutoffsOfTheGrade) {
  for (const Case& c : {Case{1, 5, {1, 3}, "t.....A.", 0x52},
                        {1, 5, {2, 3}, "...aa...", 0x04},
                        {1, 5, {2, 3}, ".Aa.....", 0x04},  // excused, as the last absence is
                        {1, 5, {2, 3}, ".aA.....", 0x0C},
                        {1, 5, {1, 3}, "....a...", 0x04},
                        {1, 5, {1, 3}, "...a...", 0x04},
                        {1, 5, {1, 3}, "....a..", 0x02},
                        {1, 5, {3, 4}, ".aa.....", 0x00},
                        {1, 5, {2, 4}, "xx.x....", 0x00},
                        {1, 5, {2, 4}, ".tT..Tt.", 0x70},
                        {1, 12, {2, 4}, "aaaA", 0x1E},
                        {1, 0, {0, 0}, "t.......", 0x06}})
    EXPECT_EQ(convert(c), c.code) << c.marks;
}

TEST_F(PeriodToDailyTest, FollowsTheRulesOfDistricts) {
  constexpr AttendanceCutoff one{1, 3}, three{3, 4};
  for (const Case& c :
       {Case{1916, 5, three, ".aa.....", 0x06}, {1916, 5, three, "......a.", 0x00},
        {1730, 5, one, ".TT.....", 0x48},       {1730, 5, one, "..T.....", 0x00},
        {1026, 5, one, ".T......", 0x00},       {1026, 5, one, ".T......a", 0x04},
        {2370, 5, one, "....a...", 0x02},       {2370, 5, one, "....t...", 0x20},
        {2102, 5, one, "a.t.....", 0x24},       {2102, 5, one, "ta......", 0x42},
        {2104, 5, one, "a.t.....", 0x02},       {1167, 5, one, ".at.....", 0x24},
        {2357, 6, {9, 9}, "..a.....", 0x02},    {2357, 6, {9, 9}, "t.aa....", 0x06},
        {2357, 7, {9, 9}, "t.aa....", 0x40},    {1744, 5, one, "aaa.....", 0x04},
        {1744, 5, one, "aaa.....", 0x06, 3},    {1744, 5, one, "aaa.....", 0x04, 100},  // a day without a date
        {1237, 5, one, "aa...t..", 0x20},       {1237, 5, one, "aa...t..", 0x24, 5},
        {1237, 5, one, "aaaa....", 0x06, 4},    {1037, 5, one, "yt...y..", 0x40},
        {1037, 5, one, "....aaAA", 0x0C},       {1496, 5, three, ".....TaA", 0x3C},
        {1496, 5, three, ".....Taa", 0x34},     {1496, 5, three, "aa......", 0x00},
        {1496, 5, three, "..aa..aa", 0x06},     {1470, 9, three, ".aa.....", 0x04},
        {1470, 8, three, ".aa.....", 0x00},     {1001, 5, one, ".axa....", 0x00},
        {1001, 5, one, ".Aaatttt", 0x2C},       {1001, 5, one, "....T...", 0x30},
        {1001, 10, one, "....T...", 0x48},      {1720, 5, one, "....aaaa", 0x02},
        {1720, 10, one, ".aaa.aaa", 0x02},      {1036, 5, one, "t.t..taa", 0x20},
        {1441, 5, one, ".aaaa...T", 0x34}})
    EXPECT_EQ(convert(c), c.code) << c.district << " " << c.marks << " " << c.day;
}

TEST_F(PeriodToDailyTest, LeavesStudentsOfOtherBuildingsAlone) {
  StudentSummaryRecord s;
  s.IsInUse = true, s.StuRefNum = 9, s.DbBuildingNumber = 12;
  MemList_Put(1, s);
  AttendanceRec record{.AttendanceValue = {0x06}};
  for (const std::uint32_t student : {9u, 10u})
    EXPECT_FALSE(ConvertPeriodToDailyAttendance({.StuRefNum = student}, 0, record, calendar));
  EXPECT_EQ(record.AttendanceValue[0], 0x06);
}
}  // namespace
