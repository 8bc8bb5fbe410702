// Deleting, renumbering and changing many students at once.
#include <gmock/gmock.h>

#include <set>

#include "office/maintenance/delete_student.h"
#include "office/maintenance/mass_change.h"
#include "office/maintenance/mass_change_dialog.h"
#include "office/maintenance/renumber_students.h"
#include "office/student_data/edited_student_fixture.h"
#include "session/built_in_menus.h"
#include "sql/queries.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "students/records/attendance_record.h"
#include "students/records/new_student.h"
#include "support/other_editor.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr std::uint32_t first = 7'000'001, second = 7'000'002, third = 7'000'003;

class Maintenance : public EditedStudentFixture {
 protected:
  void SetUp() override {
    EditedStudentFixture::SetUp();
    TestDatabase_Make(
        {&names::Marss, &names::Sims, &names::PeriodAttendance, &names::Discipline, &names::StudentLunchTransactions});
    BuildPopupMenus();
    StateSelector = Minnesota;
    StateDataWritableFlag = true;
    TestDatabase_Open(otherDesk);
  }
  void TearDown() override {
    StateDataWritableFlag = false;
    EditedStudentFixture::TearDown();
  }

  void run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  std::vector<std::string> column(const TableName& table, const std::string& name) {
    std::vector<std::string> values;
    EXPECT_EQ(otherDesk.rows(e, "SELECT CONCAT(" + name + ") FROM " + SqlName(table) + " ORDER BY StuRefNum", {},
                             [&](std::span<const Value> row) { values.push_back(row[0].s); }),
              0)
        << e.message;
    return values;
  }
  void hold(const TableName& table, std::uint32_t student) {
    ASSERT_EQ(otherDesk.run(e, "START TRANSACTION"), 0);
    ASSERT_EQ(otherDesk.rows(
                  e, Fmt("SELECT * FROM %s WHERE StuRefNum=%u LOCK IN SHARE MODE", SqlName(table).c_str(), student), {},
                  [](auto) {}),
              0);
  }

  void giveRowsEverywhere(int recordNumber) {
    const std::uint32_t student = StuRefNumOf(recordNumber);
    StuSchedGradesRec schedule;
    schedule.slots[0].course = 12;
    ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(recordNumber, schedule));
    ASSERT_TRUE(WriteAttendanceRecord(recordNumber, {.AttCodes = {201}, .LastLocation = 3}));
    ASSERT_EQ(SqlSave_StudentLunch(e, student, {.LunchStatus = 'F'}), 0);
    ASSERT_EQ(SqlWriteStudent_Marss(e, student, {{.StatusStartDate = 1}}), 0);
    ASSERT_EQ(SqlSaveRows_StudentLunchTrans(e, std::array{LunchRow{.stuRef = student, .date = day, .deleted = true}}),
              0);
    run(Fmt("INSERT INTO %s (DayNum,StuRefNum) VALUES (3,%u)", SqlName(names::PeriodAttendance).c_str(), student));
    run(Fmt("INSERT INTO %s (RecordNum,StuRefNum) VALUES (%d,%u)", SqlName(names::Discipline).c_str(), recordNumber,
            student));
  }
  int tablesWith(std::uint32_t student) {
    using namespace names;
    int tables = 0;
    for (const TableName* table : {&Students, &ScheduleGrades, &Attendance, &AttCodes, &PeriodAttendance, &StudentLunch,
                                   &StudentLunchTransactions, &Marss, &Discipline})
      tables += std::ranges::count(column(*table, "StuRefNum"), std::to_string(student)) > 0;
    return tables;
  }

  Connection otherDesk;
};

TEST_F(Maintenance, DeleteReachesEveryTableOrNone) {
  giveRowsEverywhere(1);
  giveRowsEverywhere(2);
  run(Fmt("DELETE FROM %s WHERE StuRefNum=%u", SqlName(names::StuContactRefOther).c_str(), first));
  SqlFault_EachStatement(
      [] {
        const auto fault = sqlFault;
        UiScript ui;
        sqlFault = [&](std::string_view text) {  // the check for other users never fails
          return text.find("IS_USED_LOCK") == text.npos && fault(text) && (ui.answer(""), true);
        };
        return DeleteStudentRun(1);
      },
      [&](int n) {
        EXPECT_EQ(tablesWith(first), 9) << n;
        EXPECT_EQ(StuRefNumOf(1), first);
      });
  EXPECT_EQ(tablesWith(first), 0);
  EXPECT_EQ(tablesWith(second), 9);
  EXPECT_EQ(MemList_FindStudent(first), 0);
  EXPECT_THAT(column(names::StuContactRefOther, "StuRefNum"), testing::Contains("7000001"));  // never given again
}

TEST_F(Maintenance, DeleteLeavesWhoHasMoneyOrIsBeingEdited) {
  giveRowsEverywhere(1);
  ASSERT_EQ(SqlSave_StudentLunch(e, first, {.Balance = -5}), 0);
  UiScript ui;
  ui.answer("has a balance in their lunch account");
  EXPECT_FALSE(DeleteStudentRun(1));
  ASSERT_EQ(SqlSaveRows_StudentLunchTrans(e, std::array{LunchRow{.stuRef = first, .date = day}}), 0);
  ui.answer("has lunch transactions which cannot be deleted");
  EXPECT_FALSE(DeleteStudentRun(1));
  EXPECT_EQ(tablesWith(first), 9);

  giveRowsEverywhere(2);
  hold(names::Marss, second);
  const NoLockWait atOnce;
  ui.answer("Student's MARSS record is busy or locked. Cannot delete student now.");
  EXPECT_FALSE(DeleteStudentRun(2));
  for (const TableName* typedIn : {&names::Students, &names::ScheduleGrades, &names::Attendance}) {
    const OtherEditor editor(*typedIn, 3);
    ui.answer("Student's record is busy or locked. Cannot delete student now.\n\n");
    EXPECT_FALSE(DeleteStudentRun(3));
  }
  EXPECT_EQ(tablesWith(second), 9);

  ui.type(1101, "smy").click(OK).answer("Delete Smythe, Cy Marie (#103)", "No");
  DeleteStudentCommand();
  EXPECT_EQ(tablesWith(third), 1);
  const std::string move = "UPDATE " + SqlName(names::Students) + " SET DbBuildingNumber=%d WHERE StuRefNum=%u";
  ui.type(1101, "smy").check([&] { run(Fmt(move.c_str(), 12, third)); }).click(OK).answer("irreversible", "Yes");
  ui.answer("has moved to Middle School.");
  DeleteStudentCommand();
  EXPECT_EQ(tablesWith(third), 1);
  run(Fmt(move.c_str(), 5, third));
  ui.type(1101, "smy").click(OK).answer("irreversible", "Yes");
  DeleteStudentCommand();
  EXPECT_EQ(tablesWith(third), 0);
}

TEST_F(Maintenance, AGradeIsNumberedByNameAroundNumbersInUse) {
  for (int n = 1; n <= 3; ++n)
    run(Fmt("UPDATE %s SET LastName='N%d' WHERE QELRecordNumber=%d", SqlName(names::Students).c_str(), 4 - n, n));
  EXPECT_TRUE(RenumberGrade(5, 665));
  EXPECT_THAT(column(names::Students, "StudentID"), ElementsAre("668", "667", "665"));

  // Another user has just added this one.
  run("INSERT INTO " + SqlName(names::Students) +
      " (QELRecordNumber,StuRefNum,StudentID,IsInUse,Grade,DbBuildingNumber) VALUES (4,7000004,101,1,5,12)");
  SqlFault_EachStatement(
      [] {
        const auto fault = sqlFault;
        UiScript ui;
        sqlFault = [&](std::string_view text) {
          const bool matters = !text.starts_with("SET") && text.find("RELEASE") == text.npos;
          return matters && fault(text) && (ui.answer(""), true);
        };
        return RenumberGrade(5, 100);
      },
      [&](int n) { EXPECT_THAT(column(names::Students, "StudentID"), ElementsAre("668", "667", "665", "101")) << n; });
  EXPECT_THAT(column(names::Students, "StudentID"), ElementsAre("103", "102", "100", "101"));
  EXPECT_EQ(MemoryList[3].StudentID, 100);
}

TEST_F(Maintenance, NumbersOfSeveralBatchesAreAllWritten) {
  run("INSERT INTO " + SqlName(names::Students) +
      " (QELRecordNumber,StuRefNum,StudentID,IsInUse,Grade,DbBuildingNumber)"
      " SELECT seq,7000000+seq,1000+seq,1,5,DbBuildingNumber FROM seq_4_to_2001," +
      SqlName(names::Students) + " WHERE QELRecordNumber=1");
  const UiScript ui;
  EXPECT_TRUE(RenumberGrade(5, 50'001));
  const std::vector<std::string> numbers = column(names::Students, "StudentID");
  EXPECT_EQ(std::set(numbers.begin(), numbers.end()).size(), 2001u);
  EXPECT_EQ(std::ranges::min(numbers), "50001");
  EXPECT_THAT(numbers, testing::Each(testing::SizeIs(5)));
}

TEST_F(Maintenance, OneStudentGetsAFreeNumber) {
  UiScript ui;
  ui.click(OK).answer("Enter the number of a student").type(1102, "103").check([&] {
    EXPECT_EQ(ui.text(1103), "103");
  });
  ui.type(1103, "0").click(OK).answer("Enter a student number from 1");
  ui.type(1103, "101").click(OK).answer("101 is already used by").type(1103, "7").click(OK);
  RenumberStudentsCommand();
  EXPECT_THAT(column(names::Students, "StudentID"), ElementsAre("101", "102", "7"));

  ui.type(1101, "50").click(OK).answer("There are no students in the selected Grade.");
  ui.pick(2701, "5").click(OK).answer("the numbers of 3 students in Grade 5, beginning with 50.", "Yes");
  RenumberStudentsCommand();
  EXPECT_THAT(column(names::Students, "StudentID"), ElementsAre("51", "50", "52"));
}

TEST_F(Maintenance, MassChangeKeepsOrOverwritesWhatIsThere) {
  run("UPDATE " + SqlName(names::Students) + " SET LockerNumber=' ' WHERE QELRecordNumber=2");
  run(Fmt("DELETE FROM %s WHERE StuRefNum=%u", SqlName(names::StuContactRefOther).c_str(), third));
  hold(names::StuContactRefOther, first);
  UiScript ui;
  const auto confirm = [&](const std::string& what) {
    ui.click(OK).answer("change " + what, "Yes").answer("Changed " + what);
  };
  ui.type(1101, "-1").click(OK).answer("Building numbers must be between 0 & 99999");
  ui.pick(2702, "Locker").type(1101, "B12345").click(OK).answer("The specified Locker was too long.");
  ui.type(1101, "B1234");
  confirm("Lockers to B1234 for 1 students in All Grades.");
  ui.pick(2702, "Graduation Date").check([&] { EXPECT_EQ(ui.text(2701), "12"); }).pick(2701, "5").type(1101, "3/15");
  confirm("Graduation Dates to 03/15/18 for 2 students in Grade 5.");
  ui.pick(2702, "Resident District Number").type(1101, "652005").pick(2703, 2);
  confirm("Resident District Numbers to 652005 for 3 students");
  ui.type(1101, "9").click(OK).answer("Do you want to proceed?", "No").click(Cancel);
  MassChangeFieldsCommand();
  EXPECT_THAT(column(names::Students, "LockerNumber,'/',ResidentDistrict"),
              ElementsAre("A12/652005", "B1234/652005", "A12/652005"));
  EXPECT_THAT(column(names::StuContactRefOther, "GraduationDate"),
              ElementsAre("0000-00-00", "2018-03-15", "2018-03-15"));
  EXPECT_EQ(MemoryList[2].LockerNumber, "B1234");
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
}

TEST_F(Maintenance, MassChangeLeavesOutWhomAnotherDeskHasOpen) {
  hold(names::Students, first);
  UiScript ui;
  ui.pick(2702, "Locker").type(1101, "C3").pick(2703, 2).check([] {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);  // nobody waits for the dialog
  });
  ui.click(OK).answer("for 2 students", "Yes").answer("were left out:\n\nSmith, ").click(Cancel);
  MassChangeFieldsCommand();
  EXPECT_THAT(column(names::Students, "LockerNumber"), ElementsAre("A12", "C3", "C3"));
}

TEST_F(Maintenance, MassChangeOfStatusLinesTakesTheStudentAlongOrNothing) {
  ASSERT_EQ(SqlWriteStudent_Marss(e, first, {{.TransportingDistNum = 7}, {}}), 0);
  ASSERT_EQ(SqlWriteStudent_Marss(e, second, {{.TransportingDistNum = 7}}), 0);
  const auto change = [](UiScript& ui) {
    ui.pick(2702, "MARSS Transporting District").type(1101, "625").click(OK).answer("proceed?", "Yes");
  };
  UiScript ui;
  change(ui);
  ui.answer("Nobody was changed.").click(Cancel);
  sqlFault = [](std::string_view text) { return text.find("SET `TransportationDistrictNumber`") != text.npos; };
  MassChangeFieldsCommand();
  sqlFault = {};
  EXPECT_THAT(column(names::Marss, "TransportingDistNum"), testing::UnorderedElementsAre("7", "0", "7"));

  change(ui);
  ui.answer("Changed").click(Cancel);
  MassChangeFieldsCommand();
  EXPECT_THAT(column(names::Marss, "TransportingDistNum"), testing::UnorderedElementsAre("7", "625", "7"));
  EXPECT_THAT(column(names::Students, "TransportationDistrictNumber"), ElementsAre("625", "1", "625"));
}

TEST_F(Maintenance, ProposesNoEntryAfterTheFirstDayOfSchool) {
  for (const auto& [month, day, proposed] : {std::tuple{8, 23, "08/23/2017"}, {9, 5, "09/01/2017"}}) {
    DayNames days;
    days[0] = Date_RecordToSeconds({2017, static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
    ASSERT_EQ(SqlWriteAll_DayNames(e, days), 0);
    UiScript ui;
    ui.pick(2702, "Entry Date Into School").check([&] { EXPECT_EQ(ui.text(1101), proposed); }).click(Cancel);
    MassChangeFieldsCommand();
  }
}

TEST_F(Maintenance, EveryFieldOfEveryStateTakesItsProposedValue) {
  StudentSummaryRecord left = MemoryList[2];
  left.IsMember = false;
  MemList_Put(2, left);
  for (const auto& [state, count] :
       {std::pair{Minnesota, 17u}, {SouthDakota, 11u}, {Iowa, 8u}, {Wisconsin, 12u}, {Nebraska, 12u}}) {
    StateSelector = static_cast<std::int16_t>(state);
    EXPECT_EQ(MassChangeFields().size(), count);
    for (MassChangeField field : MassChangeFields()) {
      const AllOrNothing changing;
      MassChange change(field, field.valueOf(field.proposed).value(), MassChange::Overwrite);
      EXPECT_TRUE(SqlSucceeded(change.select(e, AllGrades)) && SqlSucceeded(change.apply(e)))
          << field.name << e.message;
      const bool isForMembers = field.name == std::string_view("Graduation Date");
      EXPECT_EQ(change.students(), isForMembers ? 2 : 3) << field.name;
    }
  }
}
}  // namespace
