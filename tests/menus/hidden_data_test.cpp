// No command may reveal data that the user has no right to. Each must open, preview, print and write the same after
// only those data have changed.
#include <gmock/gmock.h>

#include <map>

#include "menus/sample_district.h"
#include "menus/visitor.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/right_names.h"
#include "session/session.h"
#include "shell/commands.h"
#include "shell/shell.h"
#include "support/database.h"
#include "support/fixed_clock.h"

namespace {
using enum Right;

struct Secret {
  Right right;
  const char* table;    // of every building and year
  const char* columns;  // "#": 1 or 2
};
const Secret secrets[] = {
    // not the birth date: it is next to many names, to tell students apart
    {Attendance, "Attendance", "AttendanceValue=#"},
    {Schedules, "ScheduleGrades", "Sections=#"},
    {Grades, "ScheduleGrades", "TermGrade=#,YearGrade=#,SubTermA_1=#"},
    {Grades, "ScheduleGradesOther", "Earned=7#,Attempted=8#,GradePoints=9#"},
    {Grades, "Transcript_Students", "GradeNumber=#"},
    {Grades, "TestScores", "Score='7#'"},
    {PeriodAttendance, "PeriodAttendance", "Per01Attend=#,Per02Attend=#,Per03Attend=#"},
    {Health, "HealthHistory", "Comment='Z#',Date='199#-09-09'"},
    {Health, "HealthNotes", "Note='Z#'"},
    {Health, "Immunizations", "Comment='Z#',Date='199#-09-09'"},
    {Discipline, "Discipline", "ViolationCode=#,Comment1='Z#',ReportingPerson='Z#'"},
    {Discipline, "Removals", "LengthInDays=7#"},
    {StateReporting, "Marss", "PercentEnrolled=7#,StateAidCategory=#"},
    {StateReporting, "Standards_High", "Comment='Z#'"},
    {StateReporting, "Standards_Basic", "TestScore=7#"},
    {StudentGeneralData, "Students", "SocialSecurityNumber='77777777#',LockerNumber='Z#',Race=#"},
    {StudentGeneralData, "Contacts", "Address='Z#',Phone01_Number='Z#',Email='Z#'"},
    {StudentGeneralData, "StuContactRefOther", "Birthplace='Z#',EmailAddress='Z#',Comments='Z#'"},
    {Lunch, "StudentLunch", "Balance=7#"},
    {Activities, "Activities_Student", "Comment='Z#'"},
    {Passwords, "StuContactRefOther", "Password='Z#'"},
    {Passwords, "Contacts", "SupervisorPassword='Z#'"},
    {Passwords, "SysInfo_Teachers", "Password='Z#'"},
    {Sensitive, "StudentLunch", "LunchStatus=ELT(#,'F','R')"},
    {Sensitive, "Students", "MN_EconomicIndicator=#"},
    {StandardsAndBenchmarks, "SB_StandardResults", "ResultID=#,Comment='Z#'"},
    {StandardsAndBenchmarks, "SB_BenchmarkResults", "ResultID=#,Comment='Z#'"},
};

// Commands whose own purpose needs the data.
struct MeantSight {
  int command;
  Right right;
  const char* why;
};
const MeantSight meantSights[] = {
    {1301, Schedules, "grades are entered by course and section"},
    {1303, Schedules, "the same"},
    {1508, Schedules, "the same"},
    {1403, Schedules, "the term of a section says which of its grades count"},
    {1801, Schedules, "a transcript shows the classes that the schedule hands over"},
    {1812, StateReporting, "the state's tests are test scores too"},
    {3504, StudentGeneralData, "the state wants to know the race"},
    {3507, StudentGeneralData, "the same"},
    {3601, StudentGeneralData, "the same"},
    {3602, StudentGeneralData, "the same"},
    {3601, Sensitive, "and the economic status"},
    {3602, Sensitive, "the same"},
    {3605, Grades, "Carl Perkins reports who has passed"},
    {3606, Grades, "the same"},
    {10009, Health, "who has no physical examination may not play"},
    {15902, StudentGeneralData, "bills go to an address"},
    {15907, StudentGeneralData, "the same for letters"},
    {16014, StudentGeneralData, "the same"},
    {16009, Attendance, "claims are checked against the average attendance"},
    {21401, StudentGeneralData, "schedules name the locker, and absences whom to call"},
};

struct User {
  const char* name;
  std::vector<Right> lacks;
};
void PrintTo(const User& user, std::ostream* out) { *out << user.name; }

class HiddenData : public testing::TestWithParam<User> {
 protected:
  struct Entry {
    Module module;
    int command;
    bool mayConfirm;  // Read Only rights allow it too, and then nothing is written
  };

  void open(RightLevel level) {
    district.open(SampleDistrict::HighSchool, level);
    AdministratorLoggedIn = AdminInfoOfBuilding(0)->IsSecurityDisabled = CurrentAdminInfo->IsSecurityDisabled = false;
    for (const Right right : GetParam().lacks)
      SessionPrivileges.*NamedRights[static_cast<int>(right) - 1].level = static_cast<int>(RightLevel::NoAccess);
  }

  void change(char version) {
    Connection administrator;
    TestDatabase_Open(administrator);
    SqlErrorList e;
    for (const Secret& secret : secrets) {
      if (!std::ranges::count(GetParam().lacks, secret.right)) continue;
      std::string columns = secret.columns;
      std::ranges::replace(columns, '#', version);
      std::vector<std::string> tables;
      const std::string query =
          "SELECT table_name FROM information_schema.tables WHERE table_schema=DATABASE() AND table_name REGEXP ?";
      administrator.rows(e, query, std::array{Arg(Fmt("^([0-9]+_)*%s$", secret.table))},
                         [&](auto row) { tables.push_back(row[0].s); });
      EXPECT_FALSE(tables.empty()) << secret.table;
      for (const std::string& table : tables)
        EXPECT_EQ(administrator.run(e, "UPDATE " + SqlName(table) + " SET " + columns), 0) << table << e.message;
    }
  }

  static Visitor::Sights visit(const Entry& entry) {
    Visitor::Sights sights;
    Visitor visitor(entry.mayConfirm ? Visitor::Exports : Visitor::Cancels, &sights);
    const auto preferences = Preferences;
    visitor.begin();
    if (entry.module != OpenModule) SwitchModuleMenuBar(entry.module);
    try {
      DoMenuCommand(entry.command);
    } catch (const Visitor::Stuck& stuck) { ADD_FAILURE() << entry.command << ": " << stuck.why << visitor.trail(); }
    for (const std::string& line : visitor.exported()) sights.insert(line);
    Preferences = preferences;
    QuitFlag = false;
    return sights;
  }

  std::vector<Entry> newEntries(RightLevel level) {  // those that the level before did not allow
    std::vector<Entry> found;
    for (const auto& [module, menu] : MenusOfState(Minnesota))
      for (const Command& command : menu->commands)
        if (CommandAllowed(command.id) && visited.insert(command.id).second)
          found.push_back({module, command.id, level == RightLevel::ReadOnly});
    return found;
  }

  static bool isMeant(int command) {
    return std::ranges::any_of(meantSights, [&](const MeantSight& sight) {
      return sight.command == command && std::ranges::count(GetParam().lacks, sight.right);
    });
  }

  static constexpr int switchDatabases = 201;
  std::set<int> visited{Line.id, switchDatabases};
  FixedClock clock{{2018, 2, 6, 9}};
  SampleDistrict district{"--students 26", Minnesota};
};

TEST_P(HiddenData, IsSeenNowhere) {
  for (const RightLevel level : {RightLevel::ReadOnly, RightLevel::MakeChanges}) {
    change('1');
    open(level);
    const std::vector<Entry> commands = newEntries(level);
    std::map<int, Visitor::Sights> seen;
    for (const Entry& entry : commands) seen[entry.command] = visit(entry);
    change('2');
    open(level);
    std::vector<Entry> differing;
    for (const Entry& entry : commands)
      if (!isMeant(entry.command) && visit(entry) != seen[entry.command]) differing.push_back(entry);
    // Many windows open with the last choice made there, so only from now on do all of them open alike.
    for (const Entry& entry : differing) seen[entry.command] = visit(entry);
    change('1');
    open(level);
    for (const Entry& entry : differing) {
      Visitor::Sights lines;
      std::ranges::set_symmetric_difference(visit(entry), seen[entry.command], std::inserter(lines, lines.end()));
      EXPECT_THAT(lines, testing::IsEmpty()) << entry.command;
    }
  }
}

// For each right, a user lacks it but has the rights whose commands might show its data.
INSTANTIATE_TEST_SUITE_P(Menus, HiddenData,
                         testing::Values(User{"Files", {Health, Discipline, PeriodAttendance, Passwords, Sensitive}},
                                         User{"Grades", {Grades, Activities, StandardsAndBenchmarks}},
                                         User{"Students", {StudentGeneralData}},
                                         User{"Attendance", {Attendance, Lunch}},
                                         User{"Schedules", {Schedules, StateReporting}}),
                         testing::PrintToStringParamName());
}  // namespace
