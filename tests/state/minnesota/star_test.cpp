#include <gmock/gmock.h>

#include <ranges>

#include "marss_school.h"
#include "session/course_table.h"
#include "sql/other_tables.h"
#include "sql/tables/Sql_TestScores.h"
#include "state/minnesota/course_codes/course_codes.h"
#include "state/minnesota/course_codes/course_codes_window.h"
#include "state/minnesota/perkins/perkins_commands.h"
#include "state/minnesota/star/star_commands.h"
#include "state/minnesota/star/star_import.h"
#include "state/minnesota/star/star_staff.h"

namespace {
using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

// Smith, teacher 3, has Welding in period 2 of both semesters, on three of six days.
class Star : public MarssSchool {
 protected:
  static constexpr int welding = 7, passed = 2, failed = 3;

  Star() {
    smith.StaffLastName = "SMITH";
    smith.StaffFirstName = "JOHN";
    smith.StaffMiddleName = "A";
    smith.SSN = "123456789";
    smith.Gender = "M";
    smith.FullOrPartTime = "F";
    smith.Birthdate = "19700102";
    smith.EthnicityNum = 4;
    smith.EthnicityBlack = 2;
    EXPECT_EQ(LicensedStaffRec::table().insert(errors, smith), 0);
    run("DROP TABLE IF EXISTS `005_1718_StarCodes`, `005_1718_PerkinsCodes`");

    CycleDayCount = 6;
    run("INSERT INTO " + SqlName(names::Courses) + " (CourseNum) VALUES (7)");
    std::vector<NewCoursesStruct> courses(welding + 1);
    NewCoursesStruct& course = courses[welding];
    course.StoredName = course.CourseName = "WELDING";
    course.CourseTermType = Term::Sem1;
    course.IsSubTerm1Gr = course.IsSubTerm2Gr = true;
    course.PerkinsTechnicalSkillsAssessments = 1;
    course.Sections[0] = {true, 1, Term::Sem1, 2, 0b10101, 3};
    course.Sections[1] = {true, 2, Term::Sem2, 2, 0b10101, 3};
    EXPECT_EQ(SqlWriteAll_Courses(errors, courses), 0);
    EXPECT_EQ(SqlWriteAll_CourseSections(errors, courses), 0);
  }
  ~Star() override { CycleDayCount = cycleDays; }

  static void enroll(const Pupil& student, int section, GradeSet grades = {}) {
    if (const auto stranger = TestStranger(student.summary)) {
      Pupil other = student;
      other.summary = *stranger;
      enroll(other, section, grades);
    }
    store(student);
    StuSchedGradesRec schedule;
    schedule.slots[0] = {welding, static_cast<std::uint8_t>(section), 0, grades};
    EXPECT_TRUE(WriteStudentRecord_ScheduleGrades(student.summary.StudentID, schedule));
  }

  std::vector<StaffAssignmentRec> assignments() {
    std::vector<StaffAssignmentRec> rows;
    EXPECT_EQ(StaffAssignmentRec::table().all(errors, {.order = "RecordNum"}, rows), 0);
    return rows;
  }

  const std::int16_t cycleDays = CycleDayCount;
  LicensedStaffRec smith{{}, 123456, 54321, 1, 21, 5, 184, 2, 3, 14, 6, "N", true, 3};
  const StaffAssignmentRec typed{0, 0, 625, 1, 24, 42, 60208, "", 5, 50, 28};
};

TEST_F(Star, TheThreeFilesByteForByte) {
  LicensedStaffRec second{{.Index = 1, .StaffLastName = "AHO", .SSN = "12345678"}, 7, 1234567};
  StaffAssignmentRec ofSecond{.Index = 0, .ParentStaffRecNum = 1, .TeachingMode = "T"}, ofSmith = typed;
  ofSmith.Index = 1;
  const NonlicensedStaffRec aide{smith, 20, 990100, 35, 11, 3, 5};
  ASSERT_EQ(LicensedStaffRec::table().insert(errors, second), 0);
  ASSERT_EQ(StaffAssignmentRec::table().insert(errors, std::vector{ofSecond, ofSmith, {2, 9}}), 0);
  ASSERT_EQ(NonlicensedStaffRec::table().insert(errors, aide), 0);
  ui.system("file", path("LA")).system("file", path("LB")).system("file", path("NA"));
  ui.click(1001).click(1003).click(OK).answer("AHO, , base salary: 1234567");
  CaptureStarFilesCommand();

  const std::string person = "123456789SMITH,JOHN A" + blanks(36) + "M197001024";
  EXPECT_EQ(file("LA"), "LA062501123456" + person +
                            "0121"
                            "054321"
                            "05184"
                            "02031406"
                            "NF" +
                            blanks(10) + "NNNNYN" + blanks(18) + "\r\nLA062501000007000000000AHO," + blanks(44) + '\0' +
                            blanks(8) + std::string(24, '0') + "\0\0"s + blanks(10) + "NNNNNN" + blanks(18) + "\r\n");
  EXPECT_EQ(file("LB"), "LB06250112345604212345678906020824 0505000028" + blanks(95) +
                            "\r\nLB00000000000700000000000000000000T0000000000" + blanks(95) + "\r\n");
  EXPECT_EQ(file("NA"), "NA001103005" + person +
                            "20"
                            "990100"
                            "3500F" +
                            blanks(10) + "NNNNYN" + blanks(33) + "\r\n");

  ui.click(OK);
  printPreview();
  PrintStarDataCommand();
  ASSERT_EQ(ui.printed.size(), 3u);
  EXPECT_THAT(printedText(), HasSubstr("3 | SMITH, JOHN A | 123456\n1 | 625 | 1 | 42 | 60208 | 24 | 5 | 50 | 28\n"));
}

TEST_F(Star, FaultsAreListed) {
  constexpr ItemId findings = 2601, print = 1061;
  ASSERT_EQ(StaffAssignmentRec::table().insert(errors, typed), 0);
  ui.click(OK).check([&] {
    EXPECT_THAT(ui.rows(findings), ElementsAre("No Errors Found!"));
    EXPECT_FALSE(ui.enabled(print));
  });
  ui.key("Esc");
  ValidateStarDataDialog();

  StaffAssignmentRec faulty = typed;
  faulty.Index = 8;
  faulty.GradeLevel = 21;
  faulty.TeachingMode = "L";
  smith.NewLicStaffNum = 7;
  smith.Birthdate = "10/21/93";
  std::swap(smith.EthnicityBlack, smith.EthnicityHispanic);
  ASSERT_EQ(StaffAssignmentRec::table().insert(errors, faulty), 0);
  ASSERT_EQ(LicensedStaffRec::table().save(errors, smith), 0);
  ui.click(OK).system("print", "all").click(print).click(OK);
  ValidateStarDataDialog();
  EXPECT_THAT(printedText(), testing::EndsWith("Lic Staff SMITH, JOHN : Invalid Birth Date\n"
                                               "Lic Staff SMITH, JOHN : Need to select at least one race.\n"
                                               "Lic Staff SMITH, JOHN : Invalid New Lic Staff\n"
                                               "Lic Staff SMITH, JOHN : Assign #2 : Invalid Grade Level\n"
                                               "Lic Staff SMITH, JOHN : Assign #2 : Invalid Mode of Teaching\n"));
}

TEST(StarGradeLevel, IsTheFirstSpanThatHoldsTheClass) {
  for (const auto& [lowest, highest, level] :
       {std::array{0, 0, 17}, {7, 7, 7}, {5, 6, 25}, {4, 5, 22}, {8, 10, 19}, {1, 3, 21}, {0, 2, 18}, {3, 8, 99}})
    EXPECT_EQ(star::StarGradeLevel(lowest, highest), level) << lowest << " to " << highest;
}

TEST_F(Star, AnImportRefreshesOrReplacesAssignmentsAllOrNothing) {
  using star::Timeframe;
  constexpr int inDecember = 100;
  for (Pupil left : {pupil(1, "Aho", 9), pupil(2, "Berg", 10)}) {
    left.summary.IsMember = false;
    std::ranges::fill(left.attendance.AttendanceValue | std::views::drop(inDecember), NonmemberDay);
    enroll(left, 1);
  }
  Pupil newcomer = pupil(4, "Eng", 12), neverCame = pupil(5, "Foss", 12);
  std::ranges::fill(newcomer.attendance.AttendanceValue | std::views::take(inDecember), NonmemberDay);
  neverCame.summary.IsMember = false;
  enroll(newcomer, 1);
  enroll(neverCame, 1);
  enroll(pupil(3, "Dahl", 11), 2);
  LicensedStaffRec ofAnotherBuilding = smith;
  ofAnotherBuilding.Index = 1;
  ofAnotherBuilding.FileFolderNum = 9;
  TeacherRoomTables teachers;
  teachers.TeacherDemographics[3].FileFolder = "123456";
  StarCodeTable codes{};
  codes[welding] = 171710;
  ASSERT_EQ(LicensedStaffRec::table().insert(errors, ofAnotherBuilding), 0);
  ASSERT_EQ(SqlWriteAll_SysInfo_Teachers(errors, teachers), 0);
  ASSERT_EQ(SqlWriteAll_StarCodes(errors, codes), 0);
  ASSERT_EQ(StaffAssignmentRec::table().insert(errors, typed), 0);
  {
    const OtherTables ofDistrict(2017, 0);
    TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
  }

  ui.click(OK);
  StarImportCourseDataCommand();
  std::vector<StaffAssignmentRec> rows = assignments();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[1], (StaffAssignmentRec{1, 0, 625, 1, 24, 42, 171710, rows[1].TeachingMode, 3, 0, 2, welding, 2}));

  rows[1].PeriodLength = 55;
  ASSERT_EQ(StaffAssignmentRec::table().save(errors, rows[1]), 0);
  EXPECT_TRUE(star::ImportStarCourseData(Timeframe::MarchSubsequent));
  rows[1].NumberOfPupils = 1;
  EXPECT_EQ(assignments(), rows);

  rows[0].SchoolNumber = 43;
  ASSERT_EQ(StaffAssignmentRec::table().save(errors, rows[0]), 0);
  ui.click(2402).click(OK).answer("also removes 1 assignment(s) of the district's other schools", "No");
  StarImportCourseDataCommand();
  SqlFault_EachStatementTold(
      ui, [] { return star::ImportStarCourseData(Timeframe::MarchInitial); },
      [&](int n) { EXPECT_EQ(assignments(), rows) << n; });
  EXPECT_THAT(assignments(), ElementsAre(testing::Field(&StaffAssignmentRec::GradeLevel, 11)));
}

TEST_F(Star, ATeacherIsReportedWithHisOwnPupilsAndNobodyWithAnotherBuildingsClasses) {
  run("INSERT INTO " + SqlName(names::CourseSections) +
      " (CourseNum,SectionID,IsInUse,TermCode,Period,DaysMet,Teacher) VALUES (7,3,1,2,2,21,4)");
  enroll(pupil(1, "Aho", 9), 1);
  enroll(pupil(2, "Berg", 10), 3);
  enroll(pupil(3, "Dahl", 11), 3);
  LicensedStaffRec lund = smith;
  lund.Index = 1;
  lund.FileFolderNum = 9;
  lund.QELTeacherNum = 4;
  ASSERT_EQ(LicensedStaffRec::table().insert(errors, lund), 0);
  TeacherRoomTables teachers;
  teachers.TeacherNames[4] = "Lund";
  teachers.TeacherDemographics[3].FileFolder = "123456";
  ASSERT_EQ(SqlWriteAll_SysInfo_Teachers(errors, teachers), 0);
  {
    const OtherTables ofDistrict(2017, 0);
    TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
  }
  const auto pupils = [&] {
    std::vector<std::pair<int, int>> counts;
    for (const StaffAssignmentRec& row : assignments()) counts.emplace_back(row.ParentStaffRecNum, row.NumberOfPupils);
    return counts;
  };

  ui.answer("Lund (# 4)");
  EXPECT_TRUE(star::ImportStarCourseData(star::Timeframe::October));
  EXPECT_THAT(pupils(), ElementsAre(std::pair(0, 1)));
  teachers.TeacherDemographics[4].FileFolder = "9";
  ASSERT_EQ(SqlWriteAll_SysInfo_Teachers(errors, teachers), 0);
  EXPECT_TRUE(star::ImportStarCourseData(star::Timeframe::October));
  EXPECT_THAT(pupils(), ElementsAre(std::pair(0, 1), std::pair(1, 2)));

  ASSERT_EQ(StaffAssignmentRec::table().insert(errors, {2, 1, 625, 1, 24, 42, 60208, "", 5, 50, 28}), 0);  // typed
  run("UPDATE " + SqlName(names::CourseSections) + " SET Period=5 WHERE SectionID=3");
  for (const char* answer : {"No", "Yes"}) {
    ui.answer("Remove them?\n\nSMITH, JOHN: WELDING, period 2", answer);
    EXPECT_TRUE(star::ImportStarCourseData(star::Timeframe::October));
  }
  EXPECT_THAT(pupils(), ElementsAre(std::pair(0, 1), std::pair(1, 28), std::pair(1, 2)));

  LicensedStaffRec successor = lund;
  successor.Index = 2;
  successor.FileFolderNum = 10;
  ASSERT_EQ(LicensedStaffRec::table().insert(errors, successor), 0);
  teachers.TeacherDemographics[4].FileFolder = "10";
  ASSERT_EQ(SqlWriteAll_SysInfo_Teachers(errors, teachers), 0);
  ui.answer("Remove them?\n\nSMITH, JOHN: WELDING, period 5", "Yes");
  EXPECT_TRUE(star::ImportStarCourseData(star::Timeframe::October));
  EXPECT_THAT(pupils(), ElementsAre(std::pair(0, 1), std::pair(1, 28), std::pair(2, 2)));
}

TEST_F(Star, CodesAreStoredOnDoneAndCanBeReverted) {
  constexpr ItemId list = 2601, print = 1061, revert = 1062;
  StarCodeTable ofDistrict{};
  ofDistrict[welding] = ofDistrict[9] = 180100;
  ASSERT_EQ(SqlWriteAll_StarCodes(errors, ofDistrict), 0);
  ui.cell(list, {0, 1}).type("5").click(revert).answer("Discard changes made to assignment codes?", "Yes");
  ui.cell(list, {welding - 1, 1}).type("-1").key("Tab").answer("up to 6 digits").type("000110").click(OK);
  StarAssignCodesDialog();
  StarCodeTable codes, expected = ofDistrict;
  expected[welding] = 110;
  EXPECT_TRUE(ReadStarCodes(codes));
  EXPECT_EQ(codes, expected);
  EXPECT_EQ(SqlFetchAll_StarCodes(errors, codes), 0);
  EXPECT_EQ(codes, ofDistrict);

  ui.cell(list, {welding - 1, 1}).type("5").cell(list, {welding, 1}).type("6").key("Tab").check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." +
                     SqlName(CodesOfBuilding(names::StarCodes)) + " SET AssignCode=7");
  });
  ui.click(OK).answer("Someone else has changed the assignment codes", "No");
  ui.check([&] { EXPECT_THAT(ui.rows(list)[welding - 1], testing::HasSubstr("000007")); }).click(OK);
  StarAssignCodesDialog();
  EXPECT_TRUE(ReadStarCodes(codes));
  EXPECT_EQ(std::pair(codes[welding], codes[welding + 1]), std::pair(7, 6));

  ui.cell(list, {welding - 1, 1}).type("23").key("Tab").type("2").key("Tab").type("23").key("Tab");
  ui.system("print", "text").system("file", path("codes")).click(print).click(OK);
  PerkinsCodesDialog();
  EXPECT_EQ(
      file("codes"),
      "Course\tProgram Code\tCourse Code\tDescription\rWELDING\t23\tOther/Transition-Disabled\t2\tWork Experience\r");
  SessionPrivileges.StateReporting = 3;
  for (const auto command : {StarAssignCodesDialog, PerkinsCodesDialog}) command();  // no window

  const CourseCodeTexts texts;
  EXPECT_EQ(texts.LookUpStarAssignDescription(195119), "");
  EXPECT_EQ(texts.LookUpStarAssignDescription(195120), "Code not defined");
  EXPECT_EQ(texts.LookUpPerkinsCourseDescription(MakePerkinsCode(23, 3)), "Code not defined");
}

TEST_F(Star, PerkinsReportsEachGradeOfAReportedProgram) {
  GradeValueTable values;
  values[passed] = {.Name = "A ", .IsCredit = true};
  values[failed] = {.Name = "F "};
  ASSERT_EQ(SqlWriteAll_SysInfo_GradeValues(errors, values), 0);
  schoolData.Lines.fill({0, 0, 180, 5, 420});
  storeSchoolData();
  Pupil senior = pupil(1, "O'Neil", 12);
  senior.summary.SuffixName = "III";
  senior.general.IsTeenParent = true;
  enroll(senior, 1, {.subTerm = {passed, failed}});
  enroll(pupil(2, "Berg", 9), 1, {.subTerm = {passed}});
  const TestScoreRec score{.StuRefNum = 1, .IsUsed = true, .Test = "70000100", .Score = "Pass"};
  ASSERT_EQ(SqlWriteStudent_TestScores(errors, 1, {&score, 1}), 0);
  const auto give = [&](int program) {
    PerkinsCodeTable codes{};
    codes[welding] = MakePerkinsCode(program, 11);
    EXPECT_EQ(SqlWriteAll_PerkinsCodes(errors, codes), 0);
  };

  give(10001);  // from grade 10 on
  ui.system("file", path("P")).answer("2 record(s) exported.");
  WritePerkinsFile();
  const std::string head =
      "18062501042"
      "0625000000001"
      "01000111"
      "01350";  // half of 45 days of 60 minutes
  const std::string tail = "YNYPO'Neil" + blanks(34) + "Jo" + blanks(78) + "III F20030307\r\n";
  EXPECT_EQ(file("P"), head + "P" + tail + head + "N" + tail);

  give(10200);
  printPreview();
  RunPerkinsReport();
  EXPECT_THAT(printedText(),
              HasSubstr("Berg, Jo | 9 | 0625000000002 | WELDING | 010200 | 11 | 1350 | A  | P | Y | N\n"));
  EXPECT_THAT(printedText(), HasSubstr("Number of Carl Perkins records: 3"));
}
}  // namespace
