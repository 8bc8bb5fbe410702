#include <map>

#include "../reporting_school.h"
#include "state/nebraska/files/nssrs_export.h"
#include "state/nebraska/program_facts/program_facts.h"
#include "students/records/new_student.h"

namespace {
using testing::ElementsAre;

class Nssrs : public ReportingSchool<Nebraska> {
 protected:
  enum Template { Student = 2401, Snapshot, Enrollment, Attendance, Grades, SpecialEducation, TitleOne, Facts };

  static Pupil child(int number, int grade = 9) {
    Pupil made = pupil(number, "Olson", grade);
    made.general.BuildingNumber = 5;
    made.general.AttendingDistrict = 652005;
    return made;
  }
  UiScript& choose(Template kind) {
    ui.click(kind).click(OK);
    if (kind != Grades && kind < TitleOne) ui.answer("Is the day number correct?", "Yes").type(1101, "30").click(OK);
    return ui;
  }
  std::vector<std::string> exported(Template kind) {
    choose(kind);
    chooseFile().click(OK).answer("successfully exported");
    RunNSSRSExportCommand_NE();
    return lines();
  }
  static std::string line(int size, const std::map<int, const char*>& columns) {
    std::string text;
    for (int n = 1; n <= size; ++n) text += (n > 1 ? "|" : "") + std::string(columns.contains(n) ? columns.at(n) : "");
    return text;
  }
};

TEST_F(Nssrs, StudentAndSnapshot) {
  Pupil ann = child(1, 8), late = child(2);
  ann.County = 0;
  ann.lunch = 'R';
  ann.IsGifted = ann.general.IsHonorsOrAdvancedPlacementCheck = ann.personal.IsImmigrant = true;
  ann.personal.EthnicityAsian = 2;
  ann.personal.GradYear = late.personal.GradYear = 2022;
  late.away(1, 30);
  store(ann);
  store(late);
  EXPECT_THAT(
      exported(Snapshot),
      ElementsAre(line(171, {{1, "65-2005"}, {2, "005"},         {3, "2018-06-30"},  {4, "9000000001"}, {9, "M"},
                             {10, "08"},     {14, "2004-01-09"}, {15, "F"},          {27, "AS"},        {41, "2"},
                             {42, "6"},      {44, "2"},          {53, "2022"},       {70, "2"},         {73, "2"},
                             {79, "2"},      {80, "2"},          {83, "2017-09-29"}, {89, "2"},         {93, "1"},
                             {95, "2"},      {113, "00"},        {117, "00-1234"},   {120, "2"},        {123, "1290"},
                             {129, "1"},     {131, "2"},         {133, "Olson"},     {134, "Ann"},      {137, "100"},
                             {144, "2"},     {146, "WH"}})));
  EXPECT_EQ(Str_Split(exported(Student).at(1), '|').at(82), "");
}

TEST_F(Nssrs, EntriesAndExits) {
  Pupil back = child(1), graduate = child(2, 12);
  back.away(40, 59);
  back.attendance.AttCodes = {146, 224};
  back.personal.GraduationDate = date(6, 5, 2021);
  back.personal.EntryDateDistrict = date(11, 10, 2017);
  graduate.personal.GraduationDate = date(5, 20, 2018);
  graduate.personal.EntryDateDistrict = date(8, 21, 2017);
  store(back);
  store(graduate);
  EXPECT_THAT(exported(Enrollment), ElementsAre("65-2005|005|2018-06-30|9000000001||2017-08-21|100||09|0|",
                                                "65-2005|005|2018-06-30|9000000001||2017-10-12|201||09|0|",
                                                "65-2005|005|2018-06-30|9000000001||2017-11-10|103||09|0|",
                                                "65-2005|005|2018-06-30|9000000002||2017-08-21|100||12|0|",
                                                "65-2005|005|2018-06-30|9000000002||2018-04-27|203||12|0|"));
  Pupil restless = child(3);
  for (int day = 2; day <= 22; day += 2) restless.away(day, day);
  store(restless);
  choose(Enrollment).click(OK).answer("enrollment code that is out of bounds");
  RunNSSRSExportCommand_NE();
}

TEST_F(Nssrs, HalfADayIsADayInHalfDayKindergarten) {
  school.Lines[1].SchoolGradeData01 = 2;
  storeSchool();
  SpecialDaysGrid special{};
  special[99][7] = 3;
  ASSERT_EQ(SaveAll_SysInfo_SpecialAtt(errors, special), 0);
  for (const int grade : {0, 1}) {
    Pupil made = child(grade + 1, grade);
    made.KindergartenGroup = 2;
    for (const int day : {5, 6}) made.mark(day, Pres, AbsE);
    store(made);
  }
  EXPECT_THAT(exported(Attendance),
              ElementsAre("65-2005|005|2018-06-30|9000000001|2017-08-21|2018-04-27|178.0|2.0|||49||HK|",
                          "65-2005|005|2018-06-30|9000000002|2017-08-21|2018-04-27|178.0|1.0|||49||01|"));
}

TEST_F(Nssrs, GradesAsLetters) {
  DistrictNumber = 2106;
  grades[5].Name = "93";
  storeSchool();
  storeCourse("ENGLISH", "01001");
  const struct { std::uint8_t level, first, second; } cases[] = {{9, gradeA, gradeW}, {9, 0, 5}, {8, 0, 1}};
  for (int number = 1; const auto& c : cases) {
    Pupil made = child(number++, c.level);
    made.grades.slots[0] = {45, 1, 0, {.term = c.first}};
    made.grades.slots[1] = {45, 2, 0, {.term = c.second}};
    store(made);
  }
  const auto grade = [](const char* id, const char* letter, const char* half, const char* section) {
    return line(33, {{1, "65-2005"},
                     {2, "005"},
                     {3, "2018-06-30"},
                     {7, "300007"},
                     {8, id},
                     {9, "0"},
                     {11, letter},
                     {22, half},
                     {26, "01001"},
                     {27, section},
                     {32, "0"},
                     {33, "19-0058"}});
  };
  EXPECT_THAT(exported(Grades),
              ElementsAre(grade("9000000001", "A", "1", "04501"), grade("9000000002", "B", "2", "04502"),
                          grade("9000000003", "0", "1", "04501")));
  SessionPrivileges.Grades = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.check([&] { EXPECT_TRUE(ui.enabled(Attendance) && !ui.enabled(Grades)); }).click(Cancel);
  RunNSSRSExportCommand_NE();
}

TEST_F(Nssrs, ProgramsOfSomeStudents) {
  Pupil ann = child(1);
  ann.PrimaryDisability = 4;
  ann.IsTitle1Dental = ann.general.IsTitle1Math = ann.general.IsSpecialEducation = true;
  ann.general.SpecialEducationDate = date(9, 1, 2017);
  ann.general.SpecialEdSetting = 10;
  store(ann);
  store(child(2));
  ASSERT_TRUE(WriteStudentRecord_ProgramFacts(1, {{101, 1001}, {301, 0, 0, date(9, 5, 2017)}}));
  EXPECT_THAT(exported(SpecialEducation), ElementsAre(line(52, {{1, "65-2005"},
                                                                {2, "005"},
                                                                {3, "2018-06-30"},
                                                                {5, "9000000001"},
                                                                {6, "Olson"},
                                                                {7, "Ann"},
                                                                {8, "M"},
                                                                {11, "07"},
                                                                {16, "0"},
                                                                {23, "2"},
                                                                {32, "0"},
                                                                {33, "2017-09-01"},
                                                                {35, "2017-09-29"},
                                                                {44, "10"},
                                                                {47, "N"},
                                                                {48, "2"},
                                                                {50, "0"},
                                                                {51, "0"},
                                                                {52, " "}})));
  EXPECT_THAT(exported(TitleOne), ElementsAre("65-2005|2018-06-30|9000000001|2018-06-30|2|1|2|2||||2|1|||||||2|2|2||"));
  ui.click(Facts).click(OK).answer("Select which program facts").click(1011);
  EXPECT_THAT(exported(Facts), ElementsAre("65-2005|005|2018-06-30|9000000001|HOMELESS|2017-09-05||||||||||||0||||"));
}

TEST_F(Nssrs, ANewStudentBelongsToTheDistrictAndWhatHeLacksIsNamed) {
  StateDistrictNumberText = "100625";
  Pupil made = child(1);
  made.general = EmptyGeneralData();
  made.general.IsSpecialEducation = true;
  made.personal = {.GraduationDate = date(5, 20, 2018), .EntryDateDistrict = date(10, 2, 2017)};
  made.GeneralStateID = "";
  made.BirthMonth = 0;
  store(made);
  for (const auto& [kind, lacking] : {std::pair(SpecialEducation, "primary disability"),
                                      {Student, "birth date, race, graduation year"},
                                      {Enrollment, "graduation date that fits the grade"}}) {
    choose(kind);
    chooseFile().click(OK).answer(Fmt("Olson, Ann (#1): state ID, first day (Add Student), %s", lacking));
    ui.answer("successfully exported");
    RunNSSRSExportCommand_NE();
  }
  EXPECT_EQ(lines().at(0).substr(0, 8), "10-0625|");
}

TEST_F(Nssrs, AFactNeedsWhatGoesWithItsType) {
  constexpr ItemId add = 1061, type = 2701, participation = 2702, skills = 2703;
  std::vector<ProgramFactRecord> facts{{401, 0, 0, date(9, 5, 2017), date(9, 9, 2017), "12-3456"}};
  ui.doubleClick(2602, 0).type(1101, "9/10").click(OK).answer("must not be before the Begin Date").click(Cancel);
  ui.click(add).click(OK).answer("Please select a Programs Fact record type.").pick(type, 8).pick(participation, 4);
  ui.click(OK).answer("Participant or Postsecondary").pick(type, 2).click(OK).answer("Technical Skills choice");
  ui.pick(skills, 2).type(1101, "9/1").click(OK);
  ui.key("Down").key("Return").pick(type, 19).click(OK).answer("participation choice").pick(participation, 2).click(OK);
  ui.click(OK);
  EXPECT_TRUE(ProgramFactsDialog_NE(facts));
  EXPECT_THAT(facts, ElementsAre(ProgramFactRecord{101, 1003, 1001, date(9, 1, 2017)},
                                 ProgramFactRecord{201, 2001, 0, date(9, 5, 2017)}));
}
}  // namespace
