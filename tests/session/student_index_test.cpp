#include "session/student_index.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "session/admin_info.h"
#include "session/session.h"
#include "session/title_one.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
using testing::Test;

struct Student {
  int recordNumber;
  const char *last, *first;
  std::uint8_t grade;
  int building = 1;
  std::uint8_t homeroom = 0;
};

StudentSummaryRecord record(const Student& s) {
  StudentSummaryRecord r;
  r.LastName = s.last, r.FirstName = s.first, r.Grade = s.grade, r.DbBuildingNumber = s.building,
  r.Homeroom = s.homeroom;
  r.StudentID = 100 + s.recordNumber, r.StuRefNum = 4'000'000'000u + static_cast<std::uint32_t>(s.recordNumber);
  r.IsInUse = true;
  return r;
}

class StudentIndexTest : public Test {
 protected:
  void SetUp() override {
    LoggedInBuildingText = "1";
    BuildingSelectedFlags = {0, 1};
    MemList_Set({});
    for (const Student& s : {Student{1, "Smith", "Bob", 9, 1, 7},
                             {2, "garcia lopez", "Ana", 5, 1, 9},
                             {4, "Garcia", "Zoe", 5, 1, 8},
                             {5, "Adams", "Cy", 98},
                             {7, "Young", "Di", 0, 2},
                             {8, "O'Neil", "Ed", 12, 1, 7}})
      MemList_Put(s.recordNumber, record(s));
  }
  void TearDown() override {
    MemList_Set({});
    LoggedInBuildingText = "";
    BuildingSelectedFlags = {};
  }
};

TEST_F(StudentIndexTest, ListsStudentsOfTheBuildingByName) {
  using List = std::vector<int>;
  EXPECT_EQ(StuIndex_BuildForGrade(AllGrades, true), (List{4, 2, 8, 1}));
  EXPECT_EQ(StuIndex_BuildForGrade(5, true), (List{4, 2}));
  EXPECT_EQ(StuIndex_BuildForGrade(98, true), List{});
  EXPECT_EQ(StuIndex_BuildForGrade(98, false), List{5});
  EXPECT_EQ(MemList_CountInBuilding(), 5);
  BuildingSelectedFlags = {1, 1, 1};
  LoggedInBuildingText = "";
  EXPECT_EQ(StuIndex_BuildForGrade(0, true), List{7});
  EXPECT_EQ(MemList_DistinctBuildings(), (List{1, 2}));

  List all{1, 2, 4, 8};
  std::ranges::sort(all, CompareStudents_GradeName);
  EXPECT_EQ(all, (List{4, 2, 1, 8}));
  std::ranges::sort(all, CompareStudents_HomeroomName);
  EXPECT_EQ(all, (List{8, 1, 4, 2}));
}

TEST_F(StudentIndexTest, FindsStudentsAfterEveryChange) {
  EXPECT_EQ(MemList_FindStudent(4'000'000'008u), 8);
  StudentSummaryRecord s = MemoryList[4];
  s.LastName = "Zimmer";
  s.MiddleName = "Ida";
  MemList_Put(4, s);
  EXPECT_EQ(StuIndex_BuildForGrade(AllGrades, true).back(), 4);
  EXPECT_EQ(StudentNameKey(4), "ZIMMER, ZOE IDA");
  s.IsInUse = false;
  MemList_Put(4, s);
  EXPECT_EQ(MemList_FindStudent(s.StuRefNum), 0);
  MemList_Put(20, record({20, "New", "Ina", 3}));
  EXPECT_EQ(MemList_FindStudent(MemoryList[20].StuRefNum), 20);
  EXPECT_FALSE(MemList_IsValidIndex(21) || MemList_IsValidIndex(0));
}

TEST(GradeTexts, SayGradeAndKindergartenGroup) {
  struct Case {
    std::uint8_t grade, group;
    const char *code, *twoDigits, *level;
    int index;
  };
  for (const Case& c : {Case{0, 0, "0", "00", "KG", 6},
                        {0, 1, "0", "00", "KA", 0},
                        {0, 6, "0", "00", "HK", 5},
                        {0, 9, "0", "00", "KG", 6},
                        {5, 1, "5", "05", "5", 11},
                        {12, 0, "12", "12", "12", 18},
                        {98, 0, "A", "A", "A", 6},
                        {13, 0, "??", "??", "??", 6}}) {
    SCOPED_TRACE(c.grade * 100 + c.group);
    StudentSummaryRecord s;
    s.Grade = c.grade, s.KindergartenGroup = c.group;
    EXPECT_EQ(GradeCodeText(c.grade), c.code);
    EXPECT_EQ(GradeCodeText2Digit(c.grade), c.twoDigits);
    EXPECT_EQ(GradeLevelText(s), c.level);
    EXPECT_EQ(GradeLevelIndex(s), c.index);
  }
  for (const int grade : {0, 12, 98, 99}) EXPECT_EQ(PopupItemToGrade(GradeToPopupItem(grade)), grade);
}

TEST_F(StudentIndexTest, TakesTitleOneFromTheBuildingOrTheStudent) {
  BuildingTable[1].NumberText = "1";
  BuildingCount = 2;
  struct Case {
    int state, building;
    char ofGrade;
    TitleOneFlags flags;
  };
  GeneralStudentRow general;
  general.MN_TitleOneParticipation = 'Y';
  general.IsTitle1Math = true;
  for (const Case& c : {Case{1, 1, 'A', {}},
                        {1, 1, 'C', {true, true, false}},
                        {1, 1, 'Y', {false, true, false}},
                        {4, 1, 'Y', {true, true, true}},
                        {4, 1, 'A', {false, true, true}},
                        {1, 2, 'A', {false, true, true}}}) {
    SCOPED_TRACE(c.ofGrade);
    AdminInfoOfBuilding(1)->SchoolData.Lines[11].TitleOne = c.ofGrade;
    EXPECT_EQ(Stu_StateReportingFlags(record({1, "", "", 5, c.building}), general, c.state), c.flags);
  }
  ClearAdminInfo();
  BuildingCount = 0;
}

TEST_F(StudentIndexTest, ReadsAllStudentsInOneStatementOrKeepsTheOldOnes) {
  TestDatabase_Open();
  RegisterTableNames(2017);
  TestDatabase_Make({&names::Students});
  SqlErrorList e;
  ASSERT_EQ(SqlDefaultConnection.run(
                e,
                "INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum,LastName,FirstName,IsInUse,Grade,"
                "DbBuildingNumber,GeneralStateID,EnrollmentType,LepPart,EllExitDate) "
                "SELECT seq,seq+1000,CONCAT('Name',seq%977),CONCAT('F',seq),1,seq%13,1,'X1',99,0,'2018-01-02' "
                "FROM seq_1_to_10000"),
            0)
      << e.message;
  std::vector<std::string> statements;
  sqlFault = [&](std::string_view text) { return statements.emplace_back(text), true; };
  {
    UiScript ui;
    ui.answer("");
    EXPECT_FALSE(RefreshMemoryList());
  }
  EXPECT_EQ(StudentNameKey(1), "SMITH, BOB");

  statements.clear();
  sqlFault = [&](std::string_view text) { return statements.emplace_back(text), false; };
  ASSERT_TRUE(RefreshMemoryList());
  sqlFault = {};
  EXPECT_EQ(statements.size(), 1u);
  EXPECT_EQ(StuIndex_BuildForGrade(AllGrades, true).size(), 10'000u);
  EXPECT_EQ(MemList_FindStudent(11'000), 10'000);
  const StudentSummaryRecord& s = MemoryList[1];
  EXPECT_EQ(std::tuple(s.GeneralStateID.str(), s.EnrollmentType, s.EllExitDate), std::tuple("", 1, 0u));
}
}  // namespace
