#include "../reporting_school.h"
#include "sql/tables/Sql_TestScores.h"
#include "state/iowa/iowa_commands.h"

namespace {
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

class IowaFiles : public ReportingSchool<Iowa> {
 protected:
  using ReportingSchool::ReportingSchool;
  static constexpr ItemId endOfYear = 1061, problems = 2601;

  void exportAll(const char* processed) {
    ui.click(OK);
    chooseFile().click(OK).answer("resident county").answer(processed);
    CreateDeptOfEducationFile_IA();
  }
  std::string columns(std::size_t line, std::size_t first, std::size_t last) const {  // numbered from 1
    const std::vector<std::string> all = Str_Split(lines().at(line - 1), '|');
    std::string text = all.at(first - 1);
    for (std::size_t n = first; n < last; ++n) text += "|" + all.at(n);
    return text;
  }
};

TEST_F(IowaFiles, AStudentWithRemovalStaysAndCourses) {
  storeCourse("ENGLISH 9", "01001G10012");
  Pupil ann = pupil(1, "O'Neil\tB");
  ann.lunch = 'R';
  ann.general.Program1 = "007";
  ann.personal.GraduationDate = date(5, 20, 2018);  // without a diploma category
  ann.stays = {
      {.ResidentDistrict = 81,
       .ResidentCounty = 7,
       .FTE = 100,
       .EntryCode = 1,
       .ExitCode = 1,
       .EntryDate = date(8, 21, 2017),
       .ExitDate = date(9, 2, 2017),  // a Saturday
       .DestinationLocation = "1359",
       .DestinationCode = 1},
      {.ResidentDistrict = 1234, .FTE = 50, .EntryCode = 1, .EntryDate = date(4, 22, 2018), .EntryType = "01822"},
      {.FTE = 100, .EntryCode = 1, .EntryDate = date(6, 1, 2018)}};
  ann.mark(2, AbsU, AbsU);
  ann.mark(3, Pres, AbsE);
  ann.grades.slots[0] = {45, 1};
  ann.grades.slots[1] = {45, 2};
  store(ann);
  ASSERT_TRUE(WriteStudentRecord_Removals(1, {{date(10, 3, 2017), 'S', 'P', 25}}));
  Pupil leftOut = pupil(2);
  leftOut.IsLeftOutOfStateReports = true;
  store(leftOut);

  exportAll("7 records for 1 students were processed.");
  EXPECT_THAT(
      lines(),
      ElementsAre(
          "TH|03/27/2018|14:25:09|705005509|2018|delimiter=0x09|12340000||020717",
          "SD|9000000001|0109|1|Ann|O Neil B|01/09/2004|09|0|0|0|0|0|1|F|300007|08/15/2016|0|0|0|99||99|0|1|0|||0|0|"
          "99|0|0|0|0||99|99|99|eng|99|99|99|||99|99|0|99|99|99|99|0.0||99|0.0||0|0|0|0|0|0|0|99|||99|99|99|007|0|0",
          "ES|9000000001|0109||S|P|2.5|10/03/2017|N|0",
          "EP|9000000001|0109|08/21/2017||1|99|0|1.00|10|1.5|1|0081|07|||0|99||99|09/02/2017|1|99|1|13590000|0",
          "EP|9000000001|0109|04/22/2018|01822|1|99|0|0.50|5|0.0|0|1234|00|||0|99||99|||99|99||1",
          "EP|9000000001|0109|06/01/2018||1|99|0|1.00|0|0.0|0|0000|00|||0|99||99|||99|99||2",
          "CR|9000000001|0109|ENGLISH 9|45A|0|1|01001G05012||0|1|1|300007|12340000|0.000|1",
          "CR|9000000001|0109|ENGLISH 9|45B|0|1|01001G05022||0|2|0|300007|12340000|0.000|1", "TT|705005509|9"));
}

TEST_F(IowaFiles, PreschoolAndKindergarten) {
  school.Lines[0] = {1, 0};   // KA is preschool
  school.Lines[6] = {2, 26};  // KG takes STAR
  storeSchool();
  for (const int number : {1, 2, 3}) {
    Pupil child = pupil(number, Fmt("Child%d", number).c_str(), 0);
    child.KindergartenGroup = number == 1;
    child.general.PreschoolProgramOneType = number == 3 ? 1 : 3;
    child.general.PreschoolProgramOneHours = 125;
    child.general.PreschoolProgramOneSession = "AM ";
    child.general.PkFundedBy_Title1 = 1;
    child.general.PreschoolAttendance = 2;
    store(child);
  }
  const TestScoreRec scores[] = {
      {2, 0, true, "85000100", "", "310"}, {2, 0, true, "85000100", "", "415"}, {2, 0, true, "11100002", "", "999"}};
  ASSERT_EQ(SqlWriteStudent_TestScores(errors, 2, scores), 0);
  exportAll("6 records for 3 students");
  EXPECT_EQ(columns(2, 8, 8) + columns(2, 18, 18) + columns(4, 8, 8) + columns(4, 18, 18), "PK0KG2");
  EXPECT_EQ(columns(2, 52, 67), "3|12.5|AM|99|0.0||0|0|0|0|1|0|0|99||");
  EXPECT_EQ(columns(4, 52, 67), "3|12.5|AM|99|0.0||0|0|0|0|0|0|0|26|415|");
  EXPECT_EQ(columns(6, 52, 67), "99|0.0||99|0.0||0|0|0|0|0|0|0|99||");
}

TEST_F(IowaFiles, ChecksNameStudentsAndCancelLeavesNoFile) {
  Pupil senior = pupil(1, "Zahn", 12), sharedOut = pupil(2, "Berg", 12), child = pupil(3, "Aas", 0);
  senior.personal.EntryDateDistrict = sharedOut.personal.EntryDateDistrict = 0;
  senior.LepPart = 2;
  sharedOut.general.BuildingNumber = sharedOut.general.ResidentDistrict = 0;
  sharedOut.stays = {{.EntryCode = 1, .ExitCode = 10}};
  child.personal.GraduationDate = date(6, 1, 2018);
  for (const Pupil& made : {senior, sharedOut, child}) store(made);
  const auto finds = [&](const char* message, const char* who) -> UiScript& {
    return ui.check([=, this] {
      EXPECT_EQ(ui.text(2501), message);
      EXPECT_THAT(ui.rows(problems), ElementsAre(HasSubstr(who)));
    });
  };
  ui.click(endOfYear).click(OK);
  finds("1 student is in Building Number 0.", "Berg").click(OK);
  finds("1 student is missing an Entry Date.", "Zahn").click(OK);
  finds("1 student is missing a Resident District Number.", "Berg").click(OK);
  finds("1 student has ELL Status but Primary Language is English.", "Zahn").click(OK);
  ui.answer("Day # 180 Fri 04/27/18.  Student Attendance and Membership", "Yes");
  finds("1 student below grade 12 has a Graduation Date.", "Aas").click(OK);
  finds("1 senior is missing a Graduation Date.", "Zahn").click(OK);
  finds("1 grade zero group that is in use does not have a grade translation set.", "KG");
  ui.click(1061).system("print", "all").click(OK).click(Cancel);
  CreateDeptOfEducationFile_IA();
  EXPECT_THAT(ui.printed.at(0), Contains("Grade zero groups with no translation set."));
}

TEST_F(IowaFiles, AnUnknownLanguageIsNamedAndAFailedWriteTold) {
  Pupil ann = pupil(1);
  ann.IsIaOrSdLanguageSelect = true;
  ann.HomeLanguage = ann.IaOrSdLanguageChar2 = 'Q';
  ann.personal.EthnicityWhite = 0;
  store(ann);
  ui.click(OK);
  chooseFile()
      .click(OK)
      .answer("Olson, Ann (#1): race, resident county")
      .answer("Olson, Ann (#1): ?")
      .answer("2 records");
  CreateDeptOfEducationFile_IA();
  EXPECT_EQ(columns(2, 40, 40), "");
  ui.click(OK);
  chooseFile("no folder/file").click(OK).answer("I/O Error.  Error opening file.");
  CreateDeptOfEducationFile_IA();
}

class IowaDistrict : public IowaFiles {
 protected:
  IowaDistrict() : IowaFiles(TestDistrict::District) {}
};

TEST_F(IowaDistrict, ACourseNumberMeansTheCourseOfTheStudentsBuilding) {
  for (const auto& [building, name] : {std::pair(5, "BIOLOGY"), std::pair(12, "READING")}) {
    Pupil made = pupil(building, building == 5 ? "Zahn" : "Aas");
    made.DbBuildingNumber = building;
    made.grades.slots[0] = {45, 1};
    store(made);
    const OtherTables there(2017, building);
    makeTables(Fmt("%03d_", building));
    storeSchool();
    storeCourse(name, "");
  }
  exportAll("6 records for 2 students");
  EXPECT_EQ(columns(4, 2, 4) + " " + columns(7, 2, 4), "9000000012|0109|READING 9000000005|0109|BIOLOGY");
  EXPECT_TRUE(Login_IsDistrictLevel());
}

TEST_F(IowaFiles, BarCodesAndTheirCombination) {
  Pupil ann = pupil(1, "O'Neil", 0), gone = pupil(2);
  ann.general.IepValue = 3;
  ann.lunch = 'F';
  ann.stays = {{.ResidentDistrict = 81, .EntryCode = 5, .FosterCare = 2}};
  gone.IsMember = false;
  store(ann);
  store(gone);
  chooseFile().click(OK).answer("1 records for 1 students");
  CreateIowaTestingBarCodeFile();
  EXPECT_THAT(lines(),
              ElementsAre(EndsWith("|HOMELESS|LOCAL_ID|RES_DIST|ATT_SCHOOL|ENR_TYPE"),
                          "O Neil|Ann|01/09/2004|F|00|St  Ansgar Community|Berg  T |9000000001|0|0|0|0|0|1|||||1|0|1|"
                          "0|0|0|0|0|1|0|1|0081|0109|05"));
  writeFile("H\r\n1", "a");
  writeFile("H\r\n\r\n2\r\n", "b");
  ui.system("file", path("b") + "\n" + path("gone") + "\n" + path("a"));
  chooseFile("a").answer("'gone' could not be opened").answer("Done.");
  CombineBarCodeFiles_IA();
  EXPECT_EQ(file("a"), "H\r\n1\r\n2\r\n");
}

TEST_F(IowaFiles, StudentIdsAreAskedFor) {
  Pupil ann = pupil(1), shared = pupil(2, "Berg"), gone = pupil(3, "Zahn");
  ann.SocialSecurityNumber = "123456789";
  shared.stays = {{.ResidentDistrict = 81, .ExitCode = 10, .DestinationLocation = "1359"}};
  gone.IsMember = false;
  gone.GeneralStateID = "";
  for (const Pupil& made : {ann, shared, gone}) store(made);
  chooseFile().click(OK).answer("2 student records were exported successfully.");
  ExportStudentIDFileCommand_IA();
  EXPECT_THAT(lines(), ElementsAre("TH|03/27/2018|14:25:09|705005509|1.0|delimiter=0x09",
                                   "ID|0109|0081|Berg|Ann|Marie||F|01/09/2004|09|2||W|9000000002|1234|1359|2018",
                                   "ID|0109|0000|Olson|Ann|Marie||F|01/09/2004|09|1|123456789|W|9000000001|1234|2018",
                                   "TT|705005509|4"));
  ui.click(2403);
  chooseFile().click(OK).answer("1 student records");
  ExportStudentIDFileCommand_IA();
  EXPECT_EQ(lines().at(1), "ID|||Zahn|Ann||||01/09/2004||3|||||2018");
}

TEST_F(IowaFiles, TheEnrollmentPreviewShowsTheLastEntryAndExit) {
  Pupil ann = pupil(1);
  ann.stays = {{.EntryCode = 1, .ExitCode = 4, .EntryDate = date(8, 21, 2017), .ExitDate = date(9, 1, 2017)},
               {.EntryCode = 2, .EntryDate = date(10, 2, 2017)}};
  store(ann);
  store(pupil(2, "Zahn"));
  ui.system("print", "text");
  chooseFile().click(OK);
  RunEnrollmentPreview_IA();
  EXPECT_THAT(file(), EndsWith("\tExitFlag\r1\tOlson, Ann Marie \t9000000001\tN\t_\t_\t_\t_\tY\t2\t10/02/2017\t*\t4\t"
                               "09/01/2017\t\r2\tZahn, Ann Marie \t9000000002\tN\t_\t_\t_\t_\tY\t\t\t\t\t\t\r"));
}
}  // namespace
