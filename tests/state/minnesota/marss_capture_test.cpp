#include "state/minnesota/capture/marss_capture.h"

#include <gmock/gmock.h>

#include <ranges>

#include "attendance/special_days.h"
#include "marss_school.h"
#include "session/school_data.h"
#include "state/minnesota/calculation/marss_calculation.h"
#include "state/minnesota/capture/marss_checks.h"
#include "state/minnesota/combine/combine_files.h"
#include "students/records/lunch_records.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;

class MarssCapture : public MarssSchool {
 protected:
  void capture(void (*command)() = CaptureMarssFallFiles) {
    ui.system("file", path("A")).system("file", path("B")).click(Cancel);
    command();
  }
  void put(const char* name, const std::string& bytes) const { ASSERT_EQ(File_Replace(folder / name, bytes), noErr); }
  UiScript& choose(std::initializer_list<const char*> names) {
    std::string paths;
    for (const char* name : names) paths += path(name) + "\n";
    return ui.system("file", paths);
  }
};

TEST_F(MarssCapture, BothFilesByteForByte) {
  schoolData.Lines[6] = {0, 0, 170, 5, 390, 43, 'A', 'C'};
  storeSchoolData();
  Pupil full = pupil(1, "1O'Neil-St.Cyr");
  full.summary.SuffixName = "Jr.";
  full.summary.MarssAlternateID = "06250000123456";
  full.summary.LepPart = full.summary.IsGifted = full.summary.IsPseoConcurrent = true;
  full.summary.EllPlacementDate = Date_RecordToSeconds({2015, 9, 8});
  full.summary.Race = 4;
  full.general.AccountableBuilding = 77;
  full.general.MN_TitleOneParticipation = 'Y';
  full.general.MN_MigrantIndicator = 'y';
  full.general.MN_EconomicIndicator = 2;
  full.general.MN_WardOfState = full.general.OptOutMinnesotaCare = true;
  full.general.NativeLanguage = "45";
  full.personal.EthnicityWhite = 1;
  full.personal.EthnicityBlack = 2;
  full.attendance.LastLocation = 24;
  full.lines = {{.ResidentDistrictNumber = 11,
                 .TransportingDistNum = 12,
                 .PercentEnrolled = 50,
                 .MembershipDays = 90,
                 .DaysAttended = 885,
                 .IsPSEOParticipation = true,
                 .PSEOHours = 321,
                 .StatusStartDate = 1,
                 .StatusEndDate = 90,
                 .Grade = grade9,
                 .DistrictType = 3,
                 .StateAidCategory = 19,
                 .StatusEndCode = 99,
                 .SpecialEdEvalStatus = 4,
                 .SpecialEdInstrSetting = 31,
                 .SpecialEdServHours = 125,
                 .TransportingDistType = 7,
                 .TransportationCode = 6,
                 .PrimaryDisability = 14},
                {.ResidentDistrictNumber = 625,
                 .DaysAttended = 10,
                 .StatusStartDate = 91,
                 .Grade = 4,
                 .StateAidCategory = 42,
                 .IsHomeBound = true}};
  Pupil leftOut = pupil(3, "Dahl", 5);
  leftOut.summary.IsLeftOutOfStateReports = true;
  for (const Pupil& each : {full, pupil(2, "Berg", 0), leftOut}) store(each);
  run("UPDATE " + SqlName(names::Students) +  // as another program stores it
      " SET MiddleName=CHAR(0x416E6EE9 USING latin1) WHERE StudentID=1");
  capture();

  EXPECT_EQ(file("A"),
            "AF18062501043KGC0000000A170005390\r\n"
            "AF1806250104209B0000000 175005390\r\n"
            "AF18062501043PSC0000000 000000000\r\n");
  const std::string head =
      "BF18"
      "0625000012345"
      "000000000"
      "062501";
  const std::string person =
      "Y20150908"
      "YF4"
      "20030307"
      "045";
  const std::string tail = "Y" + blanks(12) +
                           "NNNYNN"
                           "Y"
                           "         1"
                           "O'Neil-St Cyr" +
                           blanks(27) + "Jo" + blanks(38) + "Ann\xE9" + blanks(36) + "Jr.  \r\n";
  const std::string students = file("B");
  ASSERT_EQ(students.size(), 3 * 294u);
  EXPECT_EQ(students.substr(0, 294), head +
                                         "04209"
                                         "001103"
                                         "077"
                                         "19"
                                         "20170828"
                                         "2499"
                                         "20171125"
                                         "050008850090" +
                                         "Y0321N431" + person +
                                         "1406"
                                         "2YYN"
                                         "001207"
                                         "YN    00125" +
                                         tail);
  EXPECT_EQ(students.substr(294, 294), head +
                                           "043PS"
                                           "062500"
                                           "043"
                                           "42"
                                           "20171126"
                                           "0000"
                                           "00000000"
                                           "000000000000" +
                                           "N0000Y000" + person +
                                           "0000"
                                           "2YNN"
                                           "062501"
                                           "YN    00000" +
                                           tail);
  EXPECT_EQ(students.substr(2 * 294 + 89, 12), "N00000000NF5");
}

TEST_F(MarssCapture, WhatAnotherDeskHasCorrectedIsInTheFile) {
  store(pupil(1, "Berg"));
  run("UPDATE " + SqlName(names::Students) + " SET MarssAlternateID='0625999999999',Grade=10");
  capture();
  EXPECT_THAT(file("B"), testing::StartsWith("BF18062599999999900000000006250104210"));
}

TEST_F(MarssCapture, AFailedStatementLeavesTheFormerFiles) {
  store(pupil(1, "Berg"));
  int statements = 0;
  sqlFault = [&](std::string_view text) {
    statements += !SqlFault_IsDispensable(text);
    return false;
  };
  capture();
  put("A", "former");
  put("B", "former");
  for (int n = 1; n <= statements && !HasFailure(); ++n) {
    sqlFault = [left = n](std::string_view text) mutable { return !SqlFault_IsDispensable(text) && --left == 0; };
    ui.answer("");
    CaptureMarssFallFiles();
    EXPECT_EQ(file("A") + file("B"), "formerformer") << n;
    EXPECT_FALSE(SqlDefaultConnection.inTransaction) << n;
  }
}

TEST_F(MarssCapture, SomeDistrictsHaveRulesOfTheirOwn) {
  Pupil preschooler = pupil(2, "Berg", 0);
  preschooler.lines[0].StateAidCategory = 41;
  store(pupil(1, "Olson", 7));
  store(preschooler);
  schoolData.Lines[4].BuildingNumber = 44;
  storeSchoolData();
  const std::string preschool = "PSB0000000 000000000\r\n", grade7 = "04207B0000000 175005390\r\n";
  const struct {
    int district;
    std::string schools, firstStudent;
  } cases[] = {{2459, "AE18404207" + grade7 + "AE18062501042" + preschool, "40420704207"},
               {2160, "AE18062501042" + preschool, "062501042PS"},
               {1490, "AE18062501" + grade7 + "AE18062501044" + preschool, "06250104207"}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    capture(CaptureMarssEndOfYearFiles);
    EXPECT_EQ(file("A"), c.schools);
    EXPECT_EQ(file("B").substr(26, 11), c.firstStudent);
  }
}

TEST_F(MarssCapture, NoFileIsWrittenWhileSomethingEssentialIsMissing) {
  Pupil student = pupil(1, "Olson");
  student.general.NativeLanguage = "417";
  student.lines[0].StatusEndDate = 200;
  store(student);
  printPreview();
  CaptureMarssFallFiles();
  EXPECT_THAT(printedText(), HasSubstr("Olson, Jo\nNumber of students with unexpected language codes: 1\n"));

  student.general.NativeLanguage = "416";
  ASSERT_TRUE(WriteStudentRecord_GeneralData(1, student.general));
  run("DELETE FROM " + SqlName(names::DayNames) + " WHERE DayNumber=200");
  ui.click(Cancel).answer("Olson, Jo (#1) has day # 200");
  CaptureMarssFallFiles();

  ASSERT_TRUE(WriteStudentContactRef(1, {}));
  printPreview();
  CaptureMarssFallFiles();
  EXPECT_THAT(printedText(), HasSubstr("no race-ethnicity specified: 1"));

  schoolData.YearCapture = 200;
  storeSchoolData();
  ui.answer("The End of Year capture date is invalid.");
  CaptureMarssFallFiles();
}

TEST_F(MarssCapture, SchoolDataAreChecked) {
  auto& lines = CurrentAdminInfo->SchoolData.Lines;
  lines = schoolData.Lines;
  lines[0].KindergartenIndicator = 'I';
  lines[4] = {};
  lines[9].SchoolGradeData05 = 300;
  lines[10].SchoolGradeData05 = 329;
  lines[11].SchoolGradeData04 = 16;
  EXPECT_THAT(marss::checkSchoolData({1, {0, 4, 9, 10, 11}}),
              ElementsAre("Kindergarten Schedule Indicator must be A, B, C, D, E, F, G, or H for grade KA.",
                          "Length of day for grade 4 should not be less than 330 minutes.",
                          "Grade  5 - Noninstructional days in session cannot be 0 and cannot exceed 15."));
}

TEST_F(MarssCapture, StudentsAreChecked) {
  std::vector<Pupil> students{pupil(1, "A"), pupil(2, "B"), pupil(3, "C"), pupil(4, "D")};
  students[1].summary.MarssAlternateID = students[2].summary.MarssAlternateID = students[0].summary.MarssAlternateID;
  students[3].summary.MarssAlternateID = "7";
  students[0].lines[0].DaysAttended = 1759;
  students[0].lines[0].MembershipDays = 175;
  students[0].lines[0].StatusEndCode = 8;
  students[1].lines[0].MembershipDays = 176;
  students[1].lines[0].StateAidCategory = 4;
  students[2].lines = {line(1, 9), line(10, 19)};
  students[2].lines[0].StatusEndCode = students[2].lines[1].StatusEndCode = 40;
  students[2].lines[1].Grade = grade12;
  students[2].general.MN_EconomicIndicator = 2;  // and nothing in food service
  students[3].general.IsSpecialEducation = students[3].personal.Migrant = true;
  students[3].summary.IsMember = false;
  constexpr int september30 = 34;
  for (const int n : {0, 1}) {  // the second one was still here on October 1
    students[n].summary.IsMember = false;
    std::ranges::fill(students[n].attendance.AttendanceValue | std::views::drop(september30 + n), NonmemberDay);
  }
  DistrictNumber = 1352;
  students[2].general.ResidentDistrict = 833;  // this district's default; the lines differ
  for (MarssStatusLine& line : students[2].lines) line.ResidentDistrictNumber = 11, line.StateAidCategory = 1;
  students[3].general.ResidentDistrict = 11;
  students[3].personal.EntryDateDistrict = Date_RecordToSeconds({2017, 10, 2});
  for (const Pupil& each : students) store(each);
  ASSERT_TRUE(WriteStudentLunchRecord(StuRefNumOf(4), {.LunchStatus = 'F'}));
  ui.system("print", "all").system("file", "").system("file", "").click(OK);
  CaptureMarssFallFiles();
  EXPECT_THAT(printedText(),
              testing::EndsWith("Checking for duplicate ID numbers...\n"
                                "    Students 1 and 2 : Duplicate ID numbers.\n"
                                "    Students 2 and 3 : Duplicate ID numbers.\n"
                                "    Student 4 : MARSS ID must be 13 digits.\n"
                                "Student #\n"
                                "1 | Has end code of 08 (graduated), grade level must be 12.\n"
                                "1 | Has left, and line 1 has no end date.\n"
                                "2 | Has aid code of 4, grade level must be 11 or 12.\n"
                                "2 | Resident and reporting district must be different for aid type 4.\n"
                                "2 | Membership days cannot exceed instructional days.\n"
                                "3 | Has a status line in grade 12, and is in grade 9.\n"
                                "3 | Can have only one of each of the status end codes 08, 09, 11, or 40.\n"
                                "4 | Has left, and line 1 has no end date.\n"
                                "4 | Special education status is below 4; in Edit > Edit Student Data it is ticked.\n"
                                "4 | Migrant is not ticked; in Edit > Edit Student Data it is Yes.\n"
                                "4 | Economic indicator is 0; in food service meals are free.\n"
                                "4 | Resident district is on no status line; in Edit > Edit Student Data it is 11.\n"
                                "4 | The first day (Add Student) is missing; in Edit > Edit Student Data the entry "
                                "date is 10/02/17.\n"));
}

TEST_F(MarssCapture, AtTheEndOfTheYearDaysThatAreMissingAreNamed) {
  constexpr int tooManyToName = 16;
  const auto print = [this] {
    ui.printed.clear();
    ui.system("print", "all").system("file", "").system("file", "").click(OK);
    CaptureMarssEndOfYearFiles();
    return printedText();
  };
  const auto add = [](int number) {
    Pupil made = pupil(number, "Olson");
    made.lines = {line(1, 170)};
    made.lines[0].MembershipDays = 0;
    return made;
  };
  Pupil returned = add(1);
  returned.attendance.AttendanceValue[60] = NonmemberDay;
  store(returned);
  Pupil left = add(2);
  left.summary.IsMember = false;
  left.lines[0].StatusEndDate = 0;  // which the calculation sets
  store(left);
  Pupil neverCame = add(50);
  neverCame.lines[0].StatusEndDate = 0;
  neverCame.attendance.AttendanceValue.fill(NonmemberDay);
  store(neverCame);
  run("UPDATE " + SqlName(names::Students) + " SET EllPlacementDate='2017-09-05' WHERE StudentID=1");
  SpecialDaysGrid snow{};
  snow[72].fill(NoSchool);
  ASSERT_EQ(SaveAll_SysInfo_SpecialAtt(errors, snow), 0);
  EXPECT_THAT(print(), HasSubstr("Students counted.\n"
                                 "Grade  9 - Instructional days are 175, but Special Days give 174.  Choose Adjust"));
  EXPECT_THAT(printedText(), HasSubstr("1 | If LEP start date, LEP participation must be YES.\n"
                                       "1 | Line 1 has no membership days.  End it on the last day"));
  EXPECT_THAT(printedText(), HasSubstr("2 | Line 1 has no membership days.  Calculate attendance again."));
  EXPECT_THAT(printedText(), testing::Not(HasSubstr("no end date")));

  for (int number = 3; number < 2 + tooManyToName; ++number) store(add(number));
  EXPECT_THAT(print(),
              HasSubstr("16 students have no membership days yet.  Choose Data - Calculate Attendance first."));
  EXPECT_THAT(printedText(), testing::Not(HasSubstr("2 | Line 1")));
  EXPECT_THAT(printedText(), HasSubstr("\n1 | Line 1 has no membership days.  End it on the last day"));
  EXPECT_THAT(printedText(), HasSubstr("\n50 | Line 1 has no membership days.  If the student never came, untick"));
}

TEST_F(MarssCapture, DaysThatAreOthersSinceTheyWereCalculatedAreNamed) {
  constexpr const char *again = "Line 1 has outdated day counts.  Calculate attendance again.",
                       *split = "Line 1 has outdated day counts.  End it on the last day before";
  const auto beAway = [](Pupil& p, int first, int last) {
    for (int day = first; day <= last; ++day) p.attendance.AttendanceValue[day - 1] = NonmemberDay;
  };
  const struct {
    const char* since;
    std::function<void(Pupil&)> change;
    const char* finding = nullptr;
  } cases[] = {{"nothing", [](Pupil&) {}},
               {"an absence",
                [](Pupil& p) {
                  p.attendance.AttendanceValue[80] = ComposeAttDayCode({AbsE, Pres});
                },
                again},
               {"left", [&](Pupil& p) { beAway(p, 81, 255); }, again},
               {"left, and came back", [&](Pupil& p) { beAway(p, 81, 90); }, split},
               {"and the days were typed",
                [&](Pupil& p) {
                  beAway(p, 81, 90);
                  p.lines[0].MembershipDays -= 10;
                  p.lines[0].DaysAttended -= 100;
                }},
               {"an end code was typed", [](Pupil& p) { p.lines[0].StatusEndCode = 9; }},
               {"days of a homebound child",
                [](Pupil& p) {
                  p.lines[0].IsHomeBound = true;
                  p.lines[0].MembershipDays = 60;
                }},
               {"a homebound child has no days yet",
                [](Pupil& p) {
                  p.lines[0].IsHomeBound = true;
                  p.lines[0].MembershipDays = 0;
                },
                "Line 1 has no membership days.  Calculate attendance again."},
               {"a line that begins after the student left", [](Pupil& p) { p.lines.push_back(line(176, 0)); },
                "Line 2 has no membership days.  Untick In Use for this line"},
               {"days of a child without attendance", [](Pupil& p) {
                  p.summary.IsLeftOutOfAttendance = true;
                  p.lines[0].MembershipDays = 60;
                }}};
  CurrentAdminInfo->SchoolData = schoolData;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.since);
    Pupil student = pupil(1, "Olson", 12);
    marss::calculateLines(student.lines, student.attendance, 1);
    c.change(student);
    const std::vector<std::string> findings =
        marss::checkDays({.summary = &student.summary, .attendance = &student.attendance, .lines = student.lines});
    ASSERT_EQ(findings.size(), c.finding ? 1u : 0u);
    EXPECT_TRUE(!c.finding || findings[0].starts_with(c.finding)) << findings[0];
  }
}

TEST_F(MarssCapture, FilesOfOneKindAreCombined) {
  const auto record = [](std::string start, std::size_t size) {
    return start + blanks(size - start.size() - 2) + "\r\n";
  };
  std::string manyPerkins;
  for (int n = 0; n < 35; ++n) manyPerkins += record("18", 177);
  put("1", record("BE1", 294));
  put("2", record("BE2", 294));
  put("fall", record("BF", 294));
  put("empty", "");
  put("cut", "BE");
  put("perkins", record("18", 177));
  put("many", manyPerkins);

  choose({"1"}).answer("hold down the 'ctrl' key");
  CombineOutputFiles();
  choose({"1", "fall"}).answer("Not all of the selected files are of the same type.");
  CombineOutputFiles();
  choose({"cut", "1", "empty", "2"}).system("file", path("1")).answer("'empty' is empty").answer("'cut' is not a");
  CombineOutputFiles();
  EXPECT_EQ(file("1"), record("BE2", 294) + record("BE1", 294));
  choose({"perkins", "many"}).system("file", path("all"));
  CombineOutputFiles();
  EXPECT_EQ(file("all").size(), 36 * 177u);

  choose({"perkins", "many"})
      .system("file", path("all"))
      .whilePolling(Cancel, 2)
      .answer("contains only 1 of the 2 files");
  CombineOutputFiles();
  EXPECT_EQ(file("all"), manyPerkins);
  choose({"perkins", "many"}).system("file", path("perkins")).whilePolling(Cancel, 2).answer("were not combined");
  CombineOutputFiles();
  EXPECT_EQ(file("perkins"), record("18", 177));
}
}  // namespace
