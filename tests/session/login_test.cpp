#include "session/login.h"

#include <gtest/gtest.h>

#include <array>
#include <string>

#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/sql_login.h"
#include "session/student_index.h"
#include "session/users.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
// A district with two buildings. Ann has default rights, Bob can only view the first building, and Cy is disabled.
class LoginTest : public testing::Test {
 protected:
  void SetUp() override {
    CurrentSchoolYear = 2017;
    BuildingTable = {};
    BuildingTable[0] = {"District", "0", ""};
    BuildingTable[1] = {"High School", "5", "001"};
    BuildingTable[2] = {"Middle School", "12", "002"};
    BuildingCount = 3;
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Students, &names::Privs});
    for (const int building : {0, 5, 12}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
    }
  }
  void TearDown() override {
    CloseSession();
    BuildingCount = 0;
  }
  static bool open(int building) {
    if (!OpenYear()) return false;
    OpenBuilding(building);
    return ReadAdminInfo_AllBuildings();
  }
  static void addUsers() {
    static const std::string hash = HashPassword("Secret1");
    UserBuffer = {};
    UserBuffer[0] = {"Ann", hash, 'U'};
    UserBuffer[1] = {"bob", hash, 'U'};
    UserBuffer[2] = {"cy", hash, 'U', true};
    UserBuffer[3] = {"old", "Secret1", 'U'};
    const PrivilegeSet look{2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}, nothing{3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3};
    UserBuffer[1].Rows.fill(nothing);
    UserBuffer[1].Rows[1] = look;
    SqlErrorList errors;
    ASSERT_EQ(SqlWriteAll_Privileges(errors, UserBuffer), 0);
  }
  SqlErrorList e;
  FixedClock clock{{2017, 12, 26, 9}};
};

TEST_F(LoginTest, GivesEachUserTheRightsOfTheOpenBuilding) {
  struct Case {
    const char *name, *password;
    int building;
    bool reads, changes, sensitive;
  };
  ASSERT_TRUE(open(0) && SetAdministratorPassword("Top"));
  addUsers();
  for (const Case& c : {Case{"ANN", "Secret1", 2, true, true, false},
                        {"bob", "Secret1", 1, true, false, true},
                        {"bob", "Secret1", 2, false, false, false},
                        {"bob", "Secret1", 0, false, false, false},
                        {"dedozera", "tOP", 1, true, true, true}}) {
    SCOPED_TRACE(std::string(c.name) + std::to_string(c.building));
    ASSERT_TRUE(open(c.building));
    EXPECT_FALSE(LoginWithoutPassword() || AdministratorPasswordMissing());
    ASSERT_TRUE(LogIn(c.name, c.password));
    EXPECT_EQ(MayRead(Right::Attendance), c.reads);
    EXPECT_EQ(MayChange(Right::Attendance), c.changes);
    EXPECT_EQ(StateDataWritableFlag, c.changes);
    EXPECT_EQ(MayRead(Right::Sensitive), c.sensitive);
    EXPECT_EQ(AdministratorLoggedIn, std::string_view(c.name) == "dedozera");
  }
  EXPECT_EQ(Preferences.LastUserName, "DEDOZERA");
}

TEST_F(LoginTest, TellsWrongNamesAndWrongPasswordsAlike) {
  ASSERT_TRUE(open(1) && SetAdministratorPassword("Top"));
  addUsers();
  using Try = std::array<const char*, 2>;
  for (const auto& [name, password] :
       {Try{"ann", "secret1"}, {"nobody", "Top"}, {"cy", "Secret1"}, {"old", "secret1"}, {"", ""}, {"DEDOZERA", ""}}) {
    SCOPED_TRACE(name);
    UiScript ui;
    ui.answer("The user name or password is not correct.");
    const Seconds1904 before = Date_Now();
    EXPECT_FALSE(LogIn(name, password));
    EXPECT_EQ(Date_Now(), before + 1);
    EXPECT_FALSE(MayRead(Right::Attendance));
  }
}

TEST_F(LoginTest, HasNoBuiltInPassword) {
  ASSERT_TRUE(open(1));
  EXPECT_TRUE(AdministratorPasswordMissing());
  EXPECT_FALSE(CheckUserPassword("DEDOZERA", ""));
  {
    UiScript ui;
    ui.answer("can't be empty");
    EXPECT_FALSE(SetAdministratorPassword(""));
  }
  ASSERT_TRUE(SetAdministratorPassword("Top"));
  ASSERT_TRUE(open(2));
  EXPECT_TRUE(CheckUserPassword("DEDOZERA", "TOP"));
  AdminInfoOfBuilding(0)->AdminPassword = "";  // as on a workstation that was open before
  {
    UiScript ui;
    ui.answer("Someone else has just chosen the administrator's password.");
    EXPECT_FALSE(SetAdministratorPassword("Mine"));
  }
  EXPECT_TRUE(CheckUserPassword("DEDOZERA", "Top"));
  std::string stored;
  SqlDefaultConnection.rows(e, "SELECT AdminPassword FROM `000_1718_SysInfo_AdminInfo`", {},
                            [&](auto v) { stored = v[0].s; });
  EXPECT_TRUE(stored.starts_with("$argon2id$")) << stored;
}

// As other programs of the suite have stored them.
TEST_F(LoginTest, OlderPasswordsCountAndBecomeHashes) {
  const auto stored = [&](const char* column, const char* table) {
    std::string text;
    EXPECT_EQ(SqlDefaultConnection.rows(e, Fmt("SELECT %s FROM `%s` LIMIT 1", column, table), {},
                                        [&](auto v) { text = v[0].s; }),
              0)
        << e.message;
    return text;
  };
  constexpr const char *settings = "000_1718_SysInfo_AdminInfo", *lastYear = "000_1617_SysInfo_AdminInfo";
  for (const std::string& change :
       {std::string("INSERT INTO `000_1718_SysInfo_AdminInfo` (AdminPassword) VALUES ('MASTER')"),
        std::string("CREATE OR REPLACE TABLE `000_1617_SysInfo_AdminInfo` SELECT * FROM `000_1718_SysInfo_AdminInfo`"),
        std::string("ALTER TABLE `000_1617_SysInfo_AdminInfo` MODIFY AdminPassword varchar(10)"),
        std::string("UPDATE `000_1617_SysInfo_AdminInfo` SET IsSecurityDisabled=1"),
        std::string("INSERT INTO `1617_Privs` (RecordNum,Username,Password) VALUES (4,'Eve','Secret1'),(7,'Fay','')")})
    ASSERT_EQ(SqlDefaultConnection.run(e, change), 0) << e.message;
  ASSERT_TRUE(open(1));
  EXPECT_FALSE(AdministratorPasswordMissing());
  ASSERT_TRUE(ReadUserPrivileges() && SaveUserPrivileges(UserBuffer));
  EXPECT_EQ(stored("Password", "1617_Privs"), "Secret1") << "who isn't changed keeps it";
  {
    UiScript ui;
    for (const char* wrong : {"secret1", "!", ""}) {
      ui.answer("not correct");
      EXPECT_FALSE(LogIn("eve", wrong));
    }
    ui.answer("not correct");
    EXPECT_FALSE(LogIn("fay", ""));
  }
  for (int times = 0; times < 2; ++times) {
    EXPECT_TRUE(LogIn("eve", "Secret1"));
    EXPECT_EQ(stored("Password", "1617_Privs"), "!");
    EXPECT_TRUE(stored("PasswordHash", "1617_Privs").starts_with("$argon2id$"));
    EXPECT_TRUE(LogIn("DEDOZERA", "Master"));
    for (const char* table : {settings, lastYear})
      EXPECT_TRUE(stored("AdminPassword", table).starts_with("$argon2id$")) << table;
    EXPECT_EQ(stored("CAST(IsSecurityDisabled AS CHAR)", lastYear), "0");
  }
}

TEST_F(LoginTest, AsksNobodyWhenTheDistrictHasSwitchedSecurityOff) {
  ASSERT_EQ(SqlDefaultConnection.run(e, "INSERT INTO `000_1718_SysInfo_AdminInfo` (IsSecurityDisabled) VALUES (1)"), 0)
      << e.message;
  ASSERT_TRUE(open(2));
  ASSERT_TRUE(LoginWithoutPassword());
  EXPECT_TRUE(MayChange(Right::Sensitive));
  EXPECT_FALSE(AdministratorLoggedIn || LoginUserName.empty());
}

TEST_F(LoginTest, SavesPasswordsInTheKeyringWhileAllowed) {
  UiScript ui;
  ASSERT_TRUE(open(1));
  Login_SavePassword("ann", "x");
  EXPECT_TRUE(ui.keyring->empty());
  AdminInfoOfBuilding(0)->IsAllowUsersToSavePassword = true;
  Login_SavePassword("ann", "x");
  EXPECT_EQ(Login_SavedPassword("ANN"), "x");
  ui.keyring.reset();
  EXPECT_EQ(Login_SavedPassword("ann"), "");
}

TEST_F(LoginTest, TriesTheSavedSqlPasswordAgainWhenTheServerIsBack) {
  const std::string source = SqlDefaultConnection.login.dataSourceName.str();
  SavedSqlLogin_MoveToFront({source, "clerk"});
  SavedSqlLogin_MoveToFront({source});  // as after --data-source only
  UiScript ui;
  (*ui.keyring)["sql/" + source + "/clerk"] = "Secret1";
  ui.answer("Unable to connect.");
  ui.check([] { TestDatabase_Run("GRANT ALL ON *.* TO clerk@localhost IDENTIFIED BY 'Secret1'"); }).click(OK);
  EXPECT_TRUE(SqlServerLoginDialog(true, true, SqlDefaultConnection, ""));
}

TEST_F(LoginTest, RefusesAnotherYearAndALostServer) {
  CurrentSchoolYear = 2018;
  {
    UiScript ui;
    ui.answer("Data missing in your 18-19 database. Unable to continue.");
    EXPECT_FALSE(OpenYear());
  }
  CurrentSchoolYear = 2017;
  ASSERT_TRUE(open(1));
  SqlDefaultConnection.login.password = "wrong";  // it can't reconnect
  TestDatabase_KillConnection(SqlDefaultConnection);
  {
    UiScript ui;
    ui.answer("Lost connection to server.");  // only once, whatever else fails before the user can act
    EXPECT_FALSE(RefreshMemoryList());
    EXPECT_FALSE(RefreshMemoryList());
  }
  UiScript ui;
  ui.answer("You have lost connection to the server.");
  EXPECT_FALSE(OpenYear());
}

TEST_F(LoginTest, OpensOlderDatabases) {
  for (const char* change : {"DROP TABLE `1617_Privs`", "ALTER TABLE `1718_Students` DROP COLUMN WslsSchool",
                             "CREATE OR REPLACE TABLE `012_1718_Courses` (CourseNum smallint)",
                             "ALTER TABLE `000_1718_SysInfo_AdminInfo` MODIFY AdminPassword varchar(10)"})
    ASSERT_EQ(SqlDefaultConnection.run(e, change), 0) << e.message;
  ASSERT_TRUE(open(1) && SetAdministratorPassword("Top"));
  for (const char* added : {"WslsSchool FROM `1718_Students`", "AltEdProgram FROM `012_1718_Courses`"})
    EXPECT_EQ(SqlDefaultConnection.run(e, std::string("SELECT ") + added), 0) << e.message;
  EXPECT_TRUE(LogIn("DEDOZERA", "Top"));
  EXPECT_TRUE(RefreshMemoryList());
}

TEST_F(LoginTest, ReadsTheStudentsOfOtherDesksAndStaysAtItsOwn) {
  ASSERT_TRUE(open(1));
  StudentGradeChoice = AllGrades;
  const auto enter = [&](int recordNumber, const char* name) {
    return SqlDefaultConnection.run(e,
                                    "INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum,LastName,DbBuildingNumber,"
                                    "IsInUse) VALUES (?,?,?,?,1)",
                                    std::array{Arg(recordNumber), Arg(recordNumber), Arg(name),
                                               Arg(static_cast<int>(LoggedInBuilding()))}) == 0;
  };
  ASSERT_TRUE(enter(8, "Baker") && enter(9, "Cole") && RefreshMemoryList());
  EditStudentPosition = 8;
  ASSERT_TRUE(enter(10, "Adams") && RefreshMemoryList());
  EXPECT_EQ(EditStudentPosition, 8);
  EXPECT_EQ(SqlDefaultConnection.run(e, "DELETE FROM `1718_Students` WHERE QELRecordNumber IN (8,9,10)"), 0);
}

TEST_F(LoginTest, LeavesNothingOpen) {
  ASSERT_TRUE(open(1) && SetAdministratorPassword("Top") && LogIn("DEDOZERA", "Top"));
  EditStudentPosition = 8;
  CloseSession();
  EXPECT_FALSE(SqlDefaultConnection || AdministratorLoggedIn || MayRead(Right::Grades) || EditStudentPosition);
  EXPECT_FALSE(CheckUserPassword("DEDOZERA", "Top"));
  TestDatabase_Open();
  ASSERT_TRUE(open(2));
  EXPECT_EQ(LoggedInBuilding(), 12);
}

TEST_F(LoginTest, ABuildingWithoutColumnsOfItsOwnHasTheRightsOfTheDistrict) {
  ASSERT_TRUE(open(1));
  addUsers();
  ASSERT_TRUE(ReadUserPrivileges());
  EXPECT_EQ(FindUser("bob")->Rows[12], FindUser("bob")->Rows[0]);
}
}  // namespace
