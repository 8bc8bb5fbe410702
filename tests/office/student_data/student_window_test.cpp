#include "office/student_data/student_window.h"

#include <gmock/gmock.h>

#include "office/student_data/edited_student.h"
#include "office/student_data/edited_student_fixture.h"
#include "office/student_data/student_fields.h"
#include "platform/dialogs.h"
#include "platform/main_window.h"
#include "session/built_in_menus.h"
#include "session/codes/entry_codes.h"
#include "session/codes/student_codes.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/users.h"
#include "sql/other_tables.h"
#include "sql/queries.h"
#include "sql/tables/Sql_Activities.h"
#include "sql/tables/Sql_CustomFields.h"
#include "sql/tables/Sql_Discipline.h"
#include "sql/tables/Sql_SB.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "students/records/attendance_record.h"
#include "students/records/lunch_records.h"
#include "students/records/record_repairs.h"
#include "support/fixed_clock.h"
#include "support/other_editor.h"
#include "support/ui_script.h"

namespace {
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
constexpr ItemId find = 1123, last = 1101, grade = 1103, sex = 1109, locker = 1107, bus = 1118, save = 1062,
                 newStudent = 1063, copyContacts = 1067, done = 1064, panes = 2301, locked = 2704;

class StudentWindowTest : public EditedStudentFixture {
 protected:
  void SetUp() override {
    EditedStudentFixture::SetUp();
    BuildPopupMenus();
    EditStudentPane = 1;
    TestDatabase_Open(other);
  }
  void TearDown() override {
    UserBuffer = {};
    LoginUserName = "";
    AdministratorLoggedIn = false;
    EditedStudentFixture::TearDown();
  }
  void otherUser(const std::string& statement) {
    SqlErrorList failure;
    ASSERT_EQ(other.run(failure, statement), 0) << failure.message;
  }
  StudentRecords saved(int recordNumber) {
    StudentDraft student(recordNumber);
    EXPECT_TRUE(student.open());
    return student.now;
  }
  void edit() { EditStudentData_Open(StudentWindow::Edit); }

  UiScript ui;
  Connection other;
};

TEST_F(StudentWindowTest, EveryStateSavesWhatItShows) {
  for (const int state : {1, 2, 4, 5, 6}) {
    SCOPED_TRACE(state);
    StateSelector = static_cast<std::int16_t>(state);
    const Tables before = stored();
    for (int pane = 1; pane <= 8; ++pane) ui.tab(panes, pane);
    ui.tab(panes, 1).click(copyContacts).answer("existing contacts will be overwritten", "Cancel");
    ui.check([&] { EXPECT_FALSE(ui.enabled(save)); });
    ui.type(locker, "B7").click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); });
    ui.type(locker, "A12").check([&] { EXPECT_TRUE(ui.enabled(save)); }).click(save).click(done);
    edit();
    EXPECT_EQ(stored(), before);
  }
}

TEST_F(StudentWindowTest, ValuesAreStoredInOneFormHoweverTheyCome) {
  constexpr ItemId socialSecurity = 1105, combination = 1108, stateId = 1134;
  StateSelector = Wisconsin;
  ui.type(combination, "1234567").click(save).answer("No more than 6 digits fit here.");
  ui.type(combination, "5-8-31").type(socialSecurity, "477-55-1234").type(stateId, "4851 ");
  ui.type(last,
          "O\x92"
          "Brien ")
      .click(save)
      .click(done);  // from a word processor
  edit();
  EXPECT_EQ(saved(2).LockerCombination, "050831");
  EXPECT_EQ(saved(2).SocialSecurityNumber, "477551234");
  EXPECT_EQ(saved(2).GeneralStateID, "4851");
  EXPECT_EQ(saved(2).LastName, "O'Brien");
}

TEST_F(StudentWindowTest, TheWarningOfEntryDatesTakesNoPartOfOne) {
  constexpr ItemId schoolEntry = 1142;
  StateSelector = Wisconsin;
  ui.tab(panes, 3).type(schoolEntry, "1").answer("Editing entry dates may affect");
  ui.check([&] { EXPECT_EQ(ui.text(schoolEntry), ""); }).type("1/4/18").click(save).click(done);
  edit();
  EXPECT_EQ(Date_ToText(saved(2).EntryDateSchool), "01/04/18");
}

TEST_F(StudentWindowTest, AnEnglishLearnersDateWaitsForTheLevelInWisconsin) {
  constexpr ItemId level = 2713, placed = 1131;
  StateSelector = Wisconsin;
  ui.tab(panes, 5)
      .pick(level, 1)
      .type(placed, "9/5/17")
      .click(save)
      .answer("Choose the student's ELL/LEP level first.");
  ui.pick(level, 3).type(placed, "9/5/17").click(save).click(done);
  edit();
  EXPECT_EQ(Date_ToText(saved(2).EllPlacementDate), "09/05/17");
}

TEST_F(StudentWindowTest, ClerksTypeFindAndStep) {
  ui.check([&] { EXPECT_THAT(ui.title(), HasSubstr("Adams, Jo Marie ")); });
  ui.type("smy").key("Return").type(locker, "C3").key("Alt+F").key("PgUp").answer("Smythe, Cy", "Yes");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Smith"); })
      .type(last, "Zorn")
      .key("Alt+F")
      .key("PgDown")
      .answer("Save changes?", "Cancel");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Zorn"); }).click(save).check([] { DlgItem_SelectText(done); }).key("PgUp");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Smythe"); }).click(done);
  edit();
  EXPECT_EQ(saved(3).LockerNumber, "C3");
  EXPECT_EQ(StuIndex_BuildForGrade(AllGrades, false), (std::vector{2, 3, 1}));
  EXPECT_EQ(EditStudentPosition, 3);
}

TEST_F(StudentWindowTest, TheBarLeadsToAnotherStudent) {
  constexpr ItemId bar = 2800;
  ui.drag(bar, {20, 5}, {1000, 5}).check([&] {
    EXPECT_EQ(ui.text(last), "Smythe");
    EXPECT_FALSE(ui.enabled(save));
  });
  ui.click(done);
  edit();
}

TEST_F(StudentWindowTest, ASaveOnTheWayDoesNotChangeWhoComesNext) {
  const auto shows = [&](const char* name) { return [=, this] { EXPECT_EQ(ui.text(last), name); }; };
  ui.type(last, "Zorn").key("Alt+F").key("PgDown").answer("Save changes?", "Yes").check(shows("Smith"));
  ui.click(newStudent).type("Abel").type(find, "smythe, cy").key("Tab").answer("Abel", "Yes");
  ui.answer("will be defaulted to Female").check(shows("Smythe"));
  ui.type(find, "Nobody").key("Return").answer("Nobody").key("Alt+N").check(shows(""));
  ui.type(find, "smythe, cy").key("Return").check(shows("Smythe"));  // the one shown before the empty form
  ui.key("Shift+Home").check(shows("Smythe")).key("Alt+L").key("Home").check(shows("Abel")).click(done);
  EditStudentData_Open(StudentWindow::Enter);
  EXPECT_EQ(saved(4).Gender, 'F');
}

TEST_F(StudentWindowTest, TheNextWindowBeginsWithTheStudentWhoseGradeHasJustChanged) {
  constexpr ItemId schedules = 1065;
  constexpr int smith = 1;
  Main_Create("QEL");
  Main_SetAllowed([](int) { return true; });
  for (const auto& [leaves, newGrade] : {std::pair(schedules, "1"), std::pair(done, "2")}) {
    StudentGradeChoice = MemoryList[smith].Grade;
    ui.type(find, "smi").key("Return").type(grade, newGrade).click(leaves).answer("Save changes?", "Yes");
    edit();
    EXPECT_EQ(std::pair(EditStudentPosition, StudentGradeChoice), std::pair(smith, +AllGrades));
  }
  EXPECT_EQ(Main_NextCommand(), 901);
}

TEST_F(StudentWindowTest, AFailedSaveLeavesTheEditsOnTheScreen) {
  ui.type(last, "Zorn").type(1116, "Moved").check([&] {
    sqlFault = [](std::string_view text) { return text.starts_with("UPDATE `StuContactRefOther`"); };
  });
  ui.click(done).answer("Save changes?", "Yes").answer("'Student Contact Ref' file").check([&] {
    sqlFault = {};
    EXPECT_EQ(ui.text(last), "Zorn");
    EXPECT_EQ(MemoryList[2].LastName, "Adams");
  });
  ui.click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).Comments, "Moved");
}

TEST_F(StudentWindowTest, AFastTypistLosesNothing) {
  ui.type(locker, "D").atOnce(3).type("9").key("Ctrl+Tab").key("Ctrl+Tab").click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).LockerNumber, "D9");
  // The date checks its box while the user is typing into the next field.
  ui.tab(panes, 2).type(1129, "9/5").atOnce(2).key("Tab").key("Tab").atOnce(2).type("1").type("0/2/17").click(save);
  ui.click(done);
  edit();
  EXPECT_TRUE(saved(2).IsSpecialEducation);
  EXPECT_EQ(Date_ToText(saved(2).IepDate), "10/02/17");
}

TEST_F(StudentWindowTest, OthersSeeWhoHasTheStudent) {
  UserBuffer[0].InUseMark = 'U';
  UserBuffer[0].UserName = "ANNA MAE CHRISTOPHERSON-LINDQUIS";
  OtherEditor editor(names::Students, 2);
  otherUser("DO GET_LOCK(CONCAT(DATABASE(),' 1718_Students 2 ANNA MAE CHRISTOPHERSON-LINDQUIS'),0)");
  ui.check([&] {
    EXPECT_THAT(ui.rows(locked),
                ElementsAre(testing::MatchesRegex("READ-ONLY \\| ANNA.*\\.\\.\\. has this student open\\.")));
  });
  ui.type(locker, "B").answer("This record is in use.").check([&] {
    EXPECT_EQ(ui.text(locker), "A12");
    EXPECT_EQ(DlgItem_WithFocus(), find);
    EXPECT_FALSE(ui.enabled(save));
    editor.change("LockerNumber='Z9' WHERE QELRecordNumber=2");
    editor.leave();
    otherUser("DO RELEASE_ALL_LOCKS()");
  });
  ui.type(locker, "B").answer("Someone else has changed this student in the meantime.").check([&] {
    EXPECT_THAT(ui.rows(locked), ElementsAre());
    EXPECT_EQ(ui.text(locker), "Z9");
    EXPECT_EQ(DlgItem_WithFocus(), locker);
  });
  const auto isNoted = [&] {
    bool noted = false;
    SqlErrorList e;
    other.rows(e, "SELECT IS_USED_LOCK(CONCAT(DATABASE(),' 1718_Students 2 '))", {},
               [&](auto row) { noted = !row[0].null; });
    return noted;
  };
  ui.click(1068).check([&] { EXPECT_TRUE(isNoted()); }).click(Cancel).click(done);
  edit();
}

TEST_F(StudentWindowTest, NothingOfTheOthersIsLost) {
  const auto others = [&](const char* change) {
    return [=, this] { otherUser(Fmt("UPDATE `1718_Students` SET %s WHERE QELRecordNumber=2", change)); };
  };
  ui.type(locker, "B7").check(others("BusNumber=303")).click(save).check([&] { EXPECT_EQ(ui.text(bus), "303"); });
  ui.type(locker, "C2").check(others("LockerNumber='C1'")).click(save).answer("Someone else has changed", "No");
  ui.check([&] { EXPECT_EQ(ui.text(locker), "C1"); }).type(locker, "D1").check(others("IsInUse=0")).click(save);
  ui.answer("deleted by another user").check(others("IsInUse=1, DbBuildingNumber=12")).click(save);
  ui.answer("Adams, Jo Marie has moved to").check(others("DbBuildingNumber=5")).click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).LockerNumber, "D1");
  EXPECT_EQ(saved(2).BusNumber, 303);  // no more than 255 can be entered here
}

TEST_F(StudentWindowTest, WhoMayOnlyReadChangesNothing) {
  SessionPrivileges.StudentGeneralData = SessionPrivileges.Discipline = 2;
  ASSERT_TRUE(WriteContact({.FamRefNum = 9, .LastName = "Smith", .SupervisorPassword = "hush"}));
  const Tables before = stored();
  ui.check([&] {
    EXPECT_FALSE(ui.enabled(newStudent));
    EXPECT_EQ(ui.text(2509), "xxxx");
    EXPECT_THAT(ui.rows(locked), ElementsAre("READ-ONLY | You may not change this student."));
    EXPECT_EQ(ui.text(1127), "xxxx");
  });
  ui.type(last, "X").answer("read-only privileges").check([&] { EXPECT_EQ(ui.text(last), "Adams"); });
  ui.type(1110, "X").answer("read-only privileges").check([&] { EXPECT_EQ(ui.text(1110), "Mother"); });
  ui.click(1068).answer("read-only privileges").click(1001).answer("read-only privileges");
  ui.tab(panes, 7).row(2719, 0).click(OK).click(1071).row(2602, 0).click(1063).answer("", "Yes");
  // may look, but not delete
  ui.click(OK).answer("read-only privileges").check([&] { EXPECT_EQ(ui.rows(2719).size(), 2u); });
  ui.click(done);
  EditStudentData_Open(StudentWindow::Enter);
  SessionPrivileges.StudentGeneralData = 3;
  edit();  // no window
  EXPECT_EQ(stored(), before);
}

TEST_F(StudentWindowTest, RemovalsBelongToDiscipline) {
  for (const int state : {1, 5}) {
    StateSelector = static_cast<std::int16_t>(state);
    const Tables before = stored();
    SessionPrivileges.Discipline = 3;
    ui.tab(panes, 7).check([&] { EXPECT_THAT(ui.rows(2719), testing::IsEmpty()); });
    ui.click(1071).answer("You do not have access to Discipline.").tab(panes, 1);
    ui.type(locker, "B7").click(save);
    ui.type(locker, "A12").click(save).click(done);
    edit();
    EXPECT_EQ(stored(), before);
  }
}

TEST_F(StudentWindowTest, DatesAsPeopleTypeThem) {
  const std::pair<const char*, const char*> dates[] = {
      {"3-5", "03/05/18"},  {"9.1", "09/01/17"}, {"3/5/17", "03/05/17"},
      {"3/5/", "03/05/18"}, {" ", ""},           {"12/31/2016", "12/31/16"}};
  for (const auto& [typed, shown] : dates)
    ui.type(1124, typed).key("Tab").check([&, shown = shown] { EXPECT_EQ(ui.text(1124), shown); });
  for (const char* typed : {"3//5", "3/", "35", "02/30/18", "x/y"})
    ui.type(1124, typed).key("Tab").answer("Graduation date must be mm/dd/yy or mm/dd/yyyy format.");
  ui.type(1124, "6/5/2040").type(locker, "E").click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).BirthYear, 1917);  // shown as 03/05/17, and not touched
  EXPECT_EQ(Date_FieldText(saved(2).GraduationDate), "06/05/2040");
}

TEST_F(StudentWindowTest, RefusesWhatCantBe) {
  ui.type(grade, "13").click(1001).answer("Grade level must be between 0 and 12 or 'A'.");
  ui.check([&] { EXPECT_TRUE(ui.text(grade) == "13"); })
      .type(grade, "a")
      .type(sex, "x")
      .click(1001)
      .answer("Enter M or F.");
  ui.type(sex, "m").type(1104, "5/6").click(1001).answer("Birth date must be").type("5/6/10");
  ui.type(1118, "300").click(1001).answer("from 0 to 255").type(1118, "7").click(1001);
  ui.check([&] {
    EXPECT_EQ(ui.text(grade), "A");
    EXPECT_EQ(ui.text(sex), "M");
    EXPECT_TRUE(ui.visible(2758));
    EXPECT_THAT(ui.title(), HasSubstr("Adult"));
  });
  ui.pick(2707, "Lunch").pick(2706, 5).pick(2707, "Lunch").answer("This student already has a lunch contact.");
  ui.click(done).answer("Save changes?", "No");
  edit();
  EXPECT_EQ(saved(2).Grade, 5);
}

TEST_F(StudentWindowTest, ARefusedValueIsInFrontAndReadyToBeTypedOver) {
  const struct {
    int pane;
    ItemId item;
    const char *typed, *message, *afterwards, *right;
  } cases[] = {
      {1, 1125, "100000", "Building numbers must be a between 0 & 99999 (5 digits).", "50", "51"},
      {1, 1118, "1a", "Please enter any number from 0 to 255 in the Bus # field.", "1a", "14"},
      {1, 1118, "1000", "Please enter any number from 0 to 255 in the Bus # field.", "1000", "14"},
      {1, 1134, "A123456789", "The State ID must begin with a digit.", "A123456789", "123"},
      {3, 1149, "13/1", "Immigrant First Enrollment Date into US School must be mm/dd/yy or", "13/1", "12/01/17"},
      {5, 1147, "QQ", "ISO code", "QQ", "eng"},
      {6, 1151, "1x", "\"1x\"", "12", "7"},
      {8, 1122, "12", "from 1 to 5", "12", "4"}};
  StateSelector = Iowa;
  for (const auto& c : cases) {
    ui.tab(panes, c.pane).type(c.item, c.typed).tab(panes, 2);
    ui.answer(c.message);
    ui.check([&] { EXPECT_EQ(ui.text(c.item), c.afterwards); }).type(c.right).key("Tab");
    ui.check([&] { EXPECT_EQ(ui.text(c.item), c.right); });
  }
  ui.tab(panes, 1).type(grade, "13").click(1005).answer("Grade level");
  ui.check([&] { EXPECT_FALSE(DlgItem_GetCheck(1005)); }).type("5").click(done).answer("Save changes?", "No");
  edit();
}

TEST_F(StudentWindowTest, AnotherReferenceNumberKeepsTheOtherEditsAndTheYear) {
  AdministratorLoggedIn = true;
  const std::string history = SqlName(names::EnrollmentHistoryV3);
  ASSERT_TRUE(WriteStudentLunchRecord(7'000'002, {.Balance = 2000}));
  otherUser("INSERT INTO " + history + " (StuRefNum,SequenceID,EntryCode) VALUES (55,1,7)");  // from before deletion
  ui.click(2708).answer("far-reaching effects", "Yes").type("55").key("Tab");
  for (const auto& [typed, message] :
       {std::pair{"7000001", "\"7000001\" can't be used here.\n\nThis Reference # is already in use."},
        {"12345678901", "must be a positive #"},
        {"00123", "must be a positive #"}})
    ui.type(1113, typed).key("Tab").answer(message).check([&] { EXPECT_EQ(ui.text(1113), "7000002"); });
  ui.key("Tab").check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.type(1113, "55").type(locker, "B7").click(save).answer("A missing Student Family Ref record").click(done);
  edit();
  EXPECT_EQ(saved(2).refNum(), 55u);
  EXPECT_EQ(saved(2).LockerNumber, "B7");
  EXPECT_EQ(saved(2).removals.size(), 2u);
  StudentLunchRecord account;
  EXPECT_EQ(SqlFetchOne_StudentLunch(e, account, 55, false), 0);
  EXPECT_EQ(account.Balance, 2000);
  std::int64_t entryCode = 0;
  EXPECT_EQ(SqlGetOneLong(e, "SELECT EntryCode FROM " + history + " WHERE StuRefNum=55", entryCode), 0);
  EXPECT_EQ(entryCode, 7);
}

TEST_F(StudentWindowTest, PanesAreReachedByKeysAndComeBack) {
  StateSelector = SouthDakota;
  ui.key("Ctrl+Tab", 2).key("Tab").type("Ely").key("Tab").key("Tab", 4).type("y").key("Return").key("Tab").type("9/5");
  ui.tab(panes, 6).check([&] { EXPECT_TRUE(ui.visible(2699)); }).click(save).click(done);  // no South Dakota ZIP code
  edit();
  ui.check([&] { EXPECT_TRUE(ui.visible(2699)); }).click(done);
  edit();
  EXPECT_EQ(saved(2).Birthplace, "Ely");
  EXPECT_EQ(saved(2).Migrant, 1);  // "1 Yes", found by its word
  EXPECT_EQ(Date_ToText(saved(2).MigrantDate), "09/05/17");
}

TEST_F(StudentWindowTest, TheDistrictOfficeMovesAStudentToAnotherBuilding) {
  ui.click(2749).answer("Please log in at district level").click(done);
  edit();
  const TestDistrict allBuildings(TestDistrict::District);
  int number = 0;
  EXPECT_EQ(KindOfNewStudent(number).read(false)->BuildingNumber, 5);
  otherUser(
      "INSERT INTO `012_1718_SysInfo_Teachers` (TeacherNumber,Teacher) VALUES (0,'None'),(1,'Lund Ada'),(2,'Lund Bo')");
  {
    const OtherTables former(2017, 5);
    TestDatabase_Make({&names::Transcript_Students, &names::Discipline, &names::Activities_Student,
                       &names::SB_BenchmarkResults, &names::SB_StandardResults, &names::SB_BenchmarkResultsCalculated,
                       &names::SB_StandardResultsCalculated, &names::CustomFields_TableDescriptions,
                       &names::CustomFields_TableListing, &names::CustomFields_StudentData});
    SqlErrorList e;
    DisciplineRec incident{.StuRefNum = 7000002};
    EXPECT_EQ(SqlSaveRecord_Discipline(e, incident), 0) << e.message;
    EXPECT_EQ(SqlWriteStudent_Activities_Student(e, 7000002, {{{.StuRefNum = 7000002, .ActivityID = "FB"}}}), 0);
    EXPECT_EQ(SqlInsertResults_SB(e, {{{.stuRefNum = 7000002}, {.stuRefNum = 7000002, .standard = true}}}), 0);
    EXPECT_EQ(SqlWriteAll_CustomFields_TableListing(e, {{{1, true}, {2, true}, {3, false}}}), 0);
    EXPECT_EQ(SqlSave_CustomFields_StudentData(e, {{{1, 7000002, "Elm"}, {2, 7000002, ""}, {3, 7000002, "Oak"}}}), 0);
  }
  SessionPrivileges.Schedules = SessionPrivileges.Grades = SessionPrivileges.StandardsAndBenchmarks = 1;
  StuSchedGradesRec schedule{.earned = 3};
  schedule.slots[0] = {.course = 12, .section = 1, .first = {.exam = 2, .term = 3}};
  ASSERT_TRUE(WriteStudentRecord_ScheduleGrades(2, schedule));
  ui.pick(2749, 2).click(2703).stream("lund Return", UiScript::OneByOne).answer("Several match \"lund\"");
  ui.key("Return").tab(panes, 9).check([&] { EXPECT_TRUE(ui.visible(2577)); });
  ui.click(save).answer("\"Bldg #\", which goes to the state, is still 50.", "Cancel").type(1125, "5").pick(2749, 1);
  ui.pick(2749, 2).check([&] { EXPECT_EQ(ui.text(1125), "12"); }).pick(2703, "Lund Ada");  // its own number follows
  ui.click(save).key("Return").click(save);
  ui.answer("It has 0 grades from this year.  All of this year's other grades will be lost.", "Cancel").click(save);
  ui.answer("First print what neither building will show: the report card, 2 results of standards, 1 custom field.",
            "Cancel");
  ui.check([] { SessionPrivileges.Discipline = SessionPrivileges.Activities = 2; }).click(save);
  ui.answer("the report card, 1 incident, 1 activity record, 2 results", "Cancel");
  ui.click(save).answer("locker A12, 1 course with 2 grades?", "Yes").click(done);
  edit();
  EXPECT_EQ(saved(2).DbBuildingNumber, 12);
  EXPECT_EQ(saved(2).BuildingNumber, 12);
  EXPECT_EQ(saved(2).Homeroom, 1);
  EXPECT_EQ(saved(2).LockerNumber, "");
  StuSchedGradesRec left;
  EXPECT_NE(ReadStudentRecord_ScheduleGrades(2, false, left), Access::Failed);
  EXPECT_EQ(left, StuSchedGradesRec{.earned = 3});
}

TEST_F(StudentWindowTest, WhoeverTurnsActiveHearsIfAttendanceSaysOtherwise) {
  constexpr ItemId active = 1001;
  constexpr DateTimeFields firstDay{2017, 9, 5}, march{2018, 3, 6}, lastDay{2018, 6, 1};
  const char *hasLeft =
                 "Attendance still shows that this student has left.  To count the days since the return, choose "
                 "Re-enter Student.",
             *isHere =
                 "Attendance still counts this student as present.  If the student has left, choose Drop Student, too.";
  const struct {
    DateTimeFields today;
    bool isActive, attends, isLeftOut;  // before the click
    const char* message;
  } cases[] = {{march, true, true, false, isHere},    {march, true, true, true, ""},
               {march, true, false, false, ""},       {march, false, false, false, hasLeft},
               {march, false, true, false, ""},       {{2018, 7, 2}, false, false, false, hasLeft},
               {{2017, 9, 4}, true, true, false, ""}, {lastDay, true, true, false, isHere},
               {{2018, 6, 2}, true, true, false, ""}};
  DayNames days;
  days[0] = Date_RecordToSeconds(firstDay);
  days[1] = Date_RecordToSeconds(lastDay);
  ASSERT_EQ(SqlWriteAll_DayNames(e, days), 0);
  SessionPrivileges.Attendance = 2;
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    const FixedClock clock(c.today);
    StudentSummaryRecord student = MemoryList[2];
    student.IsMember = c.isActive;
    student.IsLeftOutOfAttendance = c.isLeftOut;
    AttendanceRec attendance;
    if (!c.attends) attendance.AttendanceValue.back() = NonmemberDay;
    ASSERT_TRUE(WriteStudentRecord_Summary(2, student) && WriteAttendanceRecord(2, attendance));
    ui.click(active).click(done).answer("Save changes?", "Yes");
    if (*c.message) ui.answer(c.message);
    edit();
    EXPECT_EQ(MemoryList[2].IsMember, !c.isActive);
  }
}

TEST_F(StudentWindowTest, NewStudentsAreAddedOrForgotten) {
  const Tables before = stored();
  ui.click(newStudent).type("New").click(done).answer("Save changes?", "No");
  EditStudentData_Open(StudentWindow::Enter);
  EXPECT_EQ(stored(), before);
  ui.key("Alt+N").type("Berg").key("Tab").type("Al").click(save).answer("Please enter the sex of this student.");
  ui.type("f").type(grade, "5").click(save).key("PgDown").check([&] { EXPECT_EQ(ui.text(last), "Smith"); }).click(done);
  EditStudentData_Open(StudentWindow::Enter);
  EXPECT_EQ(saved(4).LastName, "Berg");
  EXPECT_EQ(saved(4).StudentID, 104);
}

TEST_F(StudentWindowTest, ContactsAreChosenCopiedAndEdited) {
  ASSERT_TRUE(WriteContact({.FamRefNum = 12, .FirstName = "Al", .LastName = "Berg"}));
  ui.pick(2706, 3).type(1110, "A").answer("There is no contact currently selected.");
  ui.click(1070).click(1061).click(1068).type(1101, "berg").click(OK).check([&] {
    EXPECT_THAT(ui.text(2503), HasSubstr("Al Berg"));
    EXPECT_EQ(ui.text(2707), "Other");
  });
  ui.type(1110, "Aunt").click(save).click(1070).click(1061);  // and back from Edit Contacts
  ui.check([&] { EXPECT_EQ(ui.text(1110), "Aunt"); }).click(1069).answer("Clear \"Other - Aunt\"?", "Yes").check([&] {
    EXPECT_EQ(ui.text(2503), "");
  });
  ui.click(1067).answer("will be overwritten").type(1101, "smi").click(OK).click(save);
  ui.check([&] { otherUser("DELETE FROM StuContactRef WHERE StuRefNum=7000001"); });
  ui.click(1067)
      .answer("will be overwritten")
      .type(1101, "smi")
      .click(OK)
      .answer("Smith, Ann has no contacts")
      .click(done);
  const auto copied = saved(1).Slots;
  edit();
  EXPECT_EQ(saved(2).Slots, copied);
}

TEST_F(StudentWindowTest, TheSameStudentTypedAgainBeginsWithTheFirstContact) {
  ui.pick(2706, 5).type(find, "102").key("Return").check([&] { EXPECT_EQ(ui.text(1110), "Mother"); }).click(done);
  edit();
}

TEST_F(StudentWindowTest, BehindAPageKeyNobodyTypesIntoAnotherContact) {
  constexpr ItemId slots = 2706, type = 2707, description = 1110;
  struct {
    int contact;
    ItemId from, to;
  } const cases[] = {{1, type, type}, {5, type, find}, {5, description, find}, {5, slots, slots}, {5, locker, locker}};
  for (const auto& c : cases) {
    ui.pick(slots, c.contact).check([=] { DlgItem_SelectText(c.from); }).key("PgDown");
    ui.check([=] { EXPECT_EQ(DlgItem_WithFocus(), c.to) << c.contact << ' ' << c.from; }).key("PgUp");
  }
  ui.click(done);
  edit();
}

TEST_F(StudentWindowTest, AContactThatAnotherDeskHasDeletedIsNotTaken) {
  const auto before = saved(2).Slots;
  const auto add = [&] { otherUser("INSERT INTO Contacts (FamRefNum,FirstName,LastName) VALUES (12,'Al','Berg')"); };
  const auto remove = [&] { otherUser("DELETE FROM Contacts WHERE FamRefNum=12"); };
  add();
  ui.click(1068).type(1101, "berg").check(remove).click(OK).answer("Another user has deleted the contact").check(add);
  ui.click(1068).type(1101, "berg").click(OK).check(remove);
  ui.type(locker, "7").click(save).answer("Another user has deleted the contact").check([&] {
    EXPECT_THAT(ui.text(2503), HasSubstr("Eve Smith"));
  });
  ui.click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).Slots, before);
  EXPECT_EQ(saved(2).LockerNumber, "7");
}

TEST_F(StudentWindowTest, OfSeveralNewContactsTheFirstIsTheStudents) {
  constexpr ItemId slots = 2706, address = 2503, editContact = 1070, saveIt = 1062, addContact = 1063, back = 1061;
  ui.pick(slots, 3).click(editContact).type(last, "Berg").click(saveIt).click(addContact).type(last, "Cole");
  ui.click(saveIt).click(back).answer("A new contact was saved, but not added to this student").check([&] {
    EXPECT_THAT(ui.text(address), HasSubstr("Berg"));
  });
  ui.click(save).type(locker, "7").click(editContact).answer("Save changes?", "Yes").click(back);
  ui.type("smy").check([&] { EXPECT_EQ(ui.text(find), "smy"); }).click(done);  // the next student
  edit();
}

TEST_F(StudentWindowTest, ANewContactOfAStudentInUseIsNotLostSightOf) {
  std::optional<OtherEditor> editor;
  ui.pick(2706, 3).click(1070).type(1101, "Berg").check([&] { editor.emplace(names::Students, 2); });
  ui.click(1062).click(1061).answer("localhost has it open").answer("A new contact was saved");
  ui.click(done);
  edit();
}

TEST_F(StudentWindowTest, AStudentWithoutContactRecordGetsOne) {
  otherUser("DELETE FROM StuContactRefOther WHERE StuRefNum=7000002");
  otherUser("DELETE FROM StuContactRef WHERE StuRefNum=7000002");
  ui.answer("A missing Student Family Ref record was created").click(done).click(done);
  edit();
  edit();
}

TEST_F(StudentWindowTest, OpeningAndSteppingTakeADozenStatements) {  // on a slow connection, each one counts
  const TestDistrict allBuildings(TestDistrict::District);
  otherUser("UPDATE `1718_Students` SET DbBuildingNumber=12 WHERE QELRecordNumber=1");
  for (const int state : {1, 2, 4, 5, 6}) {
    StateSelector = static_cast<std::int16_t>(state);
    std::vector<std::string> statements;
    const auto count = [&] {
      EXPECT_LE(statements.size(), 12u) << state << testing::PrintToString(statements);
      statements.clear();
    };
    EditStudentPosition = 0;
    ui.check(count).key("PgDown").check(count).key("PgDown").check(count).click(done);  // the first is in building 12
    sqlFault = [&](std::string_view text) { return statements.emplace_back(text), false; };
    edit();
    sqlFault = {};
    EXPECT_EQ(EditStudentPosition, 3);
  }
}

TEST_F(StudentWindowTest, PrintingKeepsUnsavedEdits) {
  ui.type(last, "Zorn").click(1061).click(OK).system("print", "all").key("Return");
  ui.check([&] { EXPECT_EQ(ui.text(last), "Zorn"); }).click(save).click(done);
  edit();
  EXPECT_THAT(ui.printed.at(0), Contains("Name -  | Adams, Jo Marie  | Student # -  | 102"));
  EXPECT_EQ(saved(2).LastName, "Zorn");
}

TEST_F(StudentWindowTest, LongNumbersAreKeptWhole) {
  const struct {
    std::int16_t state;
    int pane;
    ItemId item;
    const char *typed, *afterwards;
  } cases[] = {{Nebraska, 1, 1135, "652005", "652005"},
               {Nebraska, 1, 1143, "652005", "652005"},
               {Nebraska, 5, 1147, "2380", "2380"}};
  for (const auto& c : cases) {
    StateSelector = c.state;
    ui.tab(panes, c.pane).type(c.item, c.typed).key("Tab").type(1116, Fmt("%d", c.item)).click(save);
    ui.check([&] { EXPECT_EQ(ui.text(c.item), c.afterwards) << c.item; }).click(done);
    edit();
  }
}

TEST_F(StudentWindowTest, ALanguageShowsOnlyWhatIsKnownOfIt) {
  constexpr ItemId code = 1147, name = 2734;
  const auto shows = [&](const char* both) {
    return [=, this] { EXPECT_EQ(ui.text(code) + "|" + ui.text(name), both); };
  };
  StateSelector = Nebraska;
  ui.tab(panes, 5).check(shows("1290|English")).pick(name, "Spanish").click(save).check(shows("|Spanish"));
  ui.type(code, "2380").click(save).check(shows("2380|")).type(code, "4170").check(shows("4170|Somali"));
  ui.click(save).type(code, "10").pick(name, "Somali").check(shows("4170|Somali"));
  ui.click(done);
  edit();
}

TEST_F(StudentWindowTest, NobodyInNebraskaHasMoreThanFullTime) {
  StateSelector = Nebraska;
  ui.tab(panes, 1).type(1121, "101").click(save).answer("from 0 to 100").type("100").click(save).click(done);
  edit();
  EXPECT_EQ(saved(2).County, 100);
}

TEST_F(StudentWindowTest, NebraskasProgramFactsAnswerToTheLetterOfIowasHistory) {
  StateSelector = Nebraska;
  ui.tab(panes, 6).key("Alt+E").click(OK).click(done);
  edit();
}

// Each round takes the next entry of every list.
TEST_F(StudentWindowTest, EveryCodeThatIsOfferedComesBack) {
  constexpr ItemId firstList = 2700, countries = 2711, languages = 2734;  // these two are stored as texts
  BuildingSelectedFlags = {1, 1, 1};                                      // only the district offers the buildings
  for (const int state : ServedStates) {
    StateSelector = static_cast<std::int16_t>(state);
    const DlgScope dialog(133);
    const FieldSwitches switches;
    auto lists = StudentFields(switches);
    std::erase_if(lists,
                  [](const auto& f) { return f.item < firstList || f.item == countries || f.item == languages; });
    for (int entry = 1, offering = 1; offering; ++entry) {
      offering = 0;
      StudentDraft student(2);
      ASSERT_TRUE(student.open());
      for (const auto& list : lists) {
        list.show(student.now);
        Combo_SetSelection(list.item, entry);
        const bool isCode = !Str_Trim(ui.text(list.item)).empty();  // a blank one may stand for the default
        if (Combo_GetSelection(list.item) == entry && isCode) offering += list.take(student.now);
      }
      FollowChanges(student.stored(), student.now);
      StudentRecords chosen = student.now;
      const bool losesSome = state == Wisconsin && entry == 1;  // no disability
      if (losesSome) ui.answer("no longer applies", "OK");
      ASSERT_TRUE(SaveStudent(student, false));
      if (losesSome) chosen = student.now;
      EXPECT_TRUE(saved(2) == chosen) << "state " << state << ", entry " << entry;
    }
  }
  StateSelector = Iowa;
  for (const CodeRow& entry : EnrollmentCode().rows)
    for (const CodeRow& exit : WithdrawalCode().rows) {
      const EnrollmentHistoryRecord chosen{.EntryCode = static_cast<std::uint8_t>(entry.code),
                                           .ExitCode = static_cast<std::uint8_t>(exit.code)};
      EnrollmentHistoryRecord read = chosen;
      NormaliseEnrollHist(read);
      ASSERT_EQ(read, chosen) << entry.code << " " << exit.code;
    }
}

TEST_F(StudentWindowTest, ABuildingWithoutStudentsBeginsWithOne) {
  TestDatabase_Run("DELETE FROM `" + std::string(TestDatabase_Login().dataSourceName) + "`.`1718_Students`");
  ASSERT_TRUE(RefreshMemoryList());
  ui.key("PgDown").check([&] { EXPECT_FALSE(ui.enabled(2800)); }).click(done);
  EditStudentData_Open(StudentWindow::Enter);
}

TEST_F(StudentWindowTest, IowaEditsPreschoolDataOfItsYoungest) {
  StateSelector = Iowa;
  Preferences.ShowPictureWindow = 1;
  SchoolDataRecord school;
  school.Lines[6].SchoolGradeData01 = 1;  // KG is a preschool
  ASSERT_EQ(SqlWriteAll_SysInfo_SchoolData(e, school), 0);
  ui.type(grade, "0").key("Tab").click(1083).pick(2706, 2).click(OK);
  ui.check([&] { EXPECT_THAT(ui.text(2589), HasSubstr("PK Funds: TI")); }).click(1066);
  ui.click(save).click(done);
  edit();
  Preferences.ShowPictureWindow = 0;
  EXPECT_EQ(saved(2).PkFundedBy_Title1, 1);
}
}  // namespace
