#include "../reporting_school.h"
#include "state/south_dakota/capture/sims_schools.h"
#include "state/south_dakota/sims_data.h"
#include "support/other_editor.h"

namespace {
using testing::ElementsAre;
using testing::EndsWith;

class Sims : public ReportingSchool<SouthDakota> {
 protected:
  static constexpr ItemId results = 2601, save = 1061;

  Sims() {
    StateDistrictNumberText = "49001";
    sims::fallDay(school) = 50;
    sims::kindergartenSchedule(school) = 1;
    sims::kindergartenDays(school) = 88;
    sims::otherDays(school) = 175;
    sims::nonInstructionalDays(school) = 5;
    storeSchool();
  }
  std::optional<SimsRow> status(int number) {
    std::optional<SimsRow> row;
    EXPECT_EQ(SqlFetchByStuRefNum_Sims(errors, row, number, false), 0);
    return row;
  }
  void storeAnn() {
    Pupil ann = pupil(1, "O'Neil", 8);
    ann.FirstName = "Ann,Marie";
    ann.MiddleName = "Lee";
    ann.MarssAlternateID = "123456789";
    ann.SocialSecurityNumber = "12345";
    ann.general = {.ResidentDistrict = 49001,
                   .AttendingDistrict = 49001,
                   .MN_EconomicIndicator = 2,
                   .SD_PhysicalTherapy = 25,
                   .SD_StatusStartDate = "08/23/17"};
    store(ann);
    ASSERT_EQ(SqlWriteStudent_Sims(errors, 1, SimsRow{100, 1525, 1487, 3, 0, 14, 0}), 0);
  }
};

TEST_F(Sims, AFailedSetUpOrCalculationStoresNothing) {
  for (const int number : {1, 2}) store(pupil(number));
  failEachStatement(
      SetupSIMSStudentData_SD, [&] { ui.answer("Done."); }, [&](int n) { EXPECT_FALSE(status(1) || status(2)) << n; });
  failEachStatement([] { SIMSCalcAttendance_SD(Capture::Fall); }, [&] { ui.click(OK); },
                    [&](int n) { EXPECT_EQ(status(1)->MembershipDays + status(2)->MembershipDays, 0) << n; });
  EXPECT_EQ(status(2)->MembershipDays, 500);
}

TEST_F(Sims, SetUpAndCalculation) {
  Pupil left = pupil(1), halfDays = pupil(2, "Berg", 0), gap = pupil(3, "Olson", 11), senior = pupil(4, "Zahn", 12),
        out = pupil(5);
  left.away(1, 5);
  left.away(41, 255);
  left.attendance.AttCodes = {211, 105};
  left.mark(7, Pres, AbsE);
  halfDays.KindergartenGroup = 3;
  halfDays.mark(7, AbsU, Pres);
  gap.away(10, 12);
  out.IsLeftOutOfStateReports = true;
  for (const Pupil& made : {left, halfDays, gap, senior, out}) store(made);
  SpecialDaysGrid special{};
  special[9].fill(3);
  special[19][GradeLevelIndex(gap)] = 3;  // but the grade turns out to be 9
  ASSERT_EQ(SaveAll_SysInfo_SpecialAtt(errors, special), 0);
  ui.answer("Done.  Records for 4 students were processed.");
  SetupSIMSStudentData_SD();
  ASSERT_EQ(SqlDefaultConnection.run(errors, "UPDATE " + SqlName(names::Students) + " SET Grade=9 WHERE StudentID=3"),
            0);
  store(pupil(6));

  ui.answer("Please edit the December capture date");
  SIMSCalcAttendance_SD(Capture::December);
  ui.check([&] {
    EXPECT_THAT(ui.rows(results),
                ElementsAre("Student 6 was not completed.  Status start/end dates and attendance don't match."));
  });
  ui.click(OK);
  SIMSCalcAttendance_SD(Capture::Fall);
  EXPECT_EQ(status(1), (SimsRow{100, 340, 335, 6, 40, 15, 5}));
  EXPECT_EQ(status(2), (SimsRow{100, 490, 480, 1, 0, 2, 0}));
  EXPECT_EQ(status(3), (SimsRow{100, 470, 470, 1, 0, 15, 0}));
  EXPECT_FALSE(status(5) || status(6));

  sqlFault = [](std::string_view text) { return text == "COMMIT"; };
  ui.answer("");
  SIMSCalcAttendance_SD(Capture::Spring);
  EXPECT_EQ(status(4)->StatusEndCode, 0);
  sqlFault = {};
  ui.click(OK);
  SIMSCalcAttendance_SD(Capture::Spring);
  EXPECT_EQ(status(4), (SimsRow{100, 1790, 1790, 1, 180, 18, 16}));
}

TEST_F(Sims, TheTwoFiles) {
  storeAnn();
  chooseFile("school");
  chooseFile("students").click(Cancel).answer("Records for 1 students were processed.");
  CreateSIMSFiles_SD(Capture::Fall);
  EXPECT_EQ(file("school"), "F,2018,49001,03,0708,H,088,175,05\r");
  EXPECT_EQ(
      file("students"),
      "F,2018,49001,03,Ann Marie,L,O'Neil,20040109,F,WH,123456789,,N,Y,08,49001,49001,20170823,        ,100,  ,49,"
      "152,148.7,N,N ,N   ,00.0,02.5,00.0,00.0,00.0,00.0,00.0,00.0,00.0,N,00.0,N,00.0, ,N   ,N , ,    ,    ,    ,"
      "    ,    ,,,,,N,N,N,N,01,03\r");
  ASSERT_EQ(SqlWriteStudent_Sims(errors, 1, SimsRow{.StatusEndDate = 200}), 0);
  ui.answer("day 200 for O'Neil");
  CreateSIMSFiles_SD(Capture::Fall);
  store(pupil(2));
  ui.answer("Please use 'Set-up student data'");
  CreateSIMSFiles_SD(Capture::Fall);
}

TEST_F(Sims, WhoEntersOrComesBackDuringTheYearIsFiledSo) {
  Pupil late = pupil(1), back = pupil(2);
  late.County = late.personal.EthnicityWhite = 0;
  back.MarssAlternateID = "123456789";
  late.general.SD_StatusStartDate = "08/21/17";  // as for every student at first
  back.general.SD_StatusStartDate = "08/16/17";  // the first day as planned earlier
  for (const Pupil& made : {late, back}) store(made);
  ui.answer("Done.");
  SetupSIMSStudentData_SD();
  late.away(1, 37);
  back.away(41, 255);
  for (const Pupil& made : {late, back}) EXPECT_TRUE(WriteAttendanceRecord(made.StudentID, made.attendance));
  ui.click(OK);
  SIMSCalcAttendance_SD(Capture::Fall);
  back.away(1, 255);
  std::fill_n(back.attendance.AttendanceValue.begin(), 40, 0);
  std::fill_n(back.attendance.AttendanceValue.begin() + 45, 210, 0);
  EXPECT_TRUE(WriteAttendanceRecord(2, back.attendance));

  const auto eats = [](char status) { EXPECT_TRUE(WriteStudentLunchRecord(StuRefNumOf(2), {.LunchStatus = status})); };
  const auto capture = [&] {
    ui.system("print", "printer").click(OK);
    chooseFile("school");
    chooseFile("students").answer("Olson, Ann (#1): state ID, county, race").answer("Records for 2 students");
    CreateSIMSFiles_SD(Capture::Fall);
  };
  eats('F');
  capture();
  EXPECT_THAT(ui.printed.back().back(),
              EndsWith("2 Filed: left 10/13/17, 40.0 of 40.0 days. Attendance: no exit, 45.0 of 45.0 days."));
  ui.click(OK);
  SIMSCalcAttendance_SD(Capture::Fall);
  capture();
  EXPECT_THAT(ui.printed.back().back(), EndsWith("2 Meals are full price; in food service they are free."));
  eats('P');
  capture();
  EXPECT_THAT(ui.printed.back().back(), EndsWith("No problems were found."));
  EXPECT_THAT(file("students"), testing::AllOf(testing::HasSubstr(",20171011,        ,100,  ,00,013,013.0,"),
                                               testing::HasSubstr(",20170821,        ,100,  ,49,045,045.0,")));

  for (const auto& [box, fault] :
       {std::pair{"IsSpecialEducation",
                  "2 Special education has no category; in Edit > Edit Student Data it is ticked."},
        {"LepPart", "2 Language is missing; in Edit > Edit Student Data ELL/LEP is ticked."}}) {
    ASSERT_EQ(SqlDefaultConnection.run(
                  errors, Fmt("UPDATE %s SET %s=1 WHERE StudentID=2", SqlName(names::Students).c_str(), box)),
              0);
    capture();
    EXPECT_THAT(ui.printed.back().back(), EndsWith(fault));
  }
}

TEST_F(Sims, SchoolsOfStudents) {
  const struct {
    const char* district;
    int grade, residentStatus, school;
  } cases[] = {{"49001", 8, 9, 99}, {"05003", 0, 0, 2}, {"05003", 0, 5, 5},
               {"49001", 0, 5, 2},  {"33304", 2, 0, 1}, {"7", 3, 0, 5}};
  for (const auto& c : cases) {
    StateDistrictNumberText = c.district;
    Pupil made = pupil(1, "Olson", c.grade);
    made.ResidentStatus = static_cast<std::uint8_t>(c.residentStatus);
    EXPECT_EQ(sims::Schools({&made}).numberOf(made), c.school) << c.district;
  }
  const Pupil youngest = pupil(1, "Olson", 0), oldest = pupil(2, "Olson", 5);
  EXPECT_EQ(sims::Schools({&youngest, &oldest}).all().at(0).span, "KG05");
}

TEST_F(Sims, ListsAsTextFiles) {
  storeAnn();
  const std::pair<ItemId, const char*> cases[] = {
      {2401, "\t123456789\t12345\tWH\t49\tN\tN \tR\tN \t \r"},
      {2402, "\t08/23/17\t49001\t49001\t100\tN \t  0\t        \t148.7\t152.5\r"},
      {2403,
       "\tN   \tN   \t    \t    \t    \t    \t    \t \t 0.0\t 2.5\t 0.0\t 0.0\t 0.0\t 0.0\t 0.0\t 0.0\t 0.0\tN\t "
       "0.0\tN\t 0.0\r"}};
  for (const auto& [data, end] : cases) {
    ui.click(data).click(OK).system("print", "text");
    chooseFile().click(OK);
    PrintSIMSDataCommand_SD();
    EXPECT_THAT(file(), EndsWith(std::string("\r1\tO'Neil, Ann,Marie Lee ") + end));
  }

  SessionPrivileges.Sensitive = SessionPrivileges.StudentGeneralData = 3;
  ui.click(OK).system("print", "text");
  chooseFile().click(OK);
  PrintSIMSDataCommand_SD();
  EXPECT_THAT(file(), EndsWith("Ann,Marie Lee \t123456789\t\tWH\t49\tN\tN \t\tN \t \r"));
  ui.check([&] { EXPECT_FALSE(ui.visible(2709)); }).click(OK);
  OpenSIMSStudentWindow_SD();
  SessionPrivileges.Sensitive = 2;
  ui.pick(2709, 1).answer("Make Change access to student Sensitive data").click(OK);
  OpenSIMSStudentWindow_SD();
}

TEST_F(Sims, TheWindowSavesOneStudentAndKeepsEditsThatFailed) {
  storeAnn();
  store(pupil(2, "Zahn"));
  ui.type(1111, "8-21")
      .click(save)
      .answer("came later than that")
      .type(1111, "8-24")
      .type(1112, "10/14")
      .click(save)
      .answer("or its date")
      .type(1112, "10/13")
      .type(1116, "24")
      .click(save)
      .answer("from 1 to 23")
      .type(1116, "5");
  ui.type(1118, "3265.5").click(save).answer("from 0.0 to 3265.0").type(1118, "40.5").click(1001);
  ui.type(1103, "QQ").click(save).answer("two letters of a language").type(1103, "es").pick(2711, 4).check([&] {
    EXPECT_EQ(ui.text(2503), "Fri 10/13/17");
    sqlFault = [](std::string_view text) { return text.starts_with("UPDATE") && text.find("Sims") != text.npos; };
  });
  ui.click(save).answer("").check([&] {
    EXPECT_EQ(MemoryList[1].LepPart, 0);
    sqlFault = {};
  });
  ui.key("Alt+F").key("PgDown").answer("Save changes?", "Yes").check([&] { EXPECT_FALSE(ui.enabled(1111)); });
  ui.type(1104, "7").type(1104, "49").key("Alt+F").check([&] { EXPECT_FALSE(ui.enabled(save)); });  // as it was
  ui.type(1104, "150").click(OK).answer("from 0 to 99").type(1104, "99").click(OK).answer("Save changes?", "Yes");
  OpenSIMSStudentWindow_SD();
  EXPECT_EQ(status(1), (SimsRow{100, 405, 1487, 3, 40, 14, 5}));
  EXPECT_EQ(std::tuple(stored(1).SD_StatusStartDate.str(), stored(1).SD_EnrollmentStatus, stored(1).HomeLanguage),
            std::tuple("08/24/17", 3, 'E'));
  EXPECT_EQ(stored(2).County, 99);
  EXPECT_FALSE(status(2));
}

TEST_F(Sims, AfterALostConnectionWhatBothDesksHaveChangedIsStored) {
  storeAnn();
  Connection other;
  TestDatabase_Open(other);
  ui.type(1104, "42").type(1115, "50").check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    ASSERT_EQ(other.run(errors, "UPDATE " + SqlName(names::Students) + " SET LockerNumber='Z9'"), 0);
    ASSERT_EQ(other.run(errors, "UPDATE " + SqlName(names::Sims) + " SET StatusEndCode=5"), 0);
  });
  ui.click(save).click(OK);
  OpenSIMSStudentWindow_SD();
  ASSERT_TRUE(RefreshMemoryList());
  EXPECT_EQ(MemoryList[1].LockerNumber, "Z9");
  EXPECT_EQ(MemoryList[1].County, 42);
  EXPECT_EQ(std::pair(status(1)->PercentEnrolled, int{status(1)->StatusEndCode}), std::pair(std::int16_t{50}, 5));
}

TEST_F(Sims, AStudentWhomAnotherDeskHasIsOnlyShown) {
  storeAnn();
  OtherEditor other(names::Students, 1);
  ui.click(1001).answer("localhost has it open.").check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.check([&] { other.leave(); }).click(1001).click(save).click(OK);
  OpenSIMSStudentWindow_SD();
  EXPECT_EQ(stored(1).LepPart, 1);
}
}  // namespace
