#include "../reporting_school.h"
#include "session/preferences.h"
#include "sql/tables/Sql_SequenceNumbers.h"
#include "state/wisconsin/wisconsin_commands.h"

namespace {
using testing::ElementsAre;
using testing::ElementsAreArray;

class WisconsinFiles : public ReportingSchool<Wisconsin> {
 protected:
  WisconsinFiles() { EXPECT_EQ(SqlDefaultConnection.run(errors, "INSERT INTO SequenceNumbers VALUES (10, 41)"), 0); }
  ~WisconsinFiles() override { Preferences.WsnOmitLocalId = 0; }

  // `expected` has "|" between its columns, and no quotes.
  void expectFile(std::vector<std::string> expected) const {
    for (std::string& line : expected) {
      std::string quoted = "\"";
      for (const char c : line) quoted += c == '|' ? std::string("\",\"") : std::string(1, c);
      line = quoted + '"';
    }
    EXPECT_THAT(lines(), ElementsAreArray(expected));
  }
  int lastNumber(SequenceNumber which) {
    std::int32_t number = -1;
    EXPECT_EQ(SqlGetValue_SequenceNumbers(errors, number, which, false), 0);
    return number;
  }
};

TEST_F(WisconsinFiles, StudentsWhoNeedANumberAndThoseWhoLeft) {
  const ContactRecord mother{.FamRefNum = 7, .FirstName = "Mary", .LastName = "Smith & Jones"};
  ASSERT_EQ(SqlInsert_Contacts(errors, mother), 0);
  Pupil ann = pupil(1), gone = pupil(2, "Berg", 10), fromLaos = pupil(3, "Xiong", 10);
  ann.personal.Slots[0] = {7, true, true, false, 1};
  ann.personal.BirthState = 28;
  ann.personal.EntryDateSchool = date(8, 15, 2016);
  gone.FirstName = "Bob \"B\"";
  gone.IsMember = false;
  gone.away(11, 255);
  gone.general.BuildingNumber = fromLaos.general.BuildingNumber = 20;
  gone.personal.BirthState = fromLaos.personal.BirthState = 255;
  gone.personal.BirthCountry = "SO";
  gone.personal.Birthplace = "Mogadishu";
  fromLaos.personal.BirthCountry = "US";
  fromLaos.personal.Birthplace = "Laos ";
  for (const Pupil& made : {ann, gone, fromLaos}) store(made);
  chooseFile().click(OK);
  ExportWSNStudentLoadFile_WI();
  expectFile({"01|03-27-2018 14:25:09 CST|00042|1234", "02|0020", "02|0109",
              "03|9000000001|Ann|Marie|Olson||01/09/2004|F||N|1||08/15/2016|||Unspecified|MN|||||O|Mary||Smith and "
              "Jones|||||0037",
              "04|EOF"});
  ui.click(OK).click(1001);
  chooseFile().click(OK);
  ExportWSNExitUpdateFile_WI();
  EXPECT_EQ(lines().at(2), R"("03","9000000002","Bob ""B""","Marie","Berg","","01/09/2004","F","","N","","","",)"
                           R"("09/01/2017","","Somalia","ZZ","","","","","","","","","","","","","0037")");
  EXPECT_THAT(lines().at(3), testing::HasSubstr(R"("Laos","ZZ")"));
  EXPECT_EQ(lastNumber(SequenceNumber::WSN_Loc), 43);

  ASSERT_TRUE(WriteAttendanceRecord(2, {}));
  ui.click(OK).click(OK).answer("day 255 for Berg");
  ExportWSNExitUpdateFile_WI();
}

TEST_F(WisconsinFiles, ANumberIsUsedOnceAndOnlyByAWrittenFile) {
  store(pupil(1));
  ui.system("file", "");
  ExportISESDisciplineFile_WI();
  chooseFile("no folder/file").answer("An error occurred opening the CSV file.");
  ExportISESDisciplineFile_WI();
  EXPECT_EQ(lastNumber(SequenceNumber::WSN_Loc), 41);

  Connection other;
  TestDatabase_Open(other);
  sqlFault = [&, done = false](std::string_view text) mutable {  // another user is faster
    if (text.find("SequenceNumbers") != text.npos && text.find("FOR UPDATE") != text.npos && !std::exchange(done, true))
      other.run(errors, "UPDATE SequenceNumbers SET WSN_Loc=42");
    return false;
  };
  chooseFile("first");
  chooseFile().answer("Another user has just created a file with the number 42.");
  ExportISESDisciplineFile_WI();
  EXPECT_EQ(file("first"), "missing");
  expectFile({"01|03-27-2018 14:25:09 CST|00043|YED|1234", "02|0109|D|2018", "05|EOF"});
}

TEST_F(WisconsinFiles, CountDateYearEndAndChildCount) {
  school.ThirdFridayDate = date(9, 15, 2017);
  school.Lines[6] = {4, 7};
  storeSchool();
  Pupil child = pupil(1, "Olson", 0), senior = pupil(2, "Berg", 12), late = pupil(3);
  child.PrimaryDisability = 2;
  child.EnrollmentType = 7;
  child.LepPart = 3;
  child.BirthYear = 2014;
  child.BirthMonth = 9;
  child.BirthDate = 15;
  child.lunch = 'F';
  child.personal.BirthState = 255;
  child.general = {.ResidentDistrict = 81,
                   .BuildingNumber = 109,
                   .AccountableBuilding = 40,
                   .NativeLanguage = "hmn",
                   .IsSpecialEducation = true,
                   .EducationEnvironment = 27,
                   .SD_MultipleDisability1 = 7,
                   .SD_MultipleDisability2 = 9,
                   .EllServed = 2,
                   .YearsInUSSchools = 1};
  child.mark(20, AbsE, AbsU);
  senior.general.IA_DiplomaCategory = 1;
  senior.general.IsSpecialEducation = true;
  senior.mark(20, AbsE, Pres);
  late.IsMember = false;
  late.away(1, 20);
  late.away(26, 255);
  late.attendance.AttCodes = {202, 150};
  for (const Pupil& made : {child, senior, late}) store(made);

  const char* lacking = "Olson, Ann (#1): entry date (school)\nBerg, Ann (#2): entry date (school), primary disability";
  chooseFile().click(OK).answer(lacking);  // on the third Friday, day 20
  ExportISESStudentLoadFile_WI(IsesCollection::CountDate);
  expectFile({"01|03-27-2018 14:25:09 CST|00011|TFS|1234", "02|0109|CD|2018",
              "03|9000000001|06/30/2004|A|NONE||0081|0040|RES |NONE|KG|F|CD "
              "|3|||||||||||N|N||T||100KG|R1|hmn|N|1|OHI:SL|N|Y|T|",
              "03|9000000002|06/30/2004|P|NONE||1234|||NONE|12|N|N  |7|||||||||||N|N||T|||||N|||N|N||", "04|EOF"});
  chooseFile().answer("Student Attendance will be calculated", "Yes").answer(lacking);
  ExportISESStudentLoadFile_WI(IsesCollection::YearEnd);
  expectFile(
      {"01|03-27-2018 14:25:09 CST|00012|TFS|1234", "02|0109|YE|2018",
       "03|9000000001|06/30/2004||NONE||0081|0040|RES ||KG|F|CD |3||180.0|179.0||||||||N||||||||N||OHI:SL|N||T|N",
       "03|9000000002|06/30/2004||NONE||1234||||12|N|N  |7||180.0|179.5|HSC|||R||||N||||||||N|||N|||N",
       "03|9000000003|06/30/2004||NONE||1234||||09|N|N  |7||05.0|05.0|TC|||||||N||||||||N|||N|||N", "04|EOF"});
  ui.check([&] { EXPECT_EQ(ui.text(2501), "Friday 09/29/17"); }).type(1101, "20");
  chooseFile().click(OK).answer(lacking);
  ExportChildCountFile_WI();
  expectFile({"01|03-27-2018 14:25:10 CST|00013|OCC|1234", "02|0109|CC|2018",
              "03|9000000001|06/30/2004|A|NONE||0081|0040|RES |KG|CD |OHI:SL|R1|N|3|",
              "03|9000000002|06/30/2004|P|NONE||1234||    |12|N  |||N|7|", "04|EOF"});
}

TEST_F(WisconsinFiles, WhoLeavesWithoutCompletingHasNoCredential) {
  struct Case {
    int grade;
    std::uint8_t withdrawal;  // 0: still enrolled
    const char *exitType, *credential;
  };
  constexpr Case cases[] = {
      {12, 0, "HSC", "R"}, {11, 0, "", "R"}, {12, 154, "HSC", "R"}, {11, 154, "HSC", "R"}, {12, 150, "TC", ""}};
  for (int number = 1; const Case& c : cases) {
    Pupil made = pupil(number++, "Olson", c.grade);
    made.personal.EntryDateSchool = date(8, 15, 2016);
    made.general.IA_DiplomaCategory = 1;
    made.IsMember = c.withdrawal == 0;
    if (c.withdrawal) made.away(100, 255);
    made.attendance.AttCodes = {c.withdrawal};
    store(made);
  }
  chooseFile().answer("Student Attendance will be calculated", "Yes");
  ui.answer("export again.\n\nOlson, Ann (#2): credential that fits the grade");
  ExportISESStudentLoadFile_WI(IsesCollection::YearEnd);
  for (std::size_t line = 2; const Case& c : cases) {
    const std::vector<std::string> columns = Str_Split(lines().at(line++), ',');
    EXPECT_EQ(columns.at(17) + columns.at(20), Fmt("\"%s\"\"%s\"", c.exitType, c.credential)) << columns.at(1);
  }
}

TEST_F(WisconsinFiles, IncidentsAndTheirRemovals) {
  store(pupil(1));
  const RemovalRec_WI expulsion{date(7, 1, 2017), 2018, 25, "EX", "CD  ", false, true, 0, true};
  const RemovalRec_WI suspension{date(6, 30, 2017), 2018, 10, "OS", "N   ", true, true, 2, true, true, 3};
  ASSERT_TRUE(WriteStudentRecord_Incidents(
      1, {{date(6, 1, 2017), 2017, "AS", "XX", {suspension}}, {date(10, 2, 2017), 2018, "HG", "XX", {expulsion}}}));
  chooseFile();
  ExportISESDisciplineFile_WI();
  expectFile({"01|03-27-2018 14:25:09 CST|00042|YED|1234", "02|0109|D|2018",
              "03||2017|9000000001|06/30/2004|06/01/2017||", "04||2017|OS|06/30/2017|Y||||N|3|1.0||",
              "03||2018|9000000001|06/30/2004|10/02/2017|HG|", "04||2018|EX|07/01/2017|N|Y|2018|N|CD|7|2.5|Y|N",
              "05|EOF"});
}

TEST_F(WisconsinFiles, CoursesTeachersAndGrades) {
  school.GradeScale = 1;
  staff.TeacherDemographics[5] = {"Eve", "Aas", "300005"};
  staff.TeacherFormerLastNames[5] = "Lund";
  storeSchool();
  storeCourse("Algebra/Geo+", "02052", [](NewCoursesStruct& course) {
    course.Weight = 4.0F / 3;
    course.Sections[0].AdditionalTeacher2 = 5;
    course.Sections[0].AdditionalTeacherRole2 = 1;
  });
  for (int number = 1; const std::uint8_t grade : {gradeA, gradeF, 0}) {
    Pupil made = pupil(number++);
    made.grades.slots[0] = {45, 1, 0, {.term = grade}};
    made.grades.slots[1] = {45, 2};
    store(made);
  }
  ui.pick(2701, "Quarters").answer("Please select only Semester 1 or Semester 2.");
  chooseFile().click(OK);
  ExportCWCSCourseFileCommand_WI();
  expectFile({"01|03-27-2018 14:25:09 CST|00011|CW1|1234", "02|0109|WCT|2018|1S", "03|045.01.S1|S|NA|N|N|NA|N",
              "04|02052|Algebra Geo+|N|NA|NA|NA", "05|ST|300007|Berg|", "05|CT|300005|Aas|Lund", "06|EOF"});
  chooseFile().click(OK);
  ExportCWCSStudentFileCommand_WI();
  expectFile({"01|03-27-2018 14:25:09 CST|00012|CW1|1234", "02|0109|WS|2018|1S",
              "03|045.01.S1|9000000001|06/30/2004|09|P|0.666|0.000|5.000|NA|",
              "03|045.01.S1|9000000002|06/30/2004|09|F|0.000|0.000|0.000|NA|", "04|EOF"});
  ui.click(2402);
  chooseFile().click(OK);
  ExportCWCSStudentFileCommand_WI();
  EXPECT_EQ(lines().size(), 2u);
  SessionPrivileges.Grades = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ExportCWCSStudentFileCommand_WI();  // asks for nothing
}

TEST_F(WisconsinFiles, RaceIsSetWhereTheEthnicityTellsIt) {
  const std::pair<int, int> cases[] = {{4, 1}, {3, 1}, {4, 2}, {0, 1}};  // ethnicity, and the answer to "Hispanic"
  for (int number = 1; const auto& [race, hispanic] : cases) {
    Pupil made = pupil(number++);
    made.Race = static_cast<std::uint8_t>(race);
    made.personal = {.EthnicityHispanic = static_cast<std::uint8_t>(hispanic)};
    store(made);
  }
  ui.click(OK).check([&] {
    EXPECT_THAT(ui.rows(2601), ElementsAre("Race set for 1 students.", "Race NOT set for 3 students.", testing::_));
  });
  ui.click(OK);
  InitializeRaceCommand_WI();
  StudentContactRef personal;
  ReadStudentContactRef(1, false, personal);
  EXPECT_EQ(personal.EthnicityBlack, 2);
}
}  // namespace
