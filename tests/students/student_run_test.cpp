#include "students/runs/student_run.h"

#include <gtest/gtest.h>

#include "session/student_index.h"
#include "students/runs/shared_run.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
class StudentRunTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::ScheduleGrades,
                       &names::ScheduleGradesOther, &names::EnrollmentHistoryV3, &names::Removals, &names::StudentLunch,
                       &names::Marss});
  }
  void TearDown() override { MemList_Set({}); }

  void add(int recordNumber, std::uint8_t grade = 9, int building = 5) {
    StudentSummaryRecord s;
    s.StuRefNum = 700u + static_cast<std::uint32_t>(recordNumber);
    s.IsInUse = true, s.Grade = grade, s.DbBuildingNumber = building;
    ASSERT_EQ(SqlInsert_Students(e, s, recordNumber), 0) << e.message;
    MemList_Put(recordNumber, s);
  }
  TestDistrict school;
  SqlErrorList e;
};

TEST_F(StudentRunTest, GivesEachStudentTheirRows) {
  add(1);
  add(3);
  GeneralStudentRow general;
  general.ResidentDistrict = 625;
  StudentContactRef links;
  links.StuRefNum = 703;
  links.GradYear = 2021;
  AttendanceRec attendance;
  attendance.LastLocation = 7;
  StuSchedGradesRec grades;
  grades.slots[4].course = 101;
  ASSERT_EQ(SqlSave_MoreStudents(e, general, 3), 0);
  ASSERT_EQ(SqlSave_StudentContactRef(e, links), 0);
  ASSERT_EQ(SqlWriteStudent_Attendance(e, 703, attendance), 0);
  ASSERT_EQ(SqlWriteStudent_ScheduleGrades(e, 703, grades), 0);
  ASSERT_EQ(SqlWriteStudent_EnrollmentHistoryV3(e, 703, {{.EntryCode = 1}, {.EntryCode = 99}}), 0);
  ASSERT_EQ(SqlWriteStudent_Removals(e, 703, {{.Date = 3'600'000'000}}), 0);
  ASSERT_EQ(SqlSave_StudentLunch(e, 703, {.LunchStatus = 'F'}), 0);
  ASSERT_EQ(SqlWriteStudent_Marss(e, 703, {{.StatusStartDate = 1}}), 0);

  int statements = 0;
  sqlFault = [&](std::string_view) { return ++statements, false; };
  const auto run = StudentRun::load(Rows::All);
  sqlFault = {};
  ASSERT_TRUE(run);
  EXPECT_LT(statements, 20);
  {
    const SharedRun shared(*run);
    statements = 0;
    sqlFault = [&](std::string_view) { return ++statements, false; };
    const auto part = StudentRun::load(Rows::Schedules | Rows::Attendance);
    sqlFault = {};
    EXPECT_EQ(statements, 0);
    EXPECT_EQ(*part.value().at(3).grades, grades);
    EXPECT_EQ(*part.value().at(3).attendance, attendance);
  }
  MemList_Set({});  // a run keeps its students
  const RunStudent ann = run->at(3);
  EXPECT_EQ(ann.summary->StuRefNum, 703u);
  EXPECT_EQ(ann.general->ResidentDistrict, 625);
  EXPECT_EQ(ann.contacts->GradYear, 2021);
  EXPECT_EQ(*ann.attendance, attendance);
  EXPECT_EQ(*ann.grades, grades);
  EXPECT_EQ(ann.enrollment.size() * 100 + ann.removals.size() * 10 + ann.lines.size(), 211u);
  EXPECT_EQ(ann.enrollment[1].EntryCode, 1);  // repaired
  EXPECT_EQ(ann.lunch->LunchStatus, 'F');
  for (const int nobody : {0, 1, 2, 99, -1}) {
    const RunStudent bob = run->at(nobody);
    EXPECT_TRUE(bob.general->ResidentDistrict == 0 && bob.contacts->GradYear == 0 &&
                *bob.attendance == AttendanceRec{} && *bob.grades == StuSchedGradesRec{} && bob.enrollment.empty() &&
                bob.lunch->LunchStatus == 0)
        << nobody;
  }
}

TEST_F(StudentRunTest, KnowsWhoIsMeant) {
  add(1);
  add(2, 98);
  add(3, 9, 12);
  add(5);
  StudentSummaryRecord hidden = MemoryList[5];
  hidden.IsLeftOutOfStateReports = true;
  MemList_Put(5, hidden);
  const auto run = StudentRun::load(0);
  ASSERT_TRUE(run);
  const auto slots = [&](Who who) {
    std::vector<int> found;
    for (const RunStudent& student : run->students(who)) found.push_back(student.slot);
    return found;
  };
  EXPECT_EQ(slots(Who::All), (std::vector{1, 2, 3, 5}));
  EXPECT_EQ(slots(Who::Building), (std::vector{1, 5}));
  EXPECT_EQ(slots(Who::Marss), std::vector{1});
}

TEST_F(StudentRunTest, IsOfOneMoment) {
  add(1);
  ASSERT_EQ(SqlSave_StudentLunch(e, 701, {.LunchStatus = 'F'}), 0);
  Connection other;
  TestDatabase_Open(other);
  sqlFault = [&](std::string_view text) {
    return text.starts_with("SELECT") && other.run(e, "UPDATE `1718_StudentLunch` SET LunchStatus='R'") != 0;
  };
  const auto run = StudentRun::load(Rows::General | Rows::Lunch);
  sqlFault = {};
  ASSERT_TRUE(run);
  EXPECT_EQ(run->at(1).lunch->LunchStatus, 'F');
}

TEST_F(StudentRunTest, IsCompleteOrNotThere) {
  UiScript ui;
  for (const char* table : {"1718_Students", "Contacts", "1718_AttCodes", "1718_ScheduleGradesOther",
                            "1718_EnrollmentHistoryV3", "1718_Removals", "1718_StudentLunch", "1718_Marss"}) {
    ui.answer("");
    sqlFault = [&](std::string_view text) { return text.find(table) != text.npos; };
    EXPECT_FALSE(StudentRun::load(Rows::All)) << table;
    sqlFault = {};
  }
}
}  // namespace
