#include <gmock/gmock.h>

#include "platform/alerts.h"
#include "platform/files.h"
#include "result_lines.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/locks.h"
#include "sql/tables/Sql_LockTables.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/students.h"
#include "support/ui_script.h"
#include "testscores/import/import_command.h"
#include "testscores/import/result_layout.h"
#include "testscores/import/score_posting.h"
#include "testscores/import/student_match.h"
#include "testscores/student_scores.h"

using namespace testscores;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {
using Lines = std::vector<std::string>;
constexpr ItemId category = 2701, firstName = 1001, lastName = 1002, firstScore = 1005, secondScore = 1006, mca = 1028,
                 date = 1101, list = 2601;
constexpr std::uint32_t adams = 1, baker = 2;
constexpr std::uint8_t makeChanges = 1, readOnly = 2;

class ScoreImport : public testing::Test {
 protected:
  ScoreImport() {
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::TestScores, &names::Standards_Basic});
    for (const TableName* lock : {&names::Lock_TestScoresFile, &names::Lock_Standards})
      EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, *lock)));
    EXPECT_TRUE(SqlSucceeded(SqlDefaultConnection.run(errors, "DROP TABLE IF EXISTS TestScores_180201_090000")));
    StateSelector = Minnesota;
    SessionPrivileges.Grades = SessionPrivileges.StateReporting = makeChanges;
    std::vector students{StudentSummaryRecord(), TestStudent(adams, "Adams"), TestStudent(baker, "Baker"),
                         TestStudent(3, "Baker"), TestStudent(4, "Elsewhere")};
    students[adams].MarssAlternateID = "0625000000001";
    students[adams].SocialSecurityNumber = "123456789";
    students[baker].FirstName = "Alana";
    students[3].FirstName = "Alan";
    students[3].BirthYear = 2001;
    students[3].BirthMonth = 3;
    students[3].BirthDate = 5;
    students[3].StudentID = 0;
    students[4].DbBuildingNumber = 12;
    for (int number = 1; number < std::ssize(students); ++number) store(number, students[number]);
  }
  ~ScoreImport() override { MemList_Set({}); }

  // Starts with the dialog's OK.
  UiScript& import(const std::string& bytes) {
    const fs::path path = fs::temp_directory_path() / Fmt("results %d.txt", ++files);
    EXPECT_EQ(File_Replace(path, bytes), noErr);
    return ui.click(OK).system("file", path.string()).answer("Make sure to use the original file");
  }
  UiScript& expectList(testing::Matcher<Lines> rows) {
    return ui.check([=, this] { EXPECT_THAT(ui.rows(list), rows); }).click(OK);
  }
  void store(int number, const StudentSummaryRecord& student) {
    EXPECT_TRUE(SqlSucceeded(SqlSave_Students(errors, student, number)));
    MemList_Put(number, student);
  }
  void setGrade(std::uint32_t number, std::uint8_t grade) {
    StudentSummaryRecord student = MemoryList[number];
    student.Grade = grade;
    store(static_cast<int>(number), student);
  }
  static Lines stored(std::uint32_t student) {
    Lines lines;
    const StudentScores held = ReadStudentTestScores(student).value();
    for (const TestScoreRec& score : held.scores)
      lines.push_back(Fmt("%s %s Gr%s %s", score.Test.c_str(), FormatTestScoreDate(score.Date, score.DateType).c_str(),
                          score.Grade.c_str(), score.Score.c_str()));
    return lines;
  }

  const TestDistrict district;
  const FixedClock clock{{2018, 2, 1, 9}};
  SqlErrorList errors;
  UiScript ui;
  int files = 0;
};

TEST_F(ScoreImport, FindsStudentsByTheCriteriaAlone) {
  using enum TestImportType;
  using enum ImportIDKind;
  const auto byName = [](TestImportType type, bool birthDate = false) {
    return TestImportContext{.type = type, .matchBirthDate = birthDate};
  };
  const auto byId = [](ImportIDKind kind, TestImportType type = Nwea) {
    return TestImportContext{type, kind, false, false, false, true};
  };
  const std::tuple<TestImportContext, ResultRecord, std::uint32_t> cases[] = {
      {byName(Act), {"BAKER", "ALAN"}, 3},
      {byName(Act), {"BAKER", "ALANIS"}, 0},
      {byName(Act), {"BAKER", "AL"}, 0},
      {byName(Act), {"Elsewhere", "Jo"}, 0},
      {byName(Dibels), {"BAKER", "ALAN"}, 3},
      {byName(Sat, true), {"Baker", "Alan", "", "", "03", "05", "01"}, 3},
      {byName(Itbs, true), {"Baker", "Alan", "", "", "3", "", "2001"}, 3},
      {byName(IowaAssessments, true), {"Baker", "Alan", "", "", "3", "6", "2001"}, 0},
      {byName(IowaAssessments, true), {"Adams", "Jo"}, 0},
      {byId(SocialSecurityNumber), {.studentId = "123-45-6789"}, adams},
      {byId(StudentNumber), {.studentId = " 002"}, baker},
      {byId(StudentNumber), {.studentId = "none"}, 0},
      {byId(StateId), {}, 0},
      {byId(StateId, Plan), {.studentId = "0625000000001  "}, adams},
      {{.type = MnDsr, .idKind = StateId}, {"Other", "Name", "0625000000001"}, adams},
  };
  for (int n = 0; const auto& [criteria, record, expected] : cases) {
    const StudentSummaryRecord* student = StudentMatch(criteria).find(record);
    EXPECT_EQ(student ? student->StuRefNum : 0, expected) << "case " << n;
    ++n;
  }
}

TEST_F(ScoreImport, OfNamesakesTakesTheOneInTheGradeOfTheTestOrNobody) {
  setGrade(baker, 1);
  setGrade(3, 11);
  const Seconds1904 thisYear = DateOf(2017, 10, 1), lastYear = DateOf(2017, 4, 1);
  struct {
    const char *lastName, *firstName, *grade;
    Seconds1904 date;
    std::uint32_t expected;
    const char* listed = "";
  } const cases[] = {{"BAKER", "ALAN", "11", thisYear, 3},
                     {"BAKER", "ALAN", "10", lastYear, 3},
                     {"BAKER", "ALAN", "1", thisYear, baker},
                     {"BAKER", "ALAN", "11", lastYear, 0, "x: fits students 2 (grade 1), 0 (grade 11)"},
                     {"ADAMS", "JO", "9", lastYear, adams},  // has repeated grade 9
                     {"ADAMS", "JO", "11", thisYear, 0, "x: fits student 1 (grade 9)"}};
  for (const auto& c : cases) {
    const ResultRecord record{
        .lastName = c.lastName, .firstName = c.firstName, .grade = c.grade, .listedAs = "x", .date = c.date};
    const StudentSummaryRecord* student = StudentMatch(TestImportContext{}).find(record);
    EXPECT_EQ(student ? student->StuRefNum : 0, c.expected) << c.lastName << c.grade << " " << Date_ToText(c.date);
    if (!c.expected) EXPECT_THAT(PostImportedTestScores({record}, {}).unmatched, ElementsAre(c.listed));
  }
}

TEST_F(ScoreImport, FindsNamesThatAreWrittenInLettersAlone) {
  const char* const names[] = {"O'Brien", "Mc Gee", "De La Cruz", "O'Dell", "Odell"};
  for (int number = 5; const char* name : names) {
    StudentSummaryRecord student = TestStudent(number, name);
    student.FirstName = "D'Andre";
    store(number++, student);
  }
  struct {
    const char *lastName, *firstName;
    std::uint32_t expected;
  } const cases[] = {{"OBRIEN", "DANDRE", 5}, {"MCGEE", "DANDRE", 6},  {"DELACRUZ", "D'ANDRE", 7},
                     {"BRIEN", "DANDRE", 0},  {"ODELL", "D'ANDRE", 9}, {"O'DELL", "D'ANDRE", 8},
                     {"O DELL", "D'ANDRE", 0}};
  for (const auto& [lastName, firstName, expected] : cases) {
    const StudentSummaryRecord* student =
        StudentMatch(TestImportContext{}).find({.lastName = lastName, .firstName = firstName});
    EXPECT_EQ(student ? student->StuRefNum : 0, expected) << lastName;
  }
}

TEST_F(ScoreImport, TellsWhatItLeftOutAndAddsNothingTheSecondTime) {
  setGrade(adams, 12);
  const std::string own = FixedLine(783, ActOfAdams), stranger = FixedLine(783, With({{3, "ZED  "}}, ActOfAdams));
  const auto cut = [](const std::string& line) { return line.substr(0, 700) + "\n"; };
  const std::string file = own + stranger + stranger + FixedLine(783, With({{249, "X"}}, ActOfAdams)) +
                           FixedLine(783, With({{249, "Y"}}, ActOfAdams)) + cut(own) + cut(stranger);
  ui.click(OK).answer("Please specify the student matching criteria.").click(firstScore);
  import(file).answer("first student listed in this file is JO ADAMS", "No").answer("does not seem to contain ACT");
  for (const int created : {1, 0}) {
    import(file).answer("JO ADAMS", "Yes").answer("Unexpected ACT test type X").answer("were not found as actual");
    expectList(
        ElementsAre("Gr11  12345678  ZED, JO", testing::StartsWith("Line 4: Unexpected ACT test type X"),
                    testing::StartsWith("Line 5: "),
                    "Line 6: It has 700 characters, but 783 are expected.  The scores that it has were imported.",
                    "Line 7: It has 700 characters, but 783 are expected."));
    expectList(ElementsAre("Type of test imported: ACT", Fmt("File used for import: results %d.txt", files),
                           "Records in import file: 5", "Matching criteria: First Name/Last Name/",
                           "Records with no match (Grade 11): 3", Fmt("Test score records created: %d", created),
                           Fmt("Duplicate test scores (not imported): %d", 2 - created),
                           "Problems in lines of the file: 4"));
  }
  ui.click(Cancel);
  ImportTestScoresCommand();
  EXPECT_THAT(stored(adams), ElementsAre("80100201 04/16 Gr11 24"));
}

TEST_F(ScoreImport, AsksOnceForADateAndSkipsOtherGrades) {
  const Places line{{6, "8"}, {7, "01/05/2018"}, {8, "Adams"}, {9, "Jo"}, {20, "12"}};
  ui.pick(category, "ITBS").click(firstScore);
  import(FieldsLine(173, '|', line) + FieldsLine(173, '|',
                                                 With({{6, "9"},
                                                       { 20,
                                                         "13" }},
                                                      line)))
      .answer("import record: 01/05/2018.")
      .answer("default test date", "Yes")
      .type(date, "1/6/18")
      .click(OK);
  expectList(ElementsAre("All test results records had a matching student in your QEL database."));
  expectList(IsSupersetOf({"Records with unexpected date formats: 2",
                           "Students in file with grade levels out of range (not imported): 1"}));
  ui.click(Cancel);
  ImportTestScoresCommand();
  EXPECT_THAT(stored(adams), ElementsAre("03200003 01/06/18 Gr8 12"));
}

TEST_F(ScoreImport, OfDibelsTakesDateAndYearFromTheDialog) {
  for (const std::uint32_t student : {adams, baker}) setGrade(student, 1);
  ui.pick(category, "DIBELS Next").click(firstScore).click(OK).answer("Please specify the testing date.");
  ui.type(date, "1/2/3/4").click(OK).answer("Test date must be").type(date, "9/5/16").pick(2708, "2016-2017");
  import("Last,First,Student_ID,Year_K,FSF_K_End\nAdams,Jo,,2016,30\nBaker,Alana,,2017,31\n").click(OK);
  expectList(IsSupersetOf({"Requested: FSF - where available", "Testing Year specified: 2016"})).click(Cancel);
  ImportTestScoresCommand();
  EXPECT_THAT(stored(adams), ElementsAre("11400010 09/05/16 Gr0 30"));
  EXPECT_THAT(stored(baker), IsEmpty());
}

TEST_F(ScoreImport, OfMinnesotaCorrectsScoresAndPassesMainResultsOn) {
  ui.pick(category, "Minnesota Test Results from DSR File").click(firstScore).click(secondScore).click(mca);
  ui.check([&] { EXPECT_FALSE(ui.enabled(firstName) || ui.enabled(lastName)); });
  import(FieldsLine(228, '\t', DsrOfAdams)).click(OK).click(OK);
  expectList(Contains("Number of BST/GRAD or MCA test records created:  1"));
  import(FieldsLine(228, '\t', With({{ 86, "4200" }}, DsrOfAdams))).click(OK);
  expectList(IsSupersetOf({"Test score records created: 0", "Updated test score records: 1"})).click(OK).click(Cancel);
  ImportTestScoresCommand();
  EXPECT_THAT(stored(adams), ElementsAre("99990012 04/12/17 Gr8 42"));
  EXPECT_EQ(ReadStudentTestScores(adams)->results.at(0).TestScore, 850);
}

TEST_F(ScoreImport, NeedsTheRightAndTheLock) {
  std::optional<TableLock> atAnotherDesk(names::Lock_TestScoresFile);
  ui.click(firstScore);
  import("\xEF\xBB\xBF" + FixedLine(783, ActOfAdams)).answer("JO ADAMS", "Yes").answer("").click(Cancel).answer("ead");
  ImportTestScoresCommand();
  atAnotherDesk.reset();
  SessionPrivileges.Grades = readOnly;
  ImportTestScoresCommand();
  EXPECT_THAT(stored(adams), IsEmpty());
}

TEST_F(ScoreImport, AStudentWhoFailsCostsTheOthersNothing) {
  const auto record = [](const char* last, const char* first, const char* score) {
    return ResultRecord{.lastName = last,
                        .firstName = first,
                        .scores = {{.IsUsed = true, .Test = "80100201", .Score = "20"},
                                   {.IsUsed = true, .Test = "80100204", .Score = score}}};
  };
  ASSERT_TRUE(SqlSucceeded(SqlDefaultConnection.run(errors, "ALTER TABLE TestScores ADD CHECK (Score <> 'bad')")));
  ui.answer("");
  const Posting posting =
      PostImportedTestScores({record("Adams", "Jo", "bad"), record("Baker", "Alana", "21")}, {.matchBirthDate = false});
  EXPECT_THAT(posting.notStored, ElementsAre("Adams, Jo: the scores could not be stored."));
  EXPECT_EQ(posting.createdCount, 2);
  EXPECT_THAT(stored(adams), IsEmpty());
  EXPECT_EQ(stored(baker).size(), 2u);
}

TEST_F(ScoreImport, CountsOnlyWhatWasCommitted) {
  const ResultRecord record{.lastName = "Adams", .firstName = "Jo", .scores = {{.IsUsed = true, .Test = "80100201"}}};
  Posting posting;
  SqlFault_EachStatement(
      [&] {
        ui.answer("");
        posting = PostImportedTestScores({record}, {.matchBirthDate = false});
        return posting.notStored.empty();
      },
      [&](int) { EXPECT_EQ(posting.createdCount + stored(adams).size(), 0u); });
  WarningBox("For the answer that the last attempt has left.");
  EXPECT_EQ(stored(adams).size(), 1u);
}
}  // namespace
