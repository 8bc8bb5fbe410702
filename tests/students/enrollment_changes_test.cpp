#include "students/records/enrollment_changes.h"

#include <gtest/gtest.h>

#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using Stay = EnrollmentHistoryRecord;
constexpr Seconds1904 day = 86400, firstDay = 3'587'500'800 / day * day;  // of the school year

class EnrollmentTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::Attendance, &names::AttCodes, &names::AttLastLocation,
                       &names::DayNames, &names::EnrollmentHistoryV3});
    DayNames calendar;
    for (std::size_t n = 0; n < 200; ++n) calendar[n] = dateOf(static_cast<int>(n) + 1);
    ASSERT_EQ(SqlWriteAll_DayNames(e, calendar), 0) << e.message;
    enroll({.IsMember = true}, {});
  }
  void TearDown() override {
    MemList_Set({});
    StateSelector = Minnesota;
    SessionPrivileges = {};
  }
  static Seconds1904 dateOf(int dayNumber) { return firstDay + static_cast<Seconds1904>(dayNumber) * day; }

  void enroll(StudentSummaryRecord s, const AttendanceRec& attendance, const std::vector<Stay>& history = {}) {
    s.StuRefNum = 7;
    s.LastName = "Lee";
    s.DbBuildingNumber = 5;
    s.IsInUse = true;
    ASSERT_TRUE(WriteStudentRecord_Summary(1, s) && WriteAttendanceRecord(1, attendance) &&
                WriteStudentRecord_EnrollHist(1, history));
  }
  AttendanceRec attendance() {
    AttendanceRec read;
    EXPECT_EQ(ReadAttendanceRecord(1, false, read), Access::ReadOnly);
    return read;
  }
  std::vector<Stay> history() {
    std::vector<Stay> read;
    EXPECT_TRUE(ReadStudentRecord_EnrollHist(1, read));
    return read;
  }
  // "00*10 80*245": ten days as a member, then not
  static std::string daysOf(const AttendanceRec& a) {
    std::string runs;
    for (std::size_t from = 0, to; from < a.AttendanceValue.size(); from = to) {
      for (to = from; to < a.AttendanceValue.size() && a.AttendanceValue[to] == a.AttendanceValue[from];) ++to;
      runs += Fmt("%s%02X*%d", runs.empty() ? "" : " ", a.AttendanceValue[from], static_cast<int>(to - from));
    }
    return runs;
  }

  TestDistrict open;
  SqlErrorList e;
};

TEST_F(EnrollmentTest, AttendanceFollowsTheStudent) {
  AttendanceRec before;
  before.AttCodes[0] = 203;
  before.AttendanceValue[4] = 0x06;
  enroll({.IsMember = true}, before);

  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 10, .code = 4}));
  EXPECT_EQ(daysOf(attendance()), "00*4 06*1 00*5 80*245");
  EXPECT_EQ(attendance().AttCodes[1], 104);
  EXPECT_FALSE(MemoryList[1].IsMember);

  EXPECT_TRUE(ReEnterStudentRun({.recordNumber = 1, .day = 50}));
  EXPECT_EQ(daysOf(attendance()), "00*4 06*1 00*5 80*39 00*206");
  EXPECT_EQ(attendance().AttCodes[2], 224);
  EXPECT_TRUE(MemoryList[1].IsMember);

  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 30, .code = 12}));
  EXPECT_EQ(daysOf(attendance()), "80*4 86*1 80*24 00*226");
  EXPECT_EQ(attendance().AttCodes, (decltype(before.AttCodes){212}));
}

TEST_F(EnrollmentTest, AnEntryOnTheFirstDayTakesALaterOneBack) {
  AttendanceRec before;
  before.AttendanceValue[4] = 0x06;
  enroll({.IsMember = true}, before);
  const EnrollmentRequest firstDay{.recordNumber = 1, .day = 1, .code = 3};
  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 40, .code = 12}));
  EXPECT_TRUE(AddStudentRun(firstDay));
  EXPECT_EQ(attendance(), before);
  UiScript ui;
  ui.answer("This student has been entered already: the first day was # 1.  Nothing has been changed.");
  EXPECT_FALSE(AddStudentRun(firstDay));
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 10, .code = 4}));
  EXPECT_TRUE(AddStudentRun(firstDay));
  EXPECT_EQ(attendance(), before);
}

TEST_F(EnrollmentTest, WhoHasLeftStaysAwayWhenHisFirstDayIsCorrected) {
  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 40, .code = 12}));
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 100, .code = 4}));
  const AttendanceRec left = attendance();
  for (const auto& [day, days] :
       {std::pair(1, ""), {30, ""}, {100, ""}, {40, "80*39 00*216"}, {101, "80*100 00*155"}}) {
    enroll({.IsMember = false}, left);
    UiScript ui;
    if (!*days)
      ui.answer(
          "the last day was # 100.  If the student is back, choose Re-enter Student.  To change the first day: "
          "Re-enter Student on day # 100, Add");
    EXPECT_EQ(AddStudentRun({.recordNumber = 1, .day = day, .code = 12}), *days != 0) << day;
    EXPECT_EQ(daysOf(attendance()), *days ? days : "80*39 00*61 80*155") << day;
  }
  enroll({.IsMember = false}, left);
  EXPECT_TRUE(ReEnterStudentRun({.recordNumber = 1, .day = 101}));
  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 1}));
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 100, .code = 4}));
  EXPECT_EQ(daysOf(attendance()), "00*100 80*155");
  EXPECT_EQ(attendance().AttCodes, (decltype(left.AttCodes){104}));
}

TEST_F(EnrollmentTest, ADayAwayIsNoDayPresentWhenTheFirstDayIsCorrected) {
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 12, .code = 4}));
  EXPECT_TRUE(ReEnterStudentRun({.recordNumber = 1, .day = 67}));
  const AttendanceRec back = attendance();
  for (const int day : {1, 3, 12}) {
    UiScript ui;
    ui.answer(
        "This student was away from day # 13 to day # 66, and would be counted as present there.  To change the first "
        "day, choose Edit Attendance.");
    EXPECT_FALSE(AddStudentRun({.recordNumber = 1, .day = day, .code = 12}));
  }
  EXPECT_EQ(attendance(), back);
  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 13, .code = 12}));

  StateSelector = Iowa;  // an entry on day 1 would replace the return's
  const std::vector<Stay> returned{{.EntryCode = 3, .EntryDate = dateOf(67)}};
  enroll({.IsMember = true}, back, returned);
  UiScript ui;
  ui.answer("In Edit Student Data, correct the enrollment history, too.");
  EXPECT_FALSE(AddStudentRun({.recordNumber = 1, .day = 1}));
  EXPECT_EQ(history(), returned);
}

TEST_F(EnrollmentTest, AReEntryOnTheNextDayUndoesTheWithdrawal) {
  AttendanceRec before{.AttCodes = {203}};  // an entry on day 1
  before.AttendanceValue[84] = 0x06;
  enroll({.IsMember = true}, before);
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 80, .code = 4}));
  EXPECT_FALSE(isMemberDay(attendance().AttendanceValue[84]));
  EXPECT_TRUE(ReEnterStudentRun({.recordNumber = 1, .day = 81}));
  EXPECT_EQ(attendance(), before);
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 120, .code = 8}));
  EXPECT_EQ(attendance().AttCodes, (decltype(before.AttCodes){203, 108}));
}

TEST_F(EnrollmentTest, TwentyCodesAreTheMost) {
  AttendanceRec full;
  std::fill(full.AttendanceValue.begin() + 5, full.AttendanceValue.end(), NonmemberDay);
  full.AttCodes.fill(201);
  enroll({.IsMember = true}, full);
  UiScript ui;
  ui.answer("Already twenty codes.  Withdrawal cannot be completed.");
  EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 10, .code = 4}));
  ui.answer("Already twenty codes.  Entry cannot be completed.");
  EXPECT_FALSE(AddStudentRun({.recordNumber = 1, .day = 10, .code = 4}));
  ui.answer("Sorry, already twenty codes.  Re-entry cannot be completed.");
  EXPECT_FALSE(ReEnterStudentRun({.recordNumber = 1, .day = 10}));
  EXPECT_EQ(attendance(), full);
  EXPECT_TRUE(MemoryList[1].IsMember);
}

TEST_F(EnrollmentTest, AStudentWhoIsBeingEditedStays) {
  Connection other;
  TestDatabase_Open(other);
  SqlDefaultConnection.setLockWait(e, 0);
  UiScript ui;
  for (const char* row : {"UPDATE `1718_Students` SET Grade=4", "UPDATE `1718_Attendance` SET AttendanceValue=6"}) {
    ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
    ASSERT_EQ(other.run(e, row), 0) << e.message;
    ui.answer("busy or locked.  Cannot drop student now.");
    EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 10, .code = 4}));
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    ASSERT_EQ(other.run(e, "ROLLBACK"), 0);
  }
}

TEST_F(EnrollmentTest, AStudentWhomAnotherDeskHasDroppedIsNotDroppedAgain) {
  const StudentSummaryRecord asShown = MemoryList[1];
  ASSERT_TRUE(DropStudentRun({.recordNumber = 1, .day = 70, .code = 4}));
  MemList_Put(1, asShown);
  UiScript ui;
  ui.answer("Another user has dropped this student already: the last day was # 70.");
  EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 71, .code = 4}));
  ui.answer("This student has been dropped already: the last day was # 70.");
  EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 71, .code = 4}));
  EXPECT_EQ(attendance().AttCodes[1], 0);
  EXPECT_FALSE(MemoryList[1].IsMember);
}

TEST_F(EnrollmentTest, AStudentWhomAnotherDeskHasEnteredHasOneStay) {
  StateSelector = Iowa;
  enroll({.IsMember = true}, {}, {{.EntryCode = 1, .EntryDate = dateOf(1)}});
  UiScript ui;
  ui.answer("updated appropriately.").answer("was also created.");
  ASSERT_TRUE(DropStudentRun({.recordNumber = 1, .day = 70, .code = 4}));
  const StudentSummaryRecord asShown = MemoryList[1];
  const EnrollmentRequest again{.recordNumber = 1, .day = 90, .history = {.EntryCode = 2}};
  ASSERT_TRUE(ReEnterStudentRun(again));
  for (const auto run : {ReEnterStudentRun, AddStudentRun}) {
    MemList_Put(1, asShown);
    ui.answer("Another user has entered this student already: the first day was # 90.  Nothing has been changed.");
    EXPECT_FALSE(run(again));
  }
  ui.answer("This student has been entered already: the first day was # 90.");
  EXPECT_FALSE(ReEnterStudentRun(again));
  StudentSummaryRecord elsewhere = MemoryList[1];
  elsewhere.DbBuildingNumber = 6;
  MemList_Put(1, elsewhere);
  ui.answer("Another user has moved this student to High School.");
  EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 100, .code = 4}));
  StudentSummaryRecord chosen = MemoryList[1];
  ++chosen.StudentID;
  MemList_Put(1, chosen);
  ui.answer("Another user has given this student another number");
  EXPECT_FALSE(DropStudentRun({.recordNumber = 1, .day = 100, .code = 4}));
  EXPECT_EQ(history().size(), 2u);
  EXPECT_EQ(daysOf(attendance()), "00*70 80*19 00*166");
}

TEST_F(EnrollmentTest, IowaKeepsTheHistoryInStep) {
  StateSelector = Iowa;
  const Stay open{.EntryCode = 1, .EntryDate = dateOf(1)},
      closed{.EntryCode = 1, .ExitCode = 5, .EntryDate = dateOf(1), .ExitDate = dateOf(20)};
  const Stay closedLater{.EntryCode = 1, .ExitCode = 5, .EntryDate = dateOf(30), .ExitDate = dateOf(40)};
  const Stay openLater{.EntryCode = 1, .EntryDate = dateOf(30)}, tuition{.EntryCode = 4, .EntryDate = dateOf(1)};
  const Stay tuitionLater{.EntryCode = 4, .EntryDate = dateOf(30)};
  const Stay likeTheNext{.EntryCode = 2,
                         .ExitCode = 5,
                         .EntryDate = dateOf(1),
                         .ExitDate = dateOf(20),
                         .DestinationCode = 1,
                         .EntryType = "01835"};
  const auto dropIt = [](auto r) { return DropStudentRun(r); };
  const auto addIt = [](auto r) { return AddStudentRun(r); };
  const auto reEnterIt = [](auto r) { return ReEnterStudentRun(r); };
  struct Case {
    const char* name;
    std::vector<Stay> before;
    bool (*run)(EnrollmentRequest);
    int day;
    const char* message;
    std::vector<std::pair<int, int>> codes;  // of entry and exit, afterwards
    bool done = true;
  };
  const std::vector<Case> cases = {
      {"drop", {closed, openLater}, dropIt, 50, "updated appropriately. You may verify", {{1, 5}, {1, 7}}},
      {"drop on a stored date", {closed, openLater}, dropIt, 20, "updated appropriately.", {{1, 7}, {1, 0}}},
      {"drop before the year", {open}, dropIt, 0, "updated appropriately.", {{1, 7}}},
      {"drop without a stay", {}, dropIt, 50, "no enrollment history records to update.", {}},
      {"drop when all have ended", {closed}, dropIt, 50, "does not correspond to the Drop", {{1, 5}}},
      {"drop out of sequence", {open, openLater}, dropIt, 50, "incomplete or out of sequence.", {{1, 0}, {1, 0}}},
      {"drop before the entry", {openLater}, dropIt, 10, "does not correspond to the Drop", {{1, 0}}},
      {"drop on a day without a date", {open}, dropIt, 220, "The Day Name was not defined", {{1, 0}}},
      {"add", {}, addIt, 30, "was also created. You may verify", {{2, 0}}},
      {"add on the first day", {}, addIt, 1, "An enrollment history record was created.", {{2, 0}}},
      {"add to the first entry", {open}, addIt, 30, "was also created.", {{2, 0}}},
      {"add to another entry", {tuition}, addIt, 30, "Another record will be created now", {{4, 0}, {2, 0}}},
      {"add after an exit", {closed}, addIt, 30, "Please use Re-enter Student instead", {{1, 5}}, false},
      {"add to two", {closed, closedLater}, addIt, 50, "does not correspond to the Add", {{1, 5}, {1, 5}}},
      {"add earlier than before", {tuitionLater}, addIt, 25, "was also created.", {{2, 0}}},
      {"add to two, earlier", {closed, openLater}, addIt, 25, "does not correspond to the Add", {{1, 5}, {1, 0}}},
      {"re-enter earlier than before", {closed, openLater}, reEnterIt, 25, "was also created.", {{1, 5}, {2, 0}}},
      {"re-enter on the next day after all", {likeTheNext, openLater}, reEnterIt, 21, "enrollment continues", {{2, 0}}},
      {"re-enter", {closed, openLater}, reEnterIt, 50, "was also created.", {{1, 5}, {1, 0}, {2, 0}}},
      {"re-enter on the next day", {closed, likeTheNext}, reEnterIt, 21, "enrollment continues", {{1, 5}, {2, 0}}},
      {"re-enter on the last day", {likeTheNext}, reEnterIt, 20, "enrollment continues", {{2, 0}}},
      {"re-enter a day later", {likeTheNext}, reEnterIt, 22, "was also created.", {{2, 5}, {2, 0}}},
      {"re-enter otherwise on the next day", {closed}, reEnterIt, 21, "was also created.", {{1, 5}, {2, 0}}},
      {"re-enter before the exit", {closed}, reEnterIt, 15, "an exit on the day of this Re-entry or after", {{1, 5}}},
      {"re-enter nobody", {}, reEnterIt, 50, "does not correspond to the Re-entry", {}},
      {"re-enter the 21st time", std::vector(20, closed), reEnterIt, 50, "A maximum of 20 records",
       std::vector(20, std::pair(1, 5))}};
  for (const Case& c : cases) {
    enroll({.IsMember = !std::string_view(c.name).starts_with("re-enter")}, {}, c.before);
    UiScript ui;
    ui.answer(c.message);
    EXPECT_EQ(c.run({.recordNumber = 1, .day = c.day, .code = 7, .history = {.EntryCode = 2}}), c.done) << c.name;
    std::vector<std::pair<int, int>> codes;
    for (const Stay& stay : history()) codes.push_back({stay.EntryCode, stay.ExitCode});
    EXPECT_EQ(codes, c.codes) << c.name;
  }
}

TEST_F(EnrollmentTest, WhoLeftBeforeTheYearMayBeAdded) {
  StateSelector = Iowa;
  enroll({.IsMember = true}, {}, {{.EntryCode = 2, .EntryDate = dateOf(1)}});
  UiScript ui;
  ui.answer("updated appropriately.").answer("was also created.");
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 0, .code = 5}));
  EXPECT_EQ(attendance(), AttendanceRec{.LastLocation = 5});
  EXPECT_TRUE(MemoryList[1].IsLeftOutOfAttendance);
  EXPECT_TRUE(AddStudentRun({.recordNumber = 1, .day = 30, .code = 4}));
  EXPECT_EQ(history().size(), 2u);
  EXPECT_FALSE(MemoryList[1].IsLeftOutOfAttendance);
}

TEST_F(EnrollmentTest, ADroppedStudentIsDroppedEverywhereOrNowhere) {
  StateSelector = Iowa;
  const std::vector<Stay> before = {{.EntryCode = 1, .EntryDate = dateOf(1)}};
  enroll({.IsMember = true}, {}, before);
  const auto drop = [&] {
    UiScript ui;
    ui.answer("");
    return DropStudentRun({.recordNumber = 1, .day = 10, .code = 4});
  };
  SqlFault_EachStatement(drop, [&](int) {
    EXPECT_EQ(attendance(), AttendanceRec{});
    EXPECT_EQ(history(), before);
    EXPECT_TRUE(MemoryList[1].IsMember);
    StudentSummaryRecord s;
    EXPECT_EQ(ReadStudentRecord_Data(1, false, s), Access::ReadOnly);
    EXPECT_TRUE(s.IsMember);
  });
  EXPECT_EQ(history()[0].ExitDate, dateOf(10));
  int counted = 0;
  enroll({.IsMember = true}, {}, before);
  EXPECT_TRUE(DropStudentRun({.recordNumber = 1, .day = 10, .code = 4}, &counted));
  EXPECT_EQ(counted, 1);
}

TEST_F(EnrollmentTest, StaysBeginOnTheFirstMemberDay) {
  StateSelector = Iowa;
  AttendanceRec late;
  std::fill_n(late.AttendanceValue.begin(), 29, NonmemberDay);
  enroll({.IsMember = true}, late, {{.EntryCode = 1, .EntryDate = dateOf(1)}});
  {
    UiScript ui;
    ui.answer("Write access to State Records is needed to complete this operation.");
    EXPECT_FALSE(UpdateEnrollmentHistoryEntryDates(true));
  }
  SessionPrivileges.StateReporting = 1;
  EXPECT_TRUE(UpdateEnrollmentHistoryEntryDates(true, LockedStudents::Building, 5));
  EXPECT_EQ(history()[0].EntryDate, dateOf(30));
  SessionPrivileges = {};
  EXPECT_TRUE(UpdateEnrollmentHistoryEntryDates(true));  // nothing is left to change
  StateSelector = Minnesota;
  EXPECT_FALSE(UpdateEnrollmentHistoryEntryDates(true));

  const SchoolCalendar calendar{DayNames{}};
  for (const Stay& kept : {Stay{.EntryCode = 1, .EntryDate = 5}, Stay{.EntryCode = 20, .EntryDate = 5}}) {
    std::vector<Stay> stays = {kept};
    EXPECT_FALSE(SetEnrollmentHistoryEntryFromAttendance(stays, {}, calendar));  // without dates
    EXPECT_EQ(stays[0], kept);
  }
}
}  // namespace
