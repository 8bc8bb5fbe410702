#include "state/minnesota/student_data/marss_student_window.h"

#include "marss_school.h"
#include "sql/other_tables.h"
#include "state/minnesota/last_year/last_end_of_year.h"
#include "state/minnesota/student_data/marss_student.h"
#include "support/other_editor.h"

namespace {
constexpr ItemId grid = 1201, save = 1061, readOnly = 2715, gifted = 1001, lep = 1004, lepDate = 1103, economic = 2805,
                 dayName = 2503;
enum Column {
  InUse = 1,
  Start,
  End,
  Grade,
  Resident,
  Percent = 7,
  Location = 10,
  EndCode,
  Attended,
  Pseo = 14,
  PseoHours,
  Transporting = 19
};

class MarssStudentWindow : public MarssSchool {
 protected:
  MarssStudentWindow() {
    store(pupil(1, "Berg"));
    store(pupil(2, "Olson"));
  }
  UiScript& enter(int row, Column column, const char* text) {
    return ui.cell(grid, {row, column}).type(text).key("Tab");
  }
  static GeneralStudentRow generalOf(int number) {
    GeneralStudentRow general;
    EXPECT_TRUE(ReadStudentRecord_GeneralData(number, general));
    return general;
  }
};

TEST_F(MarssStudentWindow, LinesAreAddedCheckedAndSavedWithTheStudent) {
  ui.cell(grid, {1, InUse}).check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.cell(grid, {0, End}).type("120").check([&] { EXPECT_EQ(ui.text(dayName), "Mon 12/25/17"); });
  enter(0, Location, "4").answer("Last location code is edited on the Edit Student Attendance screen.");
  enter(0, Transporting, "11").cell(grid, {1, InUse});
  enter(1, End, "300").answer("from 0 to 255").type("255").key("Tab");
  enter(1, Grade, "21").answer("Enter a grade").type("10").key("Tab").type("2050");
  enter(1, EndCode, "45").answer("0 to 37, 40 to 42").type("50").key("Tab").type("12.34");
  ui.click(lep).type(lepDate, "3/4").pick(economic, 3).key("Alt+F").key("PgDown").answer("Save changes?", "Yes");
  ui.click(gifted).click(OK).answer("Save changes?", "No");
  MarssStudentWin_Open();

  Lines expected{line(1, 120), line(121, 255, 16)};
  expected[0].TransportingDistNum = expected[1].TransportingDistNum = 11;
  expected[1].ResidentDistrictNumber = 2050;
  expected[1].StatusEndCode = 50;
  expected[1].DaysAttended = 123;
  EXPECT_EQ(linesOf(1), expected);
  EXPECT_EQ(generalOf(1).ResidentDistrict, 2050);
  EXPECT_EQ(generalOf(1).MN_EconomicIndicator, 2);
  EXPECT_EQ(Date_ToText(MemoryList[1].EllPlacementDate), "03/04/18");
  EXPECT_FALSE(MemoryList[2].IsGifted);

  ui.key("PgUp");
  enter(0, Resident, "7").cell(grid, {1, InUse}).click(lep).click(save).click(OK);
  MarssStudentWin_Open();
  EXPECT_EQ(linesOf(1).size(), 1u);
  EXPECT_EQ(generalOf(1).ResidentDistrict, 2050);
  EXPECT_EQ(MemoryList[1].EllPlacementDate, 0u);
}

TEST_F(MarssStudentWindow, BehindAPageKeyComesTheNextStudentsValue) {
  const auto percent = [](int who) { return linesOf(who).at(0).PercentEnrolled; };
  struct {
    const char* where;
    ItemId item;
    const char* before;
    std::function<int(int who)> read;
  } const cases[] = {{"field", 1107, "Ctrl+A", [](int who) { return Num_FromText(generalOf(who).NativeLanguage); }},
                     {"open cell", grid, "Ctrl+A", percent},
                     {"selected cell", grid, "Esc PgDown PgUp", percent}};
  int value = 40;
  for (const auto& [where, item, before, read] : cases) {
    SCOPED_TRACE(where);
    item == grid ? ui.cell(grid, {0, Percent}) : ui.click(item);
    ui.stream(Fmt("%s %d PgDown", before, value + 1), UiScript::OneByOne).answer("Save changes?", "Yes");
    ui.stream(Fmt("%d PgUp", value + 2), UiScript::OneByOne).answer("Save changes?", "Yes").click(OK);
    MarssStudentWin_Open();
    EXPECT_EQ(read(1), value + 1);
    EXPECT_EQ(read(2), value + 2);
    value += 10;
  }
  ui.click(lep).type(lepDate, "9/1/17").key("PgDown").answer("Save changes?", "Yes").check([] {
    EXPECT_EQ(DlgItem_WithFocus(), 1101) << "the next one has no such date";
  });
  ui.click(OK);
  MarssStudentWin_Open();
}

TEST_F(MarssStudentWindow, TheFirstLineTakesNothingThatItWouldLoseAgain) {
  enter(0, Start, "20").answer("\"20\" can't be used here.").key("Escape");
  enter(0, Grade, "10").answer("has the student's grade, 9.").key("Escape");
  enter(0, PseoHours, "40").answer("Only a student with a Y").key("Escape");
  enter(0, Pseo, "Y").type("40").key("Tab");
  enter(0, Pseo, "N");  // the hours go with it
  enter(0, Percent, "999");
  enter(0, Start, "20").click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); }).click(OK);
  MarssStudentWin_Open();
  MarssStatusLine stored = line(20, 0);
  stored.PercentEnrolled = 999;
  EXPECT_EQ(linesOf(1), Lines{stored});
}

TEST_F(MarssStudentWindow, AFailedSaveKeepsTheEditsAndStoresNothing) {
  ui.click(gifted).check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.click(OK).answer("Save changes?", "Yes").answer("Error writing to MARSS file.").check([&] {
    EXPECT_TRUE(ui.enabled(save));
    EXPECT_FALSE(MemoryList[1].IsGifted);
  });
  ui.click(OK).answer("Save changes?", "No");
  MarssStudentWin_Open();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_FALSE(MemoryList[1].IsGifted);
  EXPECT_EQ(linesOf(1), Lines{line(1, 0)});
}

TEST_F(MarssStudentWindow, AStudentIsSavedWholeOrNotAtAll) {
  AttendanceRec attendance;
  std::optional<Draft<marss::StudentData>> student;
  const auto edit = [&] {
    student.emplace(marss::kindOf(1, attendance));
    ASSERT_TRUE(student->open());
    student->now.IsGifted = student->now.MN_WardOfState = student->now.lines[0].IsHomeBound = true;
  };
  const auto save = [&] {
    const bool saved = student->save();
    sqlFault = {};
    EXPECT_EQ(MemoryList[1].IsGifted, saved);
    EXPECT_TRUE(RefreshMemoryList());
    EXPECT_EQ(MemoryList[1].IsGifted + generalOf(1).MN_WardOfState + linesOf(1).at(0).IsHomeBound, saved ? 3 : 0);
    return saved;
  };
  edit();
  SqlFault_EachStatementTold(ui, save, [&](int) { edit(); });
}

TEST_F(MarssStudentWindow, AfterALostConnectionNobodyIsOverwritten) {
  Connection other;
  TestDatabase_Open(other);
  ui.click(gifted).check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    ASSERT_EQ(other.run(errors, "UPDATE `1718_Students` SET LockerNumber='Z9' WHERE QELRecordNumber=1"), 0);
    ASSERT_EQ(other.run(errors, "UPDATE `1718_Marss` SET IsHomeBound=1 WHERE StuRefNum=1"), 0);
  });
  ui.click(save).click(OK);
  MarssStudentWin_Open();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_TRUE(MemoryList[1].IsGifted && linesOf(1).at(0).IsHomeBound);
  EXPECT_EQ(MemoryList[1].LockerNumber, "Z9");
}

TEST_F(MarssStudentWindow, WhomOthersHaveOpenOrWithoutTheRightNothingChanges) {
  OtherEditor other(names::Students, 1);
  ui.cell(grid, {0, End}).type("9").answer("localhost has it open.").check([&] {
    EXPECT_THAT(ui.rows(readOnly), testing::ElementsAre("READ-ONLY | localhost has this student open."));
    other.change("IsGifted=1 WHERE QELRecordNumber=1");
    other.leave();
  });
  ui.cell(grid, {0, End}).type("9").answer("Someone else has changed this student in the meantime.").check([&] {
    EXPECT_THAT(ui.rows(readOnly), testing::ElementsAre());
    EXPECT_TRUE(DlgItem_GetCheck(gifted));
    other.change("DbBuildingNumber=12 WHERE QELRecordNumber=2");
  });
  ui.key("Alt+F").key("PgDown").answer("Olson, Jo has moved to").click(OK);
  MarssStudentWin_Open();

  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::ReadOnly);
  ui.pick(economic, 2).answer("Make Change access to student Sensitive data").click(OK);
  MarssStudentWin_Open();

  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.check([&] { EXPECT_FALSE(ui.visible(economic)); }).click(gifted).answer("").click(OK);
  MarssStudentWin_Open();
  EXPECT_EQ(linesOf(1), Lines{line(1, 0)});
}

TEST_F(MarssStudentWindow, TheFirstLineTakesOverFromLastYearsLast) {
  MarssStatusLine last = line(91, 175);
  last.StateAidCategory = 7;
  last.SpecialEdEvalStatus = 4;
  {
    const OtherTables lastYear(2016, 5);
    TestDatabase_Make({&names::Students, &names::Marss});
    ASSERT_EQ(SqlInsert_Students(errors, TestStudent(1, "BERG"), 8), 0);
    ASSERT_EQ(SqlInsert_Students(errors, TestStudent(2, "Another"), 9), 0);
    ASSERT_EQ(SqlWriteStudents_Marss(errors, {{1, {line(1, 90), last}}, {2, {last}}}), 0);
  }
  for (const char* summary : {"updated for 1 of 1 student.", "updated for 0 of 1 student."}) {
    ui.answer("the 17-18 initial MARSS status line", "Yes").answer(summary);
    UpdateMarssStatusFromLastEoy();
  }
  EXPECT_EQ(linesOf(1).at(0).StateAidCategory, 1);
  EXPECT_EQ(linesOf(1).at(0).SpecialEdEvalStatus, 4);
  EXPECT_EQ(linesOf(2), Lines{line(1, 0)});
}
}  // namespace
