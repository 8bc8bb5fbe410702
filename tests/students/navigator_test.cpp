#include "students/windows/navigator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/built_in_menus.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "students/windows/student_picker.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr ItemId gradeItem = 2705, find = 1123, last = 1101, list = 2601, bar = 2800;

class NavigatorTest : public testing::Test {
 protected:
  void SetUp() override {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::Students});
    MemList_Set({});
    for (const auto& [n, name, grade] : std::initializer_list<std::tuple<int, const char*, int>>{
             {1, "Smith", 5}, {2, "Adams", 5}, {3, "Smythe", 7}, {4, "Young", 98}, {6, "Baker", 7}}) {
      StudentSummaryRecord s;
      s.LastName = name, s.FirstName = "Jo", s.Grade = static_cast<std::uint8_t>(grade), s.DbBuildingNumber = 5;
      s.StuRefNum = static_cast<std::uint32_t>(n), s.StudentID = 100 + n, s.IsInUse = true, s.IsMember = n != 6;
      store(n, s);
    }
  }
  void TearDown() override { MemList_Set({}); }

  static void store(int n, const StudentSummaryRecord& student) {
    SqlErrorList e;
    EXPECT_EQ(SqlSave_Students(e, student, n), 0) << e.message;
    MemList_Put(n, student);
  }

  void Run() {  // a minimal edit window: only the shown student's name can be changed
    const DlgScope dialog(90051);
    StudentNavigator steps({.leave =
                                [&] {
                                  const auto save = [&] {
                                    log.push_back("save");
                                    return true;
                                  };
                                  if (AskSaveChanges(changed, save, {.canCancel = false}) == Leaving::Stay)
                                    return false;
                                  changed = false;
                                  return mayLeave;
                                },
                            .preview = [&](int n) { log.push_back("preview " + NameOf(n)); },
                            .show =
                                [&](int n) {
                                  log.push_back(NameOf(n));
                                  DlgItem_SetTextNoFocus(last, NameOf(n));
                                  DlgItem_Show(last, n != lacking);
                                  return n != failing;
                                }},
                           gradeItem, 7801, find, bar);
    if (!steps.Start()) return;
    DlgItem_SelectText(find);
    for (;;) {
      const ItemId hit = Dlg_Modal();
      const Navigator::Did did = steps.Accept(hit);
      if (did == Navigator::Close || (did == Navigator::Nothing && hit == OK)) return;
      if (did == Navigator::Nothing && hit == last && Dlg_Event().what == DlgEvent::Changed) changed = true;
    }
  }
  static std::string NameOf(int n) { return MemoryList[static_cast<std::size_t>(n)].LastName.str(); }

  TestDistrict district;
  UiScript ui;
  std::vector<std::string> log;
  bool changed = false, mayLeave = true;
  int failing = 0, lacking = 0;  // can't be shown; has no name field
};

TEST_F(NavigatorTest, PageKeysStepAndStopAtTheEnds) {
  ui.key("PgUp").key("PgDown", 2).key("End").key("End").key("PgDown").key("Home").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Adams", "Baker", "Smith", "Smythe", "Smythe", "Smythe", "Adams"));
}

TEST_F(NavigatorTest, APageKeyLeavesTheCursorInItsField) {
  ui.click(last).key("PgDown").check([&] { EXPECT_EQ(DlgItem_WithFocus(), last); }).type("x");
  ui.check([&] { EXPECT_EQ(DlgItem_GetText(last), "x"); }).click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker"));

  lacking = 1;
  ui.type(last, "x").key("PgDown").answer("Save changes?", "Yes").check([&] { EXPECT_EQ(DlgItem_WithFocus(), find); });
  ui.click(OK);
  Run();
}

TEST_F(NavigatorTest, WhoIsShownStaysWhenOthersHaveCome) {
  ui.check([] {
    StudentSummaryRecord aaberg = MemoryList[2];
    aaberg.LastName = "Aaberg", aaberg.StuRefNum = 7;
    SqlErrorList e;
    EXPECT_EQ(SqlSave_Students(e, aaberg, 7), 0) << "at another desk";
    EXPECT_TRUE(RefreshMemoryList());
    EXPECT_EQ(EditStudentPosition, 2);
  });
  ui.key("PgDown").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker"));
}

TEST_F(NavigatorTest, TheNextWindowBeginsWithTheStudentShownLastElseWithTheFirst) {
  const auto next = [&] {
    ui.click(OK);
    Run();
    return log.back();
  };
  ui.key("PgDown");
  EXPECT_EQ(next(), "Baker");
  MemList_Put(2, {});
  EXPECT_EQ(next(), "Baker") << "after Adams, who came before him, has been deleted";
  StudentGradeChoice = 5;
  EXPECT_EQ(next(), "Smith") << "as he is not of this grade";
  StudentGradeChoice = AllGrades;
  StudentSummaryRecord smith = MemoryList[1];
  smith.DbBuildingNumber = 12;
  MemList_Put(1, smith);
  EXPECT_EQ(next(), "Baker") << "as he has left the building";
  MemList_Put(6, {});
  EXPECT_EQ(next(), "Smythe") << "as he has been deleted";
}

TEST_F(NavigatorTest, WhomNobodyFindsNothingIsDoneWith) {
  for (const char* typed : {"999", "smithson", "10o2", "0"})
    for (const char* goesOn : {"Tab", "Return", "Alt+L", "PgDown"})
      for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
        SCOPED_TRACE(std::string(typed) + " " + goesOn);
        log.clear();
        ui.stream(std::string(typed) + " " + goesOn + " 888 Return x", speed).answer(typed);
        ui.check([&] { EXPECT_EQ(DlgItem_WithFocus(), find); }).click(last).type("x").click(OK);
        Run();
        EXPECT_THAT(log, ElementsAre("Adams"));
      }
}

TEST_F(NavigatorTest, AClickIntoFindIsForAnotherName) {
  ui.type("102").key("Return").click(find).type("103").key("Return").click(last).click(find).type("101").key("Return");
  ui.click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Adams", "Smythe", "Smith"));  // the shown student is shown again
}

TEST_F(NavigatorTest, ANameIsFoundWithoutItsSignsAndAccents) {
  StudentSummaryRecord munoz = MemoryList[1];
  munoz.LastName = "Mu\xF1oz-O'Hara", munoz.StudentID = 107;
  MemList_Put(7, munoz);
  for (const char* typed : {"munoz", "mu\xF1oz-o", "Munoz O'Hara,j", "munozohara jo"}) {
    log.clear();
    ui.type(find, typed).key("Return").click(OK);
    Run();
    EXPECT_THAT(log.back(), "Mu\xF1oz-O'Hara") << typed;
    EditStudentPosition = 0;
  }
}

TEST_F(NavigatorTest, NothingIsTypedForTheFirstOfSeveralUnseen) {
  StudentSummaryRecord sister = MemoryList[3];
  sister.FirstName = "Zoe", sister.StudentID = 107;
  MemList_Put(7, sister);
  sister.FirstName = "Jo", sister.StudentID = 108;
  MemList_Put(8, sister);
  for (const char* typed : {"smythe Return Alt+L 888", "smythe Alt+L 888", "smythe,jo Tab 888"})
    for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
      ui.stream(typed, speed).answer("Several match \"smythe");
      ui.check([&] { EXPECT_EQ(ui.text(last), "Smythe"); }).key("PgDown").key("Alt+L").type("8").click(OK);
      Run();
      EXPECT_TRUE(std::exchange(changed, false)) << typed;
      EditStudentPosition = 0;
    }
}

TEST_F(NavigatorTest, ANumberMeansTheStudentOfTheList) {
  StudentSummaryRecord elsewhere = MemoryList[1];
  elsewhere.DbBuildingNumber = 12, elsewhere.StudentID = 103;
  MemList_Put(1, elsewhere);
  ui.type("103").key("Return").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Smythe"));

  ui.type(find, "103").click(OK);
  const DlgScope dialog(90051);
  CellList students = StudentPicker_Fill(list, find);
  while (StudentPicker_TypeAhead(students, find, Dlg_Modal()) || Dlg_Event().item != OK) continue;
  EXPECT_EQ(StudentPicker_Selected(students), 3);
}

TEST_F(NavigatorTest, WhomAnotherDeskHasAddedIsFound) {
  ui.key("PgDown").check([] {
    StudentSummaryRecord added = MemoryList[1];
    added.LastName = "Abbot", added.StudentID = 107;
    SqlErrorList e;
    EXPECT_EQ(SqlSave_Students(e, added, 7), 0) << e.message;
  });
  ui.type(find, "abb").key("Return").key("PgDown").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker", "Abbot", "Adams"));
}

TEST_F(NavigatorTest, ANumberMeansWhomAnotherDeskHasGivenItTo) {
  ui.type(find, "103").key("Return").check([] {
    SqlErrorList e;
    for (const auto [n, number] : {std::pair(3, 109), {6, 103}}) {
      StudentSummaryRecord student = MemoryList[static_cast<std::size_t>(n)];
      student.StudentID = number;
      EXPECT_EQ(SqlSave_Students(e, student, n), 0) << e.message;
    }
  });
  ui.type(find, "103").key("Return").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Smythe", "Baker"));
}

TEST_F(NavigatorTest, ANumberMeansWhoHasItAlsoAfterWhatWasShownIsLost) {
  ui.check([] {
    SqlErrorList e;
    TestDatabase_KillConnection(SqlDefaultConnection);
    Connection other;
    TestDatabase_Open(other);
    const std::string change = "UPDATE " + SqlName(names::Students) + " SET StudentID=";
    for (const char* each :
         {"109 WHERE QELRecordNumber=3", "103 WHERE QELRecordNumber=6", "110 WHERE QELRecordNumber=2"})
      EXPECT_EQ(other.run(e, change + each), 0) << e.message;
  });
  ui.type(find, "103").key("Return").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker"));
}

TEST_F(NavigatorTest, AfterReturnAnotherNameBegins) {
  ui.type("b").key("Return").type("smi").key("Return").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker", "Smith"));
}

TEST_F(NavigatorTest, WhoGoesOnAtOnceTypesIntoTheStudentFound) {
  ui.type("smi").key("Tab").type("x").check([&] { EXPECT_EQ(ui.text(last), "x"); });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Smith", "save", "Smythe"));
}

TEST_F(NavigatorTest, TheBarShowsNamesOnTheWayAndReadsOneStudent) {
  ui.drag(bar, {20, 5}, {1000, 5}).click(OK);
  Run();
  EXPECT_EQ(log.front(), "Adams");
  EXPECT_EQ(log.back(), "Smythe");
  EXPECT_EQ(log[log.size() - 2], "preview Smythe");
}

TEST_F(NavigatorTest, ARefusalKeepsTheStudentAndIsAskedOnce) {
  mayLeave = false;
  ui.type(last, "x").drag(bar, {20, 5}, {1000, 5}).answer("Save changes?", "No");
  ui.check([&] { EXPECT_EQ(EditStudentPosition, 2); }).key("PgDown").type(find, "smi").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams"));
}

TEST_F(NavigatorTest, GradesWithoutStudentsLeadBackToAll) {
  ui.click(last).pick(gradeItem, 1).check([] { EXPECT_EQ(DlgItem_WithFocus(), find); });  // the same again
  ui.pick(gradeItem, "7").key("End").pick(gradeItem, "Adults").pick(gradeItem, "3");
  ui.answer("There are no students in the selected Grade.").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Baker", "Smythe", "Young", "Adams"));
  EXPECT_EQ(StudentGradeChoice, 99);

  MemList_Set({});  // only adults
  StudentSummaryRecord adult;
  adult.LastName = "Young", adult.Grade = AdultGrade, adult.DbBuildingNumber = 5, adult.IsInUse = true;
  MemList_Put(4, adult);
  log.clear();
  ui.click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Young"));
}

TEST_F(NavigatorTest, AStudentWhoCantBeShownLeadsBackToTheOneBefore) {
  failing = 3;
  ui.key("End").click(OK);
  Run();
  EXPECT_THAT(log, ElementsAre("Adams", "Smythe", "Adams"));
  failing = 2;
  Run();
  EXPECT_EQ(log.back(), "Adams");
  MemList_Set({});
  ui.answer("This building has no students.");
  Run();
}

TEST_F(NavigatorTest, PickerFindsByNameNumberAndArrows) {
  std::vector<int> picked;
  ui.check([&] { EXPECT_THAT(ui.rows(list), ElementsAre("Adams, Jo ", "Baker, Jo ", "Smith, Jo ", "Smythe, Jo ")); });
  ui.type(find, "smy").key("Up").type(find, "102").key("Up").key("Down").type(find, "999").key("Tab").answer("999");
  ui.type(find, "106").click(OK);
  const DlgScope dialog(90051);
  CellList students = StudentPicker_Fill(list, find);
  List_SelectRow(students, 0);
  while (StudentPicker_TypeAhead(students, find, Dlg_Modal()) || Dlg_Event().item != OK)
    if (picked.empty() || picked.back() != StudentPicker_Selected(students))
      picked.push_back(StudentPicker_Selected(students));
  EXPECT_THAT(picked, ElementsAre(2, 1, 3, 1, 0, 2, 6, 0, 6));
}
}  // namespace
