#include "students/records/attendance_record.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "session/student_index.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
TEST(DayCodes, ComposeAndRead) {
  struct Case {
    Halves marks;
    std::uint8_t code;
  };
  for (const Case& c : {Case{{Pres, Pres}, 0},
                        {{AbsE, AbsE}, 0x06},
                        {{AbsU, AbsU}, 0x1E},
                        {{TdyE, TdyE}, 0x60},
                        {{TdyU, TdyU}, 0x78},
                        {{TdyU, AbsE}, 0x4A},
                        {{AbsU, TdyE}, 0x2C},
                        {{Nonm, Nonm}, 0x80}}) {
    EXPECT_EQ(ComposeAttDayCode(c.marks), c.code);
    EXPECT_EQ(halvesOf(c.code), c.marks) << int(c.code);
  }
  EXPECT_EQ(ComposeAttDayCode({Nonm, AbsE}), 0x02);
  EXPECT_EQ(ComposeAttDayCode({Pres, AbsE}, 0xFF), 0x03);
  EXPECT_EQ(halvesOf(0x9E), (Halves{Nonm, Nonm}));
  EXPECT_EQ(halvesOf(0x4C), (Halves{AbsU, Pres}));  // absent and tardy
  EXPECT_EQ(halvesOf(0x19), (Halves{Pres, Pres}));  // unexcused, but from what?
}

AttendanceRec enrolled(std::initializer_list<DayRange> dayNumbers, std::initializer_list<std::uint8_t> codes) {
  AttendanceRec r;
  r.AttendanceValue.fill(NonmemberDay);
  for (const auto& [first, last] : dayNumbers) std::fill_n(r.AttendanceValue.begin() + first - 1, last - first + 1, 0);
  std::ranges::copy(codes, r.AttCodes.begin());
  return r;
}

TEST(Enrollment, GivesEachChangeItsDayAndCode) {
  using Changes = std::vector<EnrollmentStatusChange>;
  EXPECT_EQ(statusChanges(enrolled({{10, 255}}, {214})), (Changes{{10, true, 14}}));
  const AttendanceRec autumn = enrolled({{10, 50}}, {203, 104, 205});
  EXPECT_EQ(statusChanges(autumn), (Changes{{10, true, 3}, {50, false, 4}}));
  EXPECT_EQ(statusChanges(autumn, true).back(), (EnrollmentStatusChange{1, true, 5}));
  EXPECT_EQ(statusChanges({}, true), Changes{});

  AttendanceRec restless;
  restless.AttCodes.fill(201);
  for (std::size_t day = 1; day < 23; day += 2) restless.AttendanceValue[day] = NonmemberDay;
  const Changes changes = statusChanges(restless, true);
  ASSERT_EQ(changes.size(), 22u);
  EXPECT_EQ(changes[19].code, 1);
  EXPECT_EQ(changes[20].code, 0);
}

TEST(Enrollment, PassesOverTheCodesOfAWithdrawalThatWasUndone) {
  struct Case {
    std::vector<DayRange> days;
    std::vector<std::uint8_t> codes;
    std::vector<EnrollmentStatusChange> changes;
    int lastCode;
  };
  for (const Case& c : {Case{{{1, 120}}, {104, 224, 108}, {{120, false, 8}}, 8},
                        {{{10, 255}}, {203, 104, 224}, {{10, true, 3}}, 3},
                        {{{1, 70}}, {104, 108}, {{70, false, 8}}, 8},  // a reason that was corrected
                        {{{1, 70}, {90, 255}}, {205, 104, 224}, {{70, false, 4}, {90, true, 24}, {1, true, 5}}, 24},
                        {{{1, 255}}, {104, 224}, {}, 0}}) {
    AttendanceRec record = enrolled({}, {});
    for (const auto& [first, last] : c.days)
      std::fill_n(record.AttendanceValue.begin() + first - 1, last - first + 1, 0);
    std::ranges::copy(c.codes, record.AttCodes.begin());
    EXPECT_EQ(statusChanges(record, true), c.changes);
    EXPECT_EQ(GetLastMembershipDay(record).code, c.lastCode);
  }
  const AttendanceRec back = enrolled({{1, 70}, {90, 120}}, {104, 224, 108});
  EXPECT_EQ(WithdrawalCodeOn(back, 70), 4);  // in a file as of day 80
  EXPECT_EQ(WithdrawalCodeOn(back, 120), 8);
}

TEST(Enrollment, KnowsItsSpansAndItsLastDay) {
  const AttendanceRec r = enrolled({{3, 9}, {20, 50}}, {203, 104, 224, 107});
  EXPECT_EQ(FindEnrollmentSpans(r, {0, 254}), (std::vector<DayRange>{{2, 8}, {19, 49}}));
  EXPECT_EQ(FindEnrollmentSpans(r, {5, 25}), (std::vector<DayRange>{{5, 8}, {19, 25}}));
  EXPECT_TRUE(FindEnrollmentSpans(r, {60, 400}).empty());
  const auto last = [](const AttendanceRec& record) {
    const LastMembership found = GetLastMembershipDay(record);
    return std::pair(found.day, found.code);
  };
  EXPECT_EQ(last(r), std::pair(50, 7));
  EXPECT_EQ(last({}), std::pair(255, 0));
  EXPECT_EQ(last(enrolled({}, {201})), std::pair(0, 0));
}

TEST(FifteenDays, CountWholeDaysOfAbsenceOnly) {
  AttendanceRec r;
  for (std::size_t day = 0; day < 20; ++day) r.AttendanceValue[day] = day % 2 ? 0x06 : 0x1E;
  EXPECT_FALSE(FifteenDayAbsenceMark(r, 14));
  EXPECT_TRUE(FifteenDayAbsenceMark(r, 15) && FifteenDayAbsenceMark(r, 20));
  EXPECT_FALSE(FifteenDayAbsenceMark(r, 21) || FifteenDayAbsenceMark(r, 0) || FifteenDayAbsenceMark(r, 300));
  r.AttendanceValue[14] = 0x07;
  EXPECT_TRUE(FifteenDayAbsenceMark(r, 15));
  for (const std::uint8_t other : {0x02, 0x46, 0x80, 0x07}) {
    r.AttendanceValue[7] = other;
    EXPECT_FALSE(FifteenDayAbsenceMark(r, 15)) << int(other);
  }
}

class AttendanceRecordTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Attendance, &names::AttCodes, &names::AttLastLocation});
    for (const int number : {1, 2}) {
      StudentSummaryRecord s;
      s.StuRefNum = 700u + static_cast<std::uint32_t>(number);
      s.IsInUse = true;
      MemList_Put(number, s);
    }
  }
  void TearDown() override { MemList_Set({}); }
  SqlErrorList e;
};

TEST_F(AttendanceRecordTest, OneUserChangesAStudentTheOtherReads) {
  const AttendanceRec before = enrolled({{1, 50}}, {104});
  ASSERT_TRUE(WriteAttendanceRecord(1, before) && WriteAttendanceRecord(2, {}));
  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE `1718_Attendance` SET AttendanceValue=6 WHERE StuRefNum=701"), 0);
  SqlDefaultConnection.setLockWait(e, 0);
  AttendanceRec read;
  std::optional<AllOrNothing> changing(std::in_place);
  EXPECT_EQ(ReadAttendanceRecord(1, true, read), Access::ReadOnly);
  EXPECT_EQ(read, before);
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  changing.reset();
  {
    UiScript ui;
    ui.answer("This student is being changed.\n\nUnable to save attendance.");
    EXPECT_FALSE(WriteAttendanceRecord(1, {}));
  }
  changing.emplace();
  EXPECT_EQ(ReadAttendanceRecord(2, true, read), Access::Locked);
  ASSERT_EQ(other.run(e, "ROLLBACK"), 0);
  EXPECT_EQ(ReadAttendanceRecord(1, true, read), Access::Locked);
  EXPECT_EQ(read, before);
}

TEST_F(AttendanceRecordTest, SaysWhatItCannotRead) {
  AttendanceRec read;
  UiScript ui;
  ui.answer("").answer("").answer("");
  EXPECT_EQ(ReadAttendanceRecord(99, false, read), Access::Failed);
  sqlFault = [](std::string_view text) { return text.find("AttCodes") != text.npos; };
  EXPECT_EQ(ReadAttendanceRecord(1, false, read), Access::Failed);
  std::vector<AttendanceRec> all(7);
  EXPECT_FALSE(InMem_InitAttendanceMem(all));
  sqlFault = {};
  EXPECT_EQ(all.size(), 7u);
}
}  // namespace
