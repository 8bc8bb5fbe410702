#include "students/records/student_records.h"

#include <gtest/gtest.h>

#include "platform/alerts.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "students/records/record_repairs.h"
#include "students/records/student_change.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class StudentRecordsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    TestDatabase_Open(other);
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Students, &names::Removals, &names::ScheduleGrades, &names::ScheduleGradesOther});
    SqlDefaultConnection.setLockWait(e, 0);
    ASSERT_TRUE(WriteStudentRecord_Summary(2, ann));
  }
  void TearDown() override { MemList_Set({}); }
  void otherUser(const std::string& statement) { ASSERT_EQ(other.run(e, statement), 0) << e.message; }
  const StudentSummaryRecord& inMemory() { return MemoryList[2]; }

  const StudentSummaryRecord ann{.StudentID = 20,
                                 .StuRefNum = 7,
                                 .LastName = "Lee",
                                 .FirstName = "Ann",
                                 .DbBuildingNumber = 5,
                                 .Grade = 3,
                                 .IsInUse = true};
  Connection other;
  SqlErrorList e;
};

TEST_F(StudentRecordsTest, OneUserChangesAStudentTheOtherReads) {
  otherUser("START TRANSACTION");
  otherUser("UPDATE `1718_Students` SET LastName='Olson' WHERE QELRecordNumber=2");
  StudentSummaryRecord s;
  std::optional<AllOrNothing> changing(std::in_place);
  EXPECT_EQ(ReadStudentRecord_Data(2, true, s), Access::ReadOnly);
  EXPECT_EQ(s.LastName, "Lee");
  EXPECT_FALSE(LockStudentRecords(false));
  EXPECT_FALSE(LockStudentRecords(false, LockedStudents::Building, 5));
  SqlDefaultConnection.setLockWait(e, 3);
  EXPECT_EQ(sqlWhoHasOneOpen(names::Students, " WHERE Grade=3"), " Lee, Ann is being changed.");
  SqlDefaultConnection.setLockWait(e, 0);
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  s.LastName = "Nelson";
  UiScript ui;
  ui.answer("This student is being changed.\n\nCannot write Student Data.");
  EXPECT_FALSE(WriteStudentRecord_Summary(2, s));
  changing.emplace();
  EXPECT_EQ(inMemory().LastName, "Lee");
  otherUser("COMMIT");
  EXPECT_EQ(ReadStudentRecord_Data(2, true, s), Access::Locked);
  EXPECT_EQ(inMemory().LastName, "Olson");
  EXPECT_TRUE(changing->keep());
  ui.answer("Record number is out of bounds.").answer("Record number is out of bounds.");
  EXPECT_EQ(ReadStudentRecord_Data(3, true, s), Access::Failed);
  EXPECT_EQ(ReadStudentRecord_Data(0, false, s), Access::Failed);
}

TEST_F(StudentRecordsTest, ARecordNumberIsClaimedByOneUser) {
  otherUser("START TRANSACTION");
  otherUser("INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum) VALUES (3,8)");
  std::optional<AllOrNothing> adding(std::in_place);
  EXPECT_EQ(AddStudentRecord_Data(3, {}), Claim::HeldByOther);
  EXPECT_EQ(AddStudentRecord_Data(2, {}), Claim::Taken);
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  otherUser("ROLLBACK");
  EXPECT_EQ(AddStudentRecord_Data(3, {}), Claim::Got);
  adding.emplace();
  EXPECT_EQ(AddStudentRecord_Data(3, {}), Claim::Got);
}

TEST_F(StudentRecordsTest, AChangeIsKeptWhole) {
  const StuSchedGradesRec schedule{.slots = {ScheduleSlot{.course = 12}}, .earned = 3};
  const auto change = [&] {
    UiScript ui;
    ui.answer("");  // one message, whatever the outcome
    StudentChange writing(e, 2);
    StudentSummaryRecord s = ann;
    s.LastName = "Olson";
    if (!WriteStudentRecord_Summary(2, s) || !WriteStudentRecord_GeneralData(2, {.FTE = 50}) ||
        !WriteStudentRecord_Removals(2, {{.Date = 86400}}) || !WriteStudentRecord_ScheduleGrades(2, schedule))
      return false;
    const bool kept = writing.keep();
    WarningBox(kept ? "Saved." : "Not saved.");
    return kept;
  };
  const auto expectStored = [&](std::string_view name, int fte, std::size_t removed, float earned) {
    StudentSummaryRecord s;
    GeneralStudentRow g;
    std::vector<RemovalRecord> removals;
    StuSchedGradesRec grades;
    EXPECT_EQ(inMemory().LastName, name);
    EXPECT_EQ(StudentNameKey(2).starts_with('O'), name == "Olson");
    EXPECT_TRUE(ReadStudentRecord_Data(2, false, s) == Access::ReadOnly && ReadStudentRecord_GeneralData(2, g) &&
                ReadStudentRecord_Removals(2, removals) &&
                ReadStudentRecord_ScheduleGrades(2, false, grades) == Access::ReadOnly);
    EXPECT_EQ(s.LastName, name);
    EXPECT_EQ(g.FTE, fte);
    EXPECT_EQ(removals.size(), removed);
    EXPECT_EQ(grades.earned, earned);
  };
  SqlFault_EachStatement(change, [&](int) { expectStored("Lee", 0, 0, 0); });
  expectStored("Olson", 50, 1, 3);
}

TEST_F(StudentRecordsTest, CreditsThatAnotherDeskHoldsAreToldAsThat) {
  ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(2, {.earned = 3}));
  otherUser("START TRANSACTION");
  otherUser("DELETE FROM `" + names::ScheduleGradesOther.text() + "`");
  const NoLockWait atOnce;
  UiScript ui;
  ui.answer("Schedules and Grades are locked.");
  EXPECT_FALSE(WriteStudentRecord_ScheduleGrades(2, {.earned = 4}));
  otherUser("ROLLBACK");
}

TEST_F(StudentRecordsTest, TwoRemovalsOnADayAreRefused) {
  UiScript ui;
  ui.answer("There are two removals on the same date.");
  EXPECT_FALSE(WriteStudentRecord_Removals(2, {{.Date = 86400}, {.Date = 86401}}));
}

TEST(RecordRepairs, OldValuesBecomeSoundOnes) {
  DistrictNumber = 625;
  DistrictTypeText = "1";
  StateSelector = Minnesota;
  for (const auto& [stored, repaired] : {std::pair(2, 2), {3, 0}, {4, 1}, {5, 2}}) {
    GeneralStudentRow g{.MN_EconomicIndicator = static_cast<std::uint8_t>(stored), .PerkinsProgram3_ID = "  "};
    NormaliseGeneralData(g);
    EXPECT_EQ(g.MN_EconomicIndicator, repaired);
    EXPECT_EQ(g.AttendingDistrict, 625);
    EXPECT_EQ(g.TransportationDistrictType, 1);
    EXPECT_EQ(g.PerkinsProgram3_ID, "");
    EXPECT_EQ(g.PerkinsProgram3_OccuaptionalProficiencyIndicator, 2);
  }
  DistrictNumber = 0;
  RemovalRecord removal{.Type = 'X', .Reason = '?'};
  NormaliseRemoval(removal);
  EXPECT_EQ(removal.Type, 'E');
  EXPECT_EQ(removal.Reason, 'N');
  IncidentRecord incident{.PrimaryIncidentType = "ZZ", .SecondaryIncidentType = "TO", .removals = {{.Type = "AB"}}};
  NormaliseIncident(incident);
  EXPECT_EQ(incident.PrimaryIncidentType, "XX");
  EXPECT_EQ(incident.SecondaryIncidentType, "TO");
  EXPECT_EQ(incident.removals[0].Type, "EX");
  EnrollmentHistoryRecord stay{.EntryCode = 0, .ExitCode = 40};
  NormaliseEnrollHist(stay);
  EXPECT_EQ(stay.EntryCode, 1);
  EXPECT_EQ(stay.ExitCode, 0);
}
}  // namespace
