// The steps of docs/administration.md, with the real tool and a user who has rights to only one database.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

#include "grades/report_cards/format_options.h"
#include "office/student_data/edited_student.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/school_data.h"
#include "session/session.h"
#include "session/student_index.h"
#include "shell/shell.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "sql/tables/Sql_DatabaseVersion.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_Students.h"
#include "state/minnesota/course_codes/course_codes.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
using testing::AllOf;
using testing::HasSubstr;
constexpr ItemId building = 2701, user = 1101, password = 1102, sqlPassword = 1103;
const std::string secret = "a password of far more than twenty-nine characters";

std::string contents(const std::filesystem::path& file) {
  std::ostringstream all;
  all << std::ifstream(file).rdbuf();
  return all.str();
}

class NewDistrictTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Run("DROP DATABASE " + source);
    TestDatabase_Run("CREATE DATABASE " + source + " CHARACTER SET latin1");
    TestDatabase_Run("GRANT ALL ON " + source + ".* TO office@localhost IDENTIFIED BY '" + secret + "'");
    std::filesystem::remove_all(folder);
  }
  void TearDown() override { ShellQuit(); }

  // `typed`: the answers to its questions, one per line.
  bool tool(std::string arguments, const std::string& typed = secret + "\n") {
    const std::string output = folder.string() + ".txt";
    if (!arguments.starts_with("settings")) arguments += " --data-source " + source + " --user office";
    const std::string command = "printf '" + typed + "' | env -u DISPLAY -u WAYLAND_DISPLAY -u QT_QPA_PLATFORM " +
                                "\"$QEL_DISTRICT_TOOL\" " + arguments + " --settings " + folder.string() + " >" +
                                output + " 2>&1";
    const bool succeeded = std::system(command.c_str()) == 0;
    said = contents(output);
    return succeeded;
  }
  void set(const std::string& key, const std::string& value) {
    std::string text = contents(folder / "District.ini");
    if (const auto at = text.find("\n" + key + "="); at != text.npos) text.erase(at, text.find('\n', at + 1) - at);
    std::ofstream(folder / "District.ini") << text << key << "=" << value << "\n";
  }
  bool start() {
    ShellQuit();
    return ShellStart({folder, {source, "office", secret}});
  }

  const std::string source = TestDatabase_Login().dataSourceName.str();
  const std::filesystem::path folder = std::filesystem::path(std::getenv("QEL_TEST_FOLDER")) / "new-district";
  FixedClock clock{{2026, 10, 5, 9}};
  std::string said;
  SqlErrorList e;
  UiScript ui;
};

TEST_F(NewDistrictTest, StartsAddsABuildingAndAYear) {
  EXPECT_FALSE(tool("create --empty"));  // as when the folder's name is misspelled
  EXPECT_THAT(said, HasSubstr("There is no District.ini in"));
  ASSERT_TRUE(tool("settings --state 1 --buildings 1 --year 2026")) << said;
  EXPECT_FALSE(tool("create --empty"));
  EXPECT_THAT(said, HasSubstr("missing: DistrictNumber"));
  set("DistrictNumber", "625");
  set("DistrictName", "Pine Lake");
  set("Building1Number", "5");
  set("Building1Name", "High School");
  EXPECT_FALSE(tool("create --empty", secret + "\nTop\nTip\n"));
  ui.answer("Data missing in your 26-27 database.");  // nobody gets in before there is a password
  EXPECT_FALSE(start());
  ASSERT_TRUE(tool("create --empty", secret + "\nTop\nTop\n")) << said;
  EXPECT_THAT(said, HasSubstr("DEDOZERA"));

  ui.type(sqlPassword, secret).click(OK).pick(building, "High School").click(OK);
  ui.type(user, "DEDOZERA").type(password, "Top").click(OK);
  ASSERT_TRUE(ShellStart({folder, {source, "office", ""}}));
  ASSERT_TRUE(ReadRCFormatOptions());
  EXPECT_EQ(CurrentRCFormatOptions(), DefaultRCFormatOptions()) << "the first report cards have headings";
  int lee = 0;
  StudentDraft ann(KindOfNewStudent(lee));
  ASSERT_TRUE(ann.open());
  ann.now.LastName = "Lee";
  ann.now.Gender = 'F';
  ASSERT_TRUE(SaveStudent(ann, true));
  CurrentAdminInfo->SchoolPeriods = 9;
  ASSERT_TRUE(WriteAdminInfo(*CurrentAdminInfo));
  CurrentAdminInfo->SchoolData.YearCapture = 170;
  CurrentAdminInfo->SchoolData.Lines[8].TitleOne = 'Y';
  ASSERT_TRUE(SaveSysInfoSchoolData());

  ASSERT_TRUE(MakeCodesOfBuilding(names::StarCodes));
  ASSERT_EQ(SqlDefaultConnection.run(e, "INSERT INTO `005_2627_StarCodes` VALUES (1,90101)"), 0) << e.message;

  ASSERT_TRUE(tool("add-year")) << said;
  EXPECT_THAT(said, HasSubstr("SchoolYear=2027"));
  set("Building2Number", "12");
  set("Building2Name", "Middle School");
  ui.pick(building, "Middle School").click(OK).answer("Building 12 of District.ini is not in the database yet.");
  EXPECT_FALSE(start());
  ASSERT_TRUE(tool("create --empty")) << said;
  for (const char* slip : {"create", "create --students 40"}) EXPECT_FALSE(tool(slip));  // neither may turn logins off
  const auto number = [this](const char* first, const char* second) {
    set("Building1Number", first);
    set("Building2Number", second);
  };
  number("12", "5");  // rights go by position: a changed file gives nobody the rights to another building
  ui.answer("District.ini names High School, number 12, as building 1.");
  EXPECT_FALSE(start());
  EXPECT_FALSE(tool("create --empty"));
  EXPECT_THAT(said, HasSubstr("District.ini names High School, number 12, as building 1."));
  number("5", "12");
  ui.pick(building, "Pine Lake").click(OK).type(user, "DEDOZERA").type(password, "Top").click(OK);
  ASSERT_TRUE(start());
  EXPECT_EQ(MemoryList[static_cast<std::size_t>(lee)].LastName, "Lee");

  set("SchoolYear", "2027");
  ui.pick(building, "High School").click(OK);
  ui.type(user, "DEDOZERA").type(password, "Mine").click(OK).answer("The user name or password is not correct.");
  ui.type(password, "Top").click(OK);
  ASSERT_TRUE(start());
  EXPECT_EQ(LastPeriodNumber, 9);
  ASSERT_TRUE(ReadSysInfoSchoolData());
  EXPECT_EQ(CurrentAdminInfo->SchoolData.Lines[8].TitleOne, 'Y');
  EXPECT_EQ(CurrentAdminInfo->SchoolData.YearCapture, 0) << "day 170 has another date";
  StarCodeTable codes;
  ASSERT_TRUE(ReadStarCodes(codes));
  EXPECT_EQ(codes[1], 90101);
  EXPECT_TRUE(TableExists("012_2728_SysInfo_AdminInfo"));
  for (const int year : {2026, 2027}) {
    DatabaseVersion version;
    EXPECT_EQ(SqlFetchByYear_DatabaseVersion(e, version, year), 0);
    EXPECT_TRUE(version.MajorVersion == 1 && version.MinorVersion == 1);
  }

  ASSERT_EQ(SqlDefaultConnection.run(e, "UPDATE `000_2728_SysInfo_AdminInfo` SET AdminPassword=''"), 0) << e.message;
  ui.pick(building, "High School").click(OK).type(sqlPassword, secret).click(OK);
  ui.type(1101, "New").type(1102, "New").click(OK);
  ASSERT_TRUE(start());
  set("SchoolYear", "2026");
  ui.pick(building, "High School").click(OK).type(user, "DEDOZERA").type(password, "New").click(OK);
  ASSERT_TRUE(start()) << "a lost password is chosen anew for all years";
}

TEST_F(NewDistrictTest, TheSettingsHaveEachKeyThatIsRead) {
  ASSERT_TRUE(tool("settings --state 1 --buildings 1")) << said;
  const std::string written = contents(folder / "District.ini");
  const std::string reader = contents(std::getenv("QEL_SOURCE_DIR") + std::string("/src/session/settings.cpp"));
  const std::regex key("\"([A-Z][A-Za-z]+)\"");
  int keys = 0;
  for (std::sregex_iterator found(reader.begin(), reader.end(), key), end; found != end; ++found, ++keys)
    EXPECT_THAT(written, HasSubstr((*found)[1].str()));
  EXPECT_GT(keys, 20);
}

// Elementary school 5 goes up to grade 6; high school 12 has the rest. A student's reference number tells the grade.
class NextYearTest : public NewDistrictTest {
 protected:
  void SetUp() override {
    NewDistrictTest::SetUp();
    ASSERT_TRUE(tool("settings --state 1 --buildings 2 --year 2026")) << said;
    for (const auto& [key, value] : {std::pair{"DistrictNumber", "625"},
                                     {"DistrictName", "Pine Lake"},
                                     {"Building1Number", "5"},
                                     {"Building1Name", "Elementary"},
                                     {"Building2Number", "12"},
                                     {"Building2Name", "High School"}})
      set(key, value);
    ASSERT_TRUE(tool("create --empty", secret + "\nTop\nTop\n") && tool("add-year")) << said;
    set("SchoolYear", "2027");
    TestDatabase_Open();
  }
  void store(int year, std::vector<StudentsRow> students) {
    RegisterTableNames(year);
    ASSERT_EQ(StudentsTable.insert(e, students), 0) << e.message;
  }
  static StudentsRow student(int number, int grade) {
    StudentsRow s;
    s.QELRecordNumber = number;
    s.StudentID = 100 + number;
    s.StuRefNum = static_cast<std::uint32_t>(1000 + grade);
    s.LastName = "Lee";
    s.FirstName = "Grade " + std::to_string(grade);
    s.IsInUse = s.IsMember = true;
    s.Grade = static_cast<std::uint8_t>(grade);
    s.DbBuildingNumber = grade <= 6 || grade == 98 ? 5 : 12;
    s.BuildingNumber = s.DbBuildingNumber;
    s.LockerNumber = "77";
    s.Homeless = true;
    return s;
  }
  std::map<std::uint32_t, std::string> nextYear() {  // record and student number, grade, building, locker
    RegisterTableNames(2027);
    std::vector<StudentsRow> rows;
    EXPECT_EQ(LoadFileIntoMem_WholeStudents(e, rows), 0) << e.message;
    std::map<std::uint32_t, std::string> found;
    for (const StudentsRow& s : rows) {
      found[s.StuRefNum] = Fmt("%d %d: %d in %d %s", s.QELRecordNumber, static_cast<int>(s.StudentID), s.Grade,
                               static_cast<int>(s.DbBuildingNumber), s.LockerNumber.c_str());
      EXPECT_FALSE(s.Homeless) << "is asked anew each year";
      EXPECT_EQ(s.BuildingNumber, s.DbBuildingNumber);
    }
    return found;
  }
};

TEST_F(NextYearTest, StudentsGoOnAGradeHigher) {
  std::vector<StudentsRow> students;
  for (int grade = 0; grade <= 12; ++grade) students.push_back(student(1 + grade, grade));
  students.push_back(student(20, 98));
  students.push_back(student(21, 50));  // in early childhood
  students.back().Grade = 0;
  students.back().KindergartenGroup = 5;
  students.back().DbBuildingNumber = students.back().BuildingNumber = 5;
  students.push_back(student(22, 51));  // has left
  students.back().IsMember = false;
  store(2026, students);
  ASSERT_EQ(SqlSaveAll_StudentLunch(e, {{1003, {'F', true, 250}}, {1012, {'P', false, 120410}}}), 0) << e.message;
  StudentsRow newcomer = student(4, 60);  // with the numbers of the third-grader
  newcomer.Homeless = false;
  store(2027, {newcomer});

  ASSERT_TRUE(tool("add-students")) << said;
  EXPECT_THAT(
      said, AllOf(HasSubstr("14 students went on; 1 of grade 12 and 1 who left did not."),
                  HasSubstr("(1 account, $1,204.10) stays in 2026-27"), HasSubstr("early childhood. Change the grade"),
                  HasSubstr("Lee, Grade 50"), HasSubstr("in the new year has the old one:\n  Lee, Grade 3, now 113\n"),
                  HasSubstr("Transcript Linker on there (File > Administrator Options):\n  ")));
  auto expected = std::map<std::uint32_t, std::string>{{1003, "13 113: 4 in 5 77"},
                                                       {1006, "7 107: 7 in 12 "},
                                                       {1011, "12 112: 12 in 12 77"},
                                                       {1050, "21 121: 0 in 5 77"},
                                                       {1098, "20 120: 98 in 5 77"}};
  auto found = nextYear();
  EXPECT_EQ(found.size(), 15u);
  for (const auto& [refNum, text] : expected) EXPECT_EQ(found[refNum], text) << refNum;
  std::unordered_map<std::uint32_t, StudentLunchRecord> accounts;
  ASSERT_EQ(SqlFetchAll_StudentLunch(e, accounts), 0);
  EXPECT_TRUE(accounts.at(1003) == (StudentLunchRecord{'\0', true, 0}));
  EXPECT_EQ(accounts.at(1098).LunchStatus, 'A');

  // Students deleted in the new year come back only after a "yes". Existing ones stay unchanged.
  ASSERT_EQ(SqlDefaultConnection.run(e, "DELETE FROM `2728_Students` WHERE StuRefNum=1001"), 0);
  ASSERT_EQ(SqlDefaultConnection.run(e, "UPDATE `2728_Students` SET LastName='Moe',Grade=9 WHERE StuRefNum=1002"), 0);
  ASSERT_EQ(SqlDefaultConnection.run(e, "UPDATE `2627_Students` SET IsMember=0 WHERE StuRefNum=1003"), 0);
  ASSERT_EQ(SqlDefaultConnection.run(e, "UPDATE `2728_Students` SET StuRefNum=9,LastName='LEE' WHERE StuRefNum=1004"),
            0);  // by hand
  ASSERT_TRUE(tool("add-students", secret + "\nno\n")) << said;
  EXPECT_THAT(said, HasSubstr("Add 1 student? (yes or no) Nobody has been added.\n"));
  EXPECT_EQ(nextYear().size(), 14u);
  ASSERT_TRUE(tool("add-students", secret + "\nyes\n")) << said;
  EXPECT_THAT(said, AllOf(HasSubstr("Moe, Grade 2 (Lee, Grade 2 last year)"),
                          HasSubstr("inactive if they won't return:\n  Lee, Grade 3\n"),
                          HasSubstr("Ref #):\n  Lee, Grade 4: 1004\n")));
  found = nextYear();
  EXPECT_EQ(found[1001], "2 102: 2 in 5 77");
  EXPECT_EQ(found[1002], "3 103: 9 in 5 77");
  ASSERT_EQ(SqlDefaultConnection.run(e, "DELETE FROM `2728_Students` WHERE StuRefNum=1001"), 0);
  ASSERT_TRUE(tool("add-students", secret + "\ny\n")) << said;
  EXPECT_EQ(nextYear().size(), 15u);
}

TEST_F(NewDistrictTest, TheSampleIsOfTheYearAskedFor) {
  ASSERT_TRUE(tool("create --year 2031 --students 40")) << said;
  ui.pick(building, 3).click(OK);
  ASSERT_TRUE(start());
  int number = 0;
  std::int64_t strangers = -1;
  SqlGetOneLong(e, "SELECT SUM(BuildingNumber<>?) FROM `3132_Students` WHERE DbBuildingNumber=?", strangers,
                std::array{Arg(KindOfNewStudent(number).read(false)->BuildingNumber), Arg(LoggedInBuilding())});
  EXPECT_EQ(strangers, 0) << e.message;
  EXPECT_FALSE(tool("create --empty --year 2032"));
  EXPECT_THAT(said, HasSubstr("District.ini does not agree with --year"));
}
}  // namespace
