#include "staff/star/staff_windows.h"

#include <gmock/gmock.h>

#include "platform/files.h"
#include "session/built_in_menus.h"
#include "session/preferences.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Contacts.h"
#include "staff/advisors/advisees_window.h"
#include "staff/advisors/advisor_lists.h"
#include "staff/staff_records.h"
#include "staff/star/assignments_window.h"
#include "staff/teachers/teacher_prints.h"
#include "staff/teachers/teachers_rooms_window.h"
#include "staff/teachers_rooms.h"
#include "support/database.h"
#include "support/district.h"
#include "support/other_editor.h"
#include "support/students.h"
#include "support/ui_script.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
// The teachers Berg (1) and Lund (2), and the room Gym (7).
class StaffWindows : public testing::Test {
 protected:
  StaffWindows() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Open(otherDesk);
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    TestDatabase_Make({&names::Staff_Licensed, &names::Staff_Nonlicensed, &names::Staff_Assignments, &names::Students,
                       &names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::Courses,
                       &names::CourseSections});
    TeacherRoomTables tables;
    tables.TeacherNames = {"", "Berg", "Lund"};
    tables.TeacherLogins[1] = {"berg", "secret"};
    for (TeacherDemographic& teacher : tables.TeacherDemographics) teacher = {.TeacherID = 500, .SortGroup = 7};
    tables.RoomNames[7] = "Gym";
    tables.RoomSites[7] = 12;
    EXPECT_TRUE(SaveTeachersAndRooms(tables));
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    StateDataWritableFlag = true;
    StateSelector = Minnesota;
    MemList_Set({});
  }
  ~StaffWindows() override { EXPECT_FALSE(SqlDefaultConnection.inTransaction); }

  void enroll(int number, const char* lastName, int advisor, char sex = 'F') {
    StudentSummaryRecord student = TestStudent(number, lastName);
    student.Gender = sex;
    student.Homeroom = static_cast<std::uint8_t>(advisor);
    TestStudent_Store(student);
  }
  template <class Record>
  static Record employ(const char* lastName) {
    Record person;
    person.StaffLastName = lastName;
    EXPECT_TRUE(AddStaffRecord(person));
    return person;
  }
  static std::vector<std::string> licensedNames() {
    std::vector<std::string> found;
    const auto people = ReadLicensedStaffList();
    for (const LicensedStaffRec& person : people.value()) found.push_back(person.StaffLastName.str());
    return found;
  }
  void otherDeskHolds(const TableName& table) {
    EXPECT_TRUE(SqlSucceeded(otherDesk.run(errors, "START TRANSACTION")));
    EXPECT_TRUE(SqlSucceeded(
        otherDesk.rows(errors, "SELECT * FROM " + SqlName(table) + " LOCK IN SHARE MODE", {}, [](auto) {})));
  }
  void failOnce(std::string start) {
    ui.check([=] {
      sqlFault = [=, failed = false](std::string_view text) mutable {
        return text.starts_with(start) && !std::exchange(failed, true);
      };
    });
  }
  void TearDown() override { sqlFault = nullptr; }
  std::string written() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    return text;
  }

  const TestDistrict district;
  const fs::path file = fs::temp_directory_path() / "staff.txt";
  Connection otherDesk;
  SqlErrorList errors;
  UiScript ui;
};

TEST_F(StaffWindows, TeachersAreTypedDownTheListAndOutliveAFailedSave) {
  constexpr ItemId rooms = 2602, teacherId = 1112, active = 1001, save = 1062;
  ui.key("Up", 2).type("Bergstrom").key("Down").type("Lundy").type(teacherId, "2000000000").row(rooms, 7);
  ui.answer("Teacher ID must be").type(teacherId, "200000000").click(active).row(rooms, 8).type("Gym");
  ui.row(rooms, 7).type("Pool").key("Return").type("Annex");
  failOnce("INSERT");
  ui.click(save).answer("").click(OK).answer("Save changes?", "Yes");
  EditTeachersAndRooms();
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[1], "Bergstrom");
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[2], "Lundy");
  EXPECT_EQ(CurrentAdminInfo->TeacherDemographics[2],
            (TeacherDemographic{.TeacherID = 200000000, .SortGroup = 7, .Active = 1}));
  EXPECT_EQ(CurrentAdminInfo->RoomNames[7], "Pool");
  EXPECT_EQ(CurrentAdminInfo->RoomNames[9], "Annex");

  OtherEditor other(names::SysInfo_Teachers);
  ui.key("Alt+T").type("lundy").key("Return");
  ui.check([&] { EXPECT_EQ(ui.text(1105), "Lundy"); }).type("X").answer("localhost has it open").check([&] {
    other.change("Teacher='Jones' WHERE TeacherNumber=2");
    other.leave();
  });
  ui.type("X")
      .answer("has changed the teachers and rooms")
      .check([&] { EXPECT_EQ(ui.text(1105), "Jones"); })
      .type("Smith");  // replaces it
  ui.click(OK).answer("Save changes?", "Yes");
  EditTeachersAndRooms();
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[2], "Smith");
}

TEST_F(StaffWindows, KeysLeadToTheTeacherWhoStandsBelowHoweverTheListIsSorted) {
  constexpr ItemId teachers = 2601;
  constexpr int name = 1;
  for (const char* down : {"Down", "PgDown"}) {
    ASSERT_TRUE(LoadAllTeachersAndRooms());
    TeacherRoomTables tables = *CurrentAdminInfo;
    tables.TeacherNames = {"", "Berg", "Lund", "Dahl", "Carl"};
    ASSERT_TRUE(SaveTeachersAndRooms(tables));
    ui.heading(teachers, name).row(teachers, 1).type("Zimmer").key(down).type("Carlson").key(down).type("Dahlberg");
    ui.click(OK).answer("Save changes?", "Yes");
    EditTeachersAndRooms();
    tables.TeacherNames = {"", "Zimmer", "Lund", "Dahlberg", "Carlson"};
    EXPECT_EQ(CurrentAdminInfo->TeacherNames, tables.TeacherNames) << down;
  }
}

TEST_F(StaffWindows, APageKeyLeadsToTheSameFieldOfTheNextTeacher) {
  constexpr ItemId username = 1108;
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  TeacherRoomTables tables = *CurrentAdminInfo;
  tables.TeacherNames[5] = "Moe";  // 3 and 4 are free
  ASSERT_TRUE(SaveTeachersAndRooms(tables));
  ui.key("PgUp", 2)
      .type(username, "lund")
      .key("PgDown")
      .type("moe")
      .key("PgDown")
      .type("moe2")
      .key("PgUp", 2)
      .type("b");
  ui.click(OK).answer("Save changes?", "Yes");
  EditTeachersAndRooms();
  std::vector<std::string> names;
  for (int n = 0; n < 7; ++n) names.push_back(CurrentAdminInfo->TeacherLogins[n].Username.str());
  EXPECT_THAT(names, ElementsAre("", "b", "lund", "", "", "moe2", ""));
  ui.type("x").key("Backspace").click(OK);  // changes nothing
  EditTeachersAndRooms();
}

TEST_F(StaffWindows, WhoTypesAtOnceRenamesNobodyAndGetsNobodysClasses) {
  const struct {
    int last;  // all from 1 on have names, except those who have left
    std::vector<int> left, newcomers;
  } cases[] = {{9, {4}, {10, 11}}, {98, {4, 6}, {99, 4}}, {99, {4, 6}, {4, 6}}, {99, {}, {0}}};
  for (const auto& [last, left, newcomers] : cases) {
    TeacherRoomTables tables;
    for (int n = 1; n <= last; ++n)
      if (std::ranges::count(left, n) == 0) tables.TeacherNames[n] = tables.RoomNames[n] = "Old";
    ASSERT_TRUE(SaveTeachersAndRooms(tables));
    ui.answer("ID was defaulted");
    for (const int n : newcomers) ui.type(Fmt("New %d", n)).key("Return");
    ui.key("Alt+R");
    for (const int n : newcomers) ui.key("Return").type(Fmt("New %d", n));
    ui.click(OK).answer("Save changes?", "Yes");
    EditTeachersAndRooms();
    for (const int n : newcomers) tables.TeacherNames[n] = tables.RoomNames[n] = Fmt("New %d", n);
    EXPECT_EQ(CurrentAdminInfo->TeacherNames, tables.TeacherNames) << last;
    EXPECT_EQ(CurrentAdminInfo->RoomNames, tables.RoomNames) << last;
  }
}

TEST_F(StaffWindows, ReturnLeavesTheRoomsWhereTheNextClickIsAimed) {
  constexpr ItemId rooms = 2602;
  constexpr int firstFree = 60;  // far below the visible rows
  constexpr Point inFirstRow{30, 5};
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  TeacherRoomTables tables = *CurrentAdminInfo;
  for (int room = 0; room < firstFree; ++room) tables.RoomNames[room] = std::to_string(100 + room);
  ASSERT_TRUE(SaveTeachersAndRooms(tables));
  ui.row(rooms, 7).type("Pool").key("Return").clickAt(rooms, inFirstRow).type("Hall").key("Return").type("Annex");
  ui.click(OK).answer("Save changes?", "Yes");
  EditTeachersAndRooms();
  EXPECT_EQ(CurrentAdminInfo->RoomNames[7], "Pool");
  EXPECT_EQ(CurrentAdminInfo->RoomNames[0], "Hall");
  EXPECT_EQ(CurrentAdminInfo->RoomNames[firstFree], "Annex");

  ui.stream("Alt+R Down Return Attic Return Loft Alt+T Return Dahl", UiScript::OneByOne);
  ui.click(OK).answer("Save changes?", "Yes");
  EditTeachersAndRooms();
  EXPECT_EQ(CurrentAdminInfo->RoomNames[firstFree + 1], "Attic");
  EXPECT_EQ(CurrentAdminInfo->RoomNames[firstFree + 2], "Loft");
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[3], "Dahl");  // number 0 is nobody
}

TEST_F(StaffWindows, NoTeacherGetsTheLoginOfAnotherWhoWasEnteredAtTheSameTime) {
  constexpr ItemId username = 1108, save = 1062;
  ui.type("Smith").type(username, "smith").check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    const std::string theirs =
        "UPDATE " + SqlName(names::SysInfo_Teachers) + " SET Teacher='Jones' WHERE TeacherNumber=3";
    EXPECT_TRUE(SqlSucceeded(otherDesk.run(errors, theirs)));
  });
  ui.click(save).answer("changed the teachers and rooms", "No").click(OK);
  EditTeachersAndRooms();
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[3], "Jones");
  EXPECT_EQ(CurrentAdminInfo->TeacherLogins[3], TeacherLogin());
}

TEST_F(StaffWindows, AReaderChangesNoTeacherAndSeesNoPassword) {
  constexpr ItemId passwordView = 2503, printDemographic = 1063, printPasswords = 1065;
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  SessionPrivileges.Passwords = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.type("X").answer("read-only").check([&] {
    EXPECT_EQ(ui.text(passwordView), "****");
    EXPECT_FALSE(ui.visible(printPasswords));
  });
  ui.system("print", "all").click(printDemographic);
  ui.system("print", "text").system("file", file.string()).click(printDemographic).answer("successfully").click(OK);
  EditTeachersAndRooms();
  EXPECT_THAT(ui.printed[0], testing::AllOf(Contains(HasSubstr("berg")), Not(Contains(HasSubstr("secret")))));
  EXPECT_THAT(written(), HasSubstr("\r\n1\tA\t\t\t\tBerg\tberg\t\t500\t\r\n"));
}

TEST_F(StaffWindows, TheRoomListHasTheSiteWithoutAHeading) {
  ui.system("file", file.string()).system("file", file.string());
  EXPECT_TRUE(ExportTeachersAndRoomsFiles());
  EXPECT_THAT(written(), testing::StartsWith("Room Num\tRoom Name\r\n0\t\t000\r\n"));
  EXPECT_THAT(written(), HasSubstr("\r\n7\tGym\t012\r\n"));
}

TEST_F(StaffWindows, AClickAssignsAStudentUnlessAnotherDeskHoldsHim) {
  constexpr ItemId students = 2601, advisees = 2602, count = 2703;
  enroll(1, "Adams", 2);
  enroll(2, "Baker", 1);
  const NoLockWait refusedAtOnce;
  ui.key("Space").check([&] {  // on the first row, where the window opens
    EXPECT_THAT(ui.rows(advisees), ElementsAre("Adams, Jo", "Baker, Jo"));
    EXPECT_THAT(ui.rows(students)[0], testing::EndsWith("X"));
  });
  ui.key("Down").key("Space").check([&] { otherDeskHolds(names::Students); });
  ui.row(advisees, 0).answer("busy or locked").check([&] { EXPECT_EQ(ui.text(count), "1"); }).click(OK);
  AssignAdvisees();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_EQ(MemoryList[1].Homeroom, 1);
  EXPECT_EQ(MemoryList[2].Homeroom, 0);
}

TEST_F(StaffWindows, ATypedNameOnlyAssignsAndASecondClickGivesTheFormerAdvisorBack) {
  constexpr ItemId students = 2601;
  enroll(1, "Adams", 2);
  enroll(2, "Baker", 1);
  ui.type("adams").key("Return").type("baker").key("Return").row(students, 0).click(OK);
  AssignAdvisees();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_EQ(MemoryList[1].Homeroom, 2);
  EXPECT_EQ(MemoryList[2].Homeroom, 1);
}

TEST_F(StaffWindows, NoAdvisorIsChangedWhoIsNotMeant) {
  constexpr ItemId students = 2601, advisor = 2701;
  enroll(1, "Van Berg", 2);
  enroll(2, "Van Dam", 2);
  enroll(3, "Young", 1);
  ui.type("van d").key("Return").check([&] {  // the first blank belongs to the name
    otherDesk.run(errors,
                  "UPDATE " + SqlName(names::Students) + " SET Homeroom=IF(StuRefNum=3,2,3) WHERE StuRefNum<>2");
  });
  for (const int row : {2, 0}) ui.row(students, row).answer("Another user has changed the advisor of");
  ui.type("yong, j")
      .click(advisor)
      .answer("\"yong, j\" was not found")
      .pick(advisor, 1)
      .row(students, 0)
      .answer("Choose an advisor")
      .pick(advisor, 2)
      .click(OK);
  AssignAdvisees();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_THAT((std::vector<int>{MemoryList[1].Homeroom, MemoryList[2].Homeroom, MemoryList[3].Homeroom}),
              ElementsAre(3, 1, 2));
}

TEST_F(StaffWindows, AdvisorListsHaveAPageAnAdvisorAndALineAContact) {
  enroll(1, "vang", 1, 'M');
  enroll(2, "Baker", 1);
  enroll(3, "Adams", 2);
  StudentContactRef links{.StuRefNum = 3};
  links.Slots[0] = {1, true, true, true, 1};
  links.Slots[1] = {2, true, true, true, 1};
  const std::vector<ContactRecord> parents{{1, "", "Eve", "Adams", "5 Elm St"}, {2, "", "Al", "Adams"}};
  ASSERT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, parents)) &&
              SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
  Preferences.AdvisorListItems = {};
  ui.row(2601, 1).row(2601, 2).click(1001).click(1007).click(OK).system("print", "all").click(OK);
  AdvisorListsCommand();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_THAT(ui.printed[0], ElementsAre(testing::_, "Advisor #  1 - Berg | 2 Students ( 1 Girl / 1 Boy )",
                                         "Name | # | Family Name", HasSubstr("1 | Baker"), HasSubstr("2 | vang")));
  EXPECT_EQ(ui.printed[1].back(), "Al Adams");

  ui.row(2601, 2).click(1008).click(OK).system("print", "text").system("file", file.string()).click(OK);
  AdvisorListsCommand();
  EXPECT_THAT(written(),
              testing::EndsWith("Student ID\tFamily Name\tAddress\t\r2\tLund\tAdams\tJo\t\t3\tEve Adams\t5 Elm St\t\r"
                                "2\tLund\tAdams\tJo\t\t3\tAl Adams\t\t\r"));
}

constexpr ItemId find = 1101, lastName = 1102, add = 1061, erase = 1062, save = 1063;

TEST_F(StaffWindows, LicensedStaffAreAddedInOrderAndFoundAfterASave) {
  constexpr ItemId birthDate = 1107, gender = 1109, newStaff = 1111;
  for (const char* name : {"Smythe", "Jones", "Smith"}) employ<LicensedStaffRec>(name);
  ui.click(add).type("Adams").type(gender, "m").type(newStaff, "7").key("Tab").answer("Enter 0 to 6 or 8.").type("8");
  ui.type(birthDate, "10/21").key("Tab").answer("Enter a date").type("10/21/93");
  ui.check([] { employ<LicensedStaffRec>("Zahn"); });  // takes the next number
  ui.type(find, "smith").key("Return").answer("Save changes?", "Yes").check([&] {
    EXPECT_EQ(ui.text(lastName), "Smith");
  });
  ui.click(add).type("Never").click(OK).answer("Save changes?", "No");
  OpenLicensedStaffWindow();
  EXPECT_THAT(licensedNames(), ElementsAre("Adams", "Jones", "Smith", "Smythe", "Zahn"));
  const LicensedStaffRec adams = ReadLicensedStaffList()->front();
  EXPECT_EQ(adams.Birthdate, "19931021");
  EXPECT_EQ(adams.Gender, "M");
  EXPECT_EQ(adams.NewLicStaffNum, 8);
}

TEST_F(StaffWindows, TheSliderLeadsToThoseWhoWereJustAdded) {
  constexpr ItemId slider = 2800;
  for (const char* name : {"Adams", "Jones"}) ui.type(lastName, name).click(add).answer("Save changes?", "Yes");
  ui.check([&] { EXPECT_TRUE(ui.enabled(slider)); }).click(OK).answer("Save changes?", "No");
  OpenLicensedStaffWindow();
}

TEST_F(StaffWindows, ASaveAsksBeforeItReplacesWhatAnotherDeskHasChanged) {
  employ<LicensedStaffRec>("Jones");
  ui.type(lastName, "Johns").check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    const std::string theirs = "UPDATE " + SqlName(names::Staff_Licensed) + " SET StaffLastName='Johnson'";
    EXPECT_TRUE(SqlSucceeded(otherDesk.run(errors, theirs)));
  });
  ui.click(save).answer("Someone else has changed this record", "No");
  ui.check([&] { EXPECT_EQ(ui.text(lastName), "Johnson"); }).click(OK);
  OpenLicensedStaffWindow();
  EXPECT_THAT(licensedNames(), ElementsAre("Johnson"));
}

TEST_F(StaffWindows, WhomAnotherDeskHasDeletedIsNeitherShownNorSaved) {
  for (const char* name : {"Adams", "Jones", "Smith"}) employ<LicensedStaffRec>(name);
  const auto isDeleted = [&](const char* name) {
    return [&, name] {
      otherDesk.run(errors,
                    Fmt("DELETE FROM %s WHERE StaffLastName='%s'", SqlName(names::Staff_Licensed).c_str(), name));
    };
  };
  ui.key("PgDown").check(isDeleted("Smith")).key("PgDown").answer("This record no longer exists.");
  ui.check([&] { EXPECT_EQ(ui.text(lastName), "Jones"); }).type(lastName, "Johns").check(isDeleted("Jones"));
  ui.click(save).answer("This record no longer exists.").click(OK).answer("Save changes?", "No");
  OpenLicensedStaffWindow();
  EXPECT_THAT(licensedNames(), ElementsAre("Adams"));
}

TEST_F(StaffWindows, AssignmentsBelongToThePersonShownAndGoWithHim) {
  constexpr ItemId code = 1105, name = 2501, list = 2601;
  employ<LicensedStaffRec>("Jones");
  const LicensedStaffRec smith = employ<LicensedStaffRec>("Smith & Co");
  ui.key("PgDown")
      .check([&] { EXPECT_THAT(ui.text(name), testing::StartsWith("Smith & Co,")); })
      .click(add)
      .type(code, "111");
  failOnce("INSERT");
  ui.click(save).answer("").click(save).click(add).type(code, "222").row(list, 0).answer("Save changes?", "No");
  ui.type(code, "333").key("Alt+F").key("PgUp").answer("Save changes?", "Yes").click(OK);
  OpenStaffAssignmentsWindow();
  EXPECT_THAT(*ReadStaffAssignmentsOfStaff(smith.Index),
              ElementsAre(testing::Field(&StaffAssignmentRec::AssignCode, 333)));

  failOnce("DELETE FROM " + SqlName(names::Staff_Licensed));
  ui.key("PgDown")
      .click(erase)
      .answer("Delete Smith & Co,  (this staff record and its assignments)", "Yes")
      .answer("")
      .click(OK);
  OpenLicensedStaffWindow();
  EXPECT_EQ(ReadStaffAssignmentsOfStaff(smith.Index)->size(), 1u);
  ui.key("PgDown").click(erase).answer("Delete Smith & Co,  (this staff record and its assignments)", "Yes").click(OK);
  OpenLicensedStaffWindow();
  EXPECT_THAT(licensedNames(), ElementsAre("Jones"));
  EXPECT_TRUE(ReadStaffAssignmentsOfStaff(smith.Index)->empty());
  EXPECT_GT(employ<LicensedStaffRec>("Moe").Index, smith.Index);  // since another user may still show Smith
}

TEST_F(StaffWindows, TwoDesksCanEditLicensedStaffAtTheSameTime) {
  for (const char* name : {"Adams", "Jones"}) employ<LicensedStaffRec>(name);
  EXPECT_TRUE(SqlSucceeded(otherDesk.run(errors, "START TRANSACTION")));
  const std::string first = "SELECT * FROM " + SqlName(names::Staff_Licensed) + " WHERE RecordNum=1 LOCK IN SHARE MODE";
  EXPECT_TRUE(SqlSucceeded(otherDesk.rows(errors, first, {}, [](auto) {})));
  ui.check([&] { EXPECT_EQ(ui.text(lastName), "Adams"); }).key("PgDown").type(lastName, "Johns").click(save);
  ui.check([&] {
    TestDatabase_Run("INSERT INTO " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::Staff_Licensed) +
                     " (RecordNum,StaffLastName) VALUES (3,'Zahn')");
  });
  ui.type(find, "zahn").key("Return").check([&] { EXPECT_EQ(ui.text(lastName), "Zahn"); }).click(OK);
  OpenLicensedStaffWindow();
  EXPECT_THAT(licensedNames(), ElementsAre("Adams", "Johns", "Zahn"));
}

TEST_F(StaffWindows, StaffWhomAnotherDeskHoldsOrAReaderSeesAreNotChanged) {
  constexpr ItemId nonlicensedName = 1103;
  employ<NonlicensedStaffRec>("Cook");
  const OtherEditor other(names::Staff_Nonlicensed, 1);
  ui.type(nonlicensedName, "X").answer("This record is in use.");
  ui.check([&] { EXPECT_EQ(ui.text(nonlicensedName), "Cook"); }).click(OK);
  OpenNonlicensedStaffWindow();
  StateDataWritableFlag = false;
  SessionPrivileges.StateReporting = static_cast<std::uint8_t>(RightLevel::ReadOnly);
  ui.type(nonlicensedName, "X")
      .answer("read-only")
      .check([&] { EXPECT_EQ(ui.text(nonlicensedName), "Cook"); })
      .click(OK);
  OpenNonlicensedStaffWindow();
}
}  // namespace
