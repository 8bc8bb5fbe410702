#include "exports/library/library_export.h"

#include <map>

#include "attendance/special_days.h"
#include "discipline/discipline_records.h"
#include "export_school.h"
#include "exports/export_all_files.h"
#include "state/minnesota/marss_records.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::StartsWith;

namespace {
// A line with this many columns. "a|b" fills two, from its position on.
std::string line(std::size_t columns, const std::map<std::size_t, std::string>& values) {
  std::vector<std::string> all(columns);
  for (auto [at, several] : values)
    for (std::size_t column = at; const std::string& value : Str_Split(several, '|')) all.at(column++ - 1) = value;
  std::string text = all[0];
  for (std::size_t n = 1; n < columns; ++n) text += "|" + all[n];
  return text;
}

class Library : public ExportSchool {
 protected:
  Library() {
    TestDatabase_Make({&names::Marss, &names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::DayNames,
                       &names::PeriodAttendance});
    EXPECT_TRUE(SetDisciplineTableNames(5));
    TestDatabase_Make({&names::Discipline, &names::Violations, &names::Consequences});
    DisciplineCodeNames violations;
    violations[4] = "Late  ";
    stored(SqlWriteAll_Violations(errors, violations));
    DisciplineRec incident{.StuRefNum = Cy, .ViolationCode = 4, .ConsequenceCode1 = 2};
    stored(SqlSaveRecord_Discipline(errors, incident));

    DayNames days;
    for (int day = 0; day < 10; ++day) days[day] = Date_RecordToSeconds({2017, 9, 5}) + day * 86400;
    stored(SqlWriteAll_DayNames(errors, days));
    AttendanceRec ann{.LastLocation = 4};
    ann.AttendanceValue[1] = ann.AttendanceValue[4] = ComposeAttDayCode({AbsU, AbsU});
    ann.AttendanceValue[2] = ComposeAttDayCode({TdyE, AbsE});
    stored(SqlWriteStudent_Attendance(errors, Ann, ann));
    SpecialDaysGrid special{};
    special[4][ninthGrade] = NoSchool;
    EXPECT_TRUE(WriteSpecialAtt(special));

    SchoolDataRecord schools;
    schools.Lines[kindergarten].BuildingNumber = 10;
    schools.Lines[ninthGrade].BuildingNumber = schools.Lines[ninthGrade - 1].BuildingNumber = 20;
    stored(SqlWriteAll_SysInfo_SchoolData(errors, schools));
    const MarssStatusLine left{.ResidentDistrictNumber = 709,
                               .TransportingDistNum = 625,
                               .PercentEnrolled = 50,
                               .MembershipDays = 173,
                               .DaysAttended = 1725,
                               .IsPSEOParticipation = true,
                               .PSEOHours = 12,
                               .StatusStartDate = 1,
                               .StatusEndDate = 4,
                               .Grade = ninthGrade - 1,
                               .DistrictType = 3,
                               .StateAidCategory = 1,
                               .LastLocationOfAttendance = 4,
                               .StatusEndCode = 20,
                               .SpecialEdEvalStatus = 4,
                               .IsHomeBound = true,
                               .SpecialEdInstrSetting = 2,
                               .TransportingDistType = 1,
                               .TransportationCode = 3};
    const MarssStatusLine now{.ResidentDistrictNumber = 625, .StatusStartDate = 5, .Grade = ninthGrade};
    const MarssStatusLine preschool{.StatusStartDate = 1, .Grade = kindergarten, .StateAidCategory = 42};
    stored(SqlWriteStudents_Marss(errors, {{Ann, {left, now}}, {Bo, {preschool, preschool}}}));
  }

  void exportAll() {
    ui.system("file", path("Lookups.txt")).answer("All files were successfully exported.");
    EXPECT_TRUE(ExportLibraryFiles());
  }
  static constexpr int kindergarten = 6, ninthGrade = 15;
};

TEST_F(Library, WritesALineForEachStatusLine) {
  exportAll();
  const auto schools = linesOf("School_File.txt");
  const auto school = [](const char* code) {
    return line(34, {{1, "0625|01"},
                     {4, code},
                     {5, "Elm, ISD|PS|12||N/A"},
                     {13, "N/A|N/A|N/A"},
                     {23, "1 Oak"},
                     {26, "Ely, MN|N/A||MN|Minnesota|55731|2017||Y"}});
  };
  EXPECT_THAT(schools, ElementsAre(StartsWith("DistrictCode|DistrictType|DistrictName|SchoolCode|"), school("020"),
                                   school("010")));
  EXPECT_EQ(std::ranges::count(schools[0], '|'), 33);
  EXPECT_EQ(linesOf("SchoolYear_File.txt").at(8), "0625|01|010|2017|2018|4|Qtr 4||");
  EXPECT_EQ(linesOf("Term_File.txt").at(8), "0625|01|020|2017|2018|8||Tri 2|Tri 2|Trimester|11/27/2017|03/02/2018");

  const auto halfDay = [](const std::string& excuse, const std::string& what, const char* day) {
    return line(19,
                {{1, "0625|01|1|M1|0124711|2017|2018|020|Half Day||" + excuse + "|" + what + "|" + what}, {14, day}});
  };
  EXPECT_THAT(
      linesOf("Student_Attendance_File.txt"),
      ElementsAre(halfDay("Unexcused", "AM Absence", "20170906"), halfDay("Unexcused", "PM Absence", "20170906"),
                  halfDay("Excused", "AM Tardy", "20170907"), halfDay("Excused", "PM Absence", "20170907")));

  const auto base = linesOf("Student_Base_File.txt");
  ASSERT_EQ(base.size(), 4u);
  EXPECT_EQ(base[0],
            "0625|01|020|2017|2018|1|M1|0124711|08|2021|A|O\"Neil, Jr.|Lee|Ann|||O\"Neil, Jr., Ann Lee||Pine||"
            "03/07/2003||F|123456789|Duluth||United States Of America|3");
  EXPECT_THAT(base[2], StartsWith("0625|01|010|2017|2018|2||0002|PS|2030|A|Berg|"));
  const auto enrollment = linesOf("Student_Enrollment_File.txt");
  ASSERT_EQ(enrollment.size(), 4u);
  EXPECT_EQ(enrollment[0], line(70, {{1, "0625|01|1|M1|0124711|020|2017|2018|08|20170905|20170908|04|20|0709|03|030"},
                                     {17, "01|04|050|172.5|173|Y|12|Y|4|02|Y||Y|F|3|03/07/2003|011|00|03|2|N|Y|N"},
                                     {40, "0625|01|N|N"},
                                     {47, "Y|Y|||N/A||A"},
                                     {60, "Lund, K||Y|Y|N|N|N|N|Y"}}));
  EXPECT_THAT(enrollment[1],
              StartsWith("0625|01|1|M1|0124711|020|2017|2018|09|20170909||00|00|0625|00|012|00|00|000|||"));
  EXPECT_EQ(Str_Split(enrollment[2], '|').at(37), "N");  // no Title I in preschool

  EXPECT_EQ(linesOf("User_Base_File.txt").at(0),
            line(27, {{1, "0625|01|002007|2017|2018|002007|002007|020|Lund, K|||Lund, K|Teacher"},
                      {18, "k@elm.example"},
                      {24, "Y|klund|pw\"7"}}));
  EXPECT_THAT(linesOf("QEL_User_File.txt"), ElementsAre("0625|01|2017|2018|002007||020|Teacher|Lund, K||Lund, K",
                                                        "0625|01|2017|2018|001007||010|Teacher|Lund, K||Lund, K"));
  EXPECT_THAT(linesOf("Address_Contact_File.txt"),
              ElementsAre("0625|01|1|M1|0124711||020|Primary1|2 Elm St|||Ely|MN|MN|55731|||Mother||||Eve||Neil|"
                          "Mrs. Eve Neil|555-0100||555-0121|Home|Work 1|Work 2|e@home.example"));
  EXPECT_THAT(linesOf("Course_File.txt"),
              ElementsAre("0625|01|020|020-5|2017|2018|Algebra|Algebra||1.000||",
                          "0625|01|020|020-6|2017|2018|Art|Art||0.500||", StartsWith("0625|01|010|010-5"),
                          StartsWith("0625|01|010|010-6")));
  EXPECT_EQ(linesOf("Section_File.txt").at(0), "0625|01|020|00503|020-5|Sem 1|2017|2018||||Lab||3|4|1.000||");
  EXPECT_THAT(linesOf("Section_Staff_File.txt"),
              IsSupersetOf({"0625|01|020|002007|002007|2017|2018|00503|020-5||Y|Lund, K||",
                            "0625|01|020|||2017|2018|00601|020-6||Y|||"}));
  EXPECT_THAT(linesOf("Section_Student_File.txt"),
              ElementsAre("0625|01|020|1|M1|0124711|2017|2018|00503|020-5|08||||", StartsWith("0625|01|010|2|"),
                          StartsWith("0625|01|020|3|")));
  EXPECT_THAT(linesOf("Student_GPA_File.txt"), ElementsAre("0625|01|1|M1|0124711|3.000|2017|2018|3.500||High School|",
                                                           "0625|01|2||0002|0.000|2017|2018|0.000||High School|"));
  EXPECT_THAT(linesOf("Student_Grades_File.txt"),
              ElementsAre("0625|01|1|M1|0124711|020-5|Sem 1|N/A|08|1.000|1.000|B+|2017|2018|020|Algebra"));
  EXPECT_THAT(linesOf("Student_Discipline_File.txt"),
              ElementsAre("0625|01|3||0003|2017|2018|020|Incident|||4|01/01/1904|2|||"));

  const auto lookups = linesOf("Lookups.txt");
  EXPECT_EQ(lookups.size(), 701u);
  EXPECT_THAT(lookups,
              IsSupersetOf({"AddressTypeCode|Primary2|Primary2|||N", "AttendanceCode|PM Tardy|PM Tardy|||",
                            "DisciplineCode|0||||Y", "DisciplineCode|4|Late|||", "EntryCode|00|00|||Y",
                            "GradeMark|  ||||Y", "GradeMark|A |A |||", "Language|103|103|||", "School|010|010|||",
                            "SchoolYear|2009|2009|||", "SpecEdFlag|N|No|||Y", "TermCode|YrTri|YrTri|||"}));
}

TEST_F(Library, WritesALineForEachStudentInNorthDakota) {
  StateSelector = SouthDakota;
  DistrictZipText = "58001";
  PeriodAttendanceInUse = true;
  LastPeriodNumber = 7;
  PeriodAttendanceRow marks{.DayNum = 2, .StuRefNum = Ann};
  marks.Attend[3] = PeriodMarked | PeriodAbsent | PeriodExcused;
  marks.Reason[3] = 12;
  marks.Attend[8] = PeriodMarked;
  stored(SqlWriteDay_PeriodAttendance(errors, 1, {&marks, 1}));
  StuSchedGradesRec beginner;  // Algebra counts from grade 9 on
  beginner.slots[0] = {.course = Algebra, .section = 3, .first = {.term = 3}};
  stored(SqlWriteStudent_ScheduleGrades(errors, Cy, beginner));
  ui.type(1101, "6").click(OK);
  exportAll();

  const auto schools = linesOf("School_File.txt");
  EXPECT_EQ(std::ranges::count(schools.at(0), '|'), 38);
  EXPECT_THAT(schools.at(1), testing::EndsWith("|ND|North Dakota|58001|2017||Y||2|S|0625|0625"));
  EXPECT_THAT(linesOf("Student_Attendance_File.txt"),
              ElementsAre("0625|01|1|M1|0124711|2017|2018|005|Period||Excused|Absence|12|20170906|3||||"));
  const auto enrollment = linesOf("Student_Enrollment_File.txt");
  ASSERT_EQ(enrollment.size(), 3u);
  EXPECT_EQ(enrollment[0], line(66, {{1, "0625||1|M1|0124711|005|2017|2018|9"},
                                     {14, "0625||012"},
                                     {20, "350|150|N"},
                                     {27, "Y||Y|F|3|03/07/2003|045|00|||N|Y|N"},
                                     {47, "N|Y|||N/A||A"},
                                     {58, "Lund, K|Y|N|N|N|N|Y"}}));
  EXPECT_THAT(linesOf("Student_Base_File.txt").at(0), testing::EndsWith("|United States Of America|||Y"));
  EXPECT_THAT(
      linesOf("Student_GPA_File.txt"),
      ElementsAre("0625||1|M1|0124711|1.000|2017|2018|3.000||High School||Year|Y|3.000|3.500|", StartsWith("0625||2|"),
                  "0625||3||0003|1.000|2017|2018|3.000||High School||Year|Y|1.000|3.000|"));
  EXPECT_THAT(linesOf("Student_Grades_File.txt"),
              ElementsAre("0625||1|M1|0124711|005-5|Sem 1|N/A|9|1.000|1.000|B+|2017|2018|005|00503|03|001||Algebra",
                          StartsWith("0625||3|")));
  EXPECT_EQ(linesOf("Section_Staff_File.txt").at(0), "0625||005|000507|000507|2017|2018|00503|005-5||Y||Lund, K||");
  EXPECT_THAT(linesOf("Lookups.txt"), IsSupersetOf({"RaceCode|Y|Yes|||", "AttendanceTimeUnits|Period|Period|||Y"}));
}

TEST_F(Library, StopsAtAFileThatCannotBeWritten) {
  fs::create_directory(folder / "Course_File.txt");
  ui.system("file", path("Lookups.txt")).answer("Error creating TEXT file.");
  EXPECT_FALSE(ExportLibraryFiles());
  EXPECT_TRUE(fs::exists(folder / "Address_Contact_File.txt"));
  EXPECT_FALSE(fs::exists(folder / "Section_File.txt"));
}

TEST_F(Library, NeedsTheRightToAllThatItExports) {
  for (const auto right : {&PrivilegeSet::Passwords, &PrivilegeSet::Sensitive, &PrivilegeSet::Discipline,
                           &PrivilegeSet::Grades, &PrivilegeSet::Attendance}) {
    const auto before = std::exchange(SessionPrivileges.*right, 3);
    ui.answer("You do not have the privileges to export this data.");
    EXPECT_FALSE(ExportLibraryFiles());
    SessionPrivileges.*right = before;
  }
}

TEST_F(Library, ExportAllFilesEndsAtTheFirstThatFailsOrIsCancelled) {
  constexpr int files = 9;
  TestDatabase_Make({&names::EndingDays});
  PeriodAttendanceInUse = true;
  const auto nameFiles = [&](int count) {
    for (int n = 0; n < count; ++n) ui.system("file", path(std::to_string(n).c_str()));
  };
  for (int written = 0; written < files; ++written) {
    SCOPED_TRACE(written);
    nameFiles(written);
    ui.system("file", path("no folder/file")).answer("rror");
    ExportAllFiles();
    nameFiles(written);
    ui.system("file", "");
    ExportAllFiles();
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), written);
  }
  nameFiles(files);
  ui.answer("All files were exported to the selected destination.");
  ExportAllFiles();
}
}  // namespace
