#include "grades/teacher_to_office/teacher_to_office.h"
#include "sql/locks.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "sql/tables/Sql_SB.h"
#include "state/minnesota/graduation/graduating_school.h"
#include "state/minnesota/graduation/high_standards.h"
#include "state/minnesota/graduation/imports/import_commands.h"
#include "state/minnesota/graduation/imports/teacher_standards.h"

using namespace BasicResult;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// The other building's database is reached through the data source "second".
class SecondBuildingStandards : public GraduatingSchool {
 protected:
  SecondBuildingStandards() {
    static const bool added = addDataSource();
    EXPECT_TRUE(added);
    TestDatabase_Run("CREATE OR REPLACE DATABASE " + database() + " CHARACTER SET latin1");
    Connection second;
    ok(second.open(errors, {"second", "root", ""}));
    const OtherTables there(2017, 5, second);
    for (const TableName* table : {&names::Standards_Basic, &names::Standards_High, &names::Standards_Narratives})
      ok(TableOf(*table)->create(errors));
    StandardsBasicRow renamed = bst(adams, 'R', PS);
    renamed.TestName = "Other name";
    store({bst(adams, 'R', PS), renamed, bst(77, 'R', PS), mca(adams, 'M', 8, "E"), mca(baker, 'M', 8, "D")});
    store({high(adams, "010401", 3), high(adams, "010401", 3)});
    ok(second.run(errors,
                  "INSERT INTO Standards_Basic (StuRefNum,RecordType,GradeLevel,ProfLevel) VALUES "
                  "(1001,1,7,230),(1004,1,7,230)"));  // the year 2022
    ok(second.run(errors, "INSERT INTO Standards_Narratives VALUES (1002,'From the middle school')"));
  }

  static std::string database() { return TestDatabase_Login().dataSourceName.str() + "_second"; }
  static bool addDataSource() {
    const fs::path ini = std::getenv("ODBCINI");
    std::string sources;
    return File_ReadAll(ini, sources) == noErr &&
           File_Replace(ini, sources + Fmt("[second]\nDRIVER=%s\nSOCKET=%s\nDATABASE=%s\nCHARSET=latin1\n",
                                           std::getenv("QEL_ODBC_DRIVER"), std::getenv("QEL_TEST_SOCKET"),
                                           database().c_str())) == noErr;
  }
  UiScript& logIn() { return ui.type(1101, "second").type(1102, "root").click(OK); }
};

class TeachersStandards : public GraduatingSchool {
 protected:
  TeachersStandards() {
    TestDatabase_Make({&names::IncomingStandardsMN});
    EXPECT_TRUE(LoadCourseData());
    store({high(adams, "040401", 0), high(adams, "040402", 2)});
    send("040401", 3);
    send("040401", 3);
    send("040402", 4);
    send("040403", 0);
    send("010401", 3, English);  // dropped
  }
  void send(const char* standard, int result, int course = Algebra) {
    run("INSERT INTO IncomingStandardsMN SET "
        "Year=2017,Building=5,TeacherNumber=2,StuRefNum=1001,StudentRecordNumber=2," +
        Fmt("CourseNumber=%d,TermNumber=%d,HighStandardNumber='%s',Result=%d,Date='2017-12-01',Status='E'", course,
            Term::Sem1, standard, result));
  }
};
}  // namespace

TEST_F(SecondBuildingStandards, ComeOverOnce) {
  const std::uint32_t dahl = join("Dahl", 10, 0);
  logIn().answer(
      "Basic Standards were updated for 2 students, MCAs for 2 students, High Standards for 1 student, and "
      "Narratives for 1 student.");
  ImportGradStandardsFrom2ndBuilding();
  logIn().answer(
      "updated for 0 students, MCAs for 0 students, High Standards for 0 students, and Narratives for 0 students.");
  ImportGradStandardsFrom2ndBuilding();
  EXPECT_THAT(testsOf(adams, BstRecord), ElementsAre(bst(adams, 'R', PS)));
  EXPECT_THAT(testsOf(baker, McaRecord), ElementsAre(mca(baker, 'M', 8, "D")));
  EXPECT_THAT(standardsOf(adams), ElementsAre(high(adams, "010401", 3)));
  EXPECT_EQ(GetStudentGradStandardYear(adams), 2019);
  EXPECT_EQ(GetStudentGradStandardYear(dahl), 2022);
  EXPECT_EQ(graduation::GetStudentNarrative(baker), "From the middle school");
  EXPECT_FALSE(SqlSecondConnection);
}

TEST_F(SecondBuildingStandards, AMissingTableCountsNobody) {
  TestDatabase_Run("DROP TABLE " + database() + ".Standards_High");
  logIn().answer("High Standards for 0 students, and Narratives for 1 student.");
  ImportGradStandardsFrom2ndBuilding();
}

TEST_F(SecondBuildingStandards, ComeWholeOrNotAtAll) {
  ui.type(1101, "nowhere").click(OK).answer("").click(Cancel).answer("Error logging in to second building.");
  ImportGradStandardsFrom2ndBuilding();

  const auto isAtNarratives = [](std::string_view text, const char* verb) {
    return text.starts_with(verb) && text.find("Standards_Narratives") != text.npos;
  };
  sqlFault = [&](std::string_view text) { return isAtNarratives(text, "INSERT"); };
  logIn().answer("refused");
  ImportGradStandardsFrom2ndBuilding();
  sqlFault = [&](std::string_view text) {  // the other server is lost midway
    if (isAtNarratives(text, "SELECT")) TestDatabase_KillConnection(SqlSecondConnection);
    return false;
  };
  logIn().answer("Nothing was imported.");
  ImportGradStandardsFrom2ndBuilding();
  sqlFault = {};

  lockAtAnotherDesk();
  logIn().answer("Unable to lock the standards");
  ImportGradStandardsFrom2ndBuilding();
  EXPECT_THAT(testsOf(adams, BstRecord), IsEmpty());
}

TEST_F(TeachersStandards, ArePostedWholeOrGoOnWaiting) {
  const auto before = standardsOf(adams);
  std::vector<std::string> leftOut;
  for (int failing = 1;; ++failing) {
    ASSERT_LT(failing, 50);
    sqlFault = [&, left = failing](std::string_view text) mutable {
      if (text.starts_with("ROLLBACK") || --left != 0) return false;
      ui.answer("");
      return true;
    };
    leftOut.clear();
    const Posted posted = ImportTeacherHighStandards(2, "Berg", leftOut);
    sqlFault = {};
    if (posted == Posted::Yes) break;
    ASSERT_EQ(posted, Posted::Failed);
    ASSERT_EQ(standardsOf(adams), before);
  }
  const auto posted = [](const char* standard, std::uint8_t result) {
    return StandardsHighRow{adams, standard, result, DayOf(2017, 12, 1), Algebra, "ALGEBRA", "Berg", "", 'E', 0, 2018};
  };
  EXPECT_THAT(standardsOf(adams),
              testing::UnorderedElementsAre(posted("040401", 3), high(adams, "040402", 2), posted("040402", 4)));
  EXPECT_THAT(leftOut, ElementsAre("Left out: standard 010401 for Adams, Jo in ENGLISH: not in this class."));
  EXPECT_EQ(ImportTeacherHighStandards(2, "Berg", leftOut), Posted::NothingWaiting);
}

TEST_F(TeachersStandards, ComeWithTeacherToOfficeUnlessSomebodyEdits) {
  const auto start = [&]() -> UiScript& { return ui.click(2404).click(1001).click(1002).click(OK); };
  start().answer("Grades were processed for 1 teacher.").click(OK);
  TeacherToOfficeImport();
  EXPECT_EQ(standardsOf(adams).size(), 3u);
  lockAtAnotherDesk();
  start().answer("Unable to lock the standards").answer("Someone else is editing graduation standards information");
  TeacherToOfficeImport();
}

TEST_F(TeachersStandards, ComeInOneRunWithStandardsAndBenchmarks) {
  TestDatabase_Make({&names::IncomingStandardsAndBenchmarks});
  for (TableName* table : AllTableNames())
    if (std::string_view(table->base()).starts_with("SB_")) TestDatabase_Make({table});
  SessionPrivileges.StandardsAndBenchmarks = makeChanges;
  for (const auto& [kind, key] : {std::pair(SBKind::SubjectArea, SBKey{"MA"}),
                                  {SBKind::BenchmarkGroup, {.group = "EL"}},
                                  {SBKind::ResultDef, {.area = "MA", .symbol = "A"}}})
    ok(SqlWriteByParent_SB(errors, kind, key, std::vector<SBDefinition>{{key, "Any"}}));
  run("INSERT INTO IncomingStandardsAndBenchmarks SET Year=2017,Building=5,TeacherNumber=3,StuRefNum=1001,"
      "SubjectAreaID='MA',StandardID='S1',ResultPercent=875,IsCalculated=1,IsUsed=1,IsStandardResult=1");
  ui.click(2404).click(1001).click(OK).answer("Grades were processed for 2 teachers.").click(OK);
  TeacherToOfficeImport();
  EXPECT_EQ(standardsOf(adams).size(), 3u);
  EXPECT_TRUE(TableLock(names::Lock_Standards).held());
}
