// Runs every command, in each state that shows it, in a small sample district and in an empty one.
// Escape, or confirming as a Read Only user, must change no table and leave no transaction or lock.
//   QEL_COMMANDS=409,501-507 ./test menus [Iowa]   only these commands, in one state
#include <gmock/gmock.h>
#include <sanitizer/common_interface_defs.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "menus/sample_district.h"
#include "menus/visitor.h"
#include "session/preferences.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "shell/commands.h"
#include "shell/shell.h"
#include "support/database.h"
#include "support/fixed_clock.h"

namespace {
// Commands that are meant to write anyway. `table`: a part of its name.
struct MeantWrite {
  int command;
  const char* table;
  const char* why;
};
const std::vector<MeantWrite> meantWrites = {
    {420, "MARSS", "the first status lines are brought up to date before anything is exported"},
    {803, "_180206_", "the backups are made before the options are asked for"},
    {807, "_180206_", "the same"},
    {1801, "Transcript_", "Bring Up To Date asks nothing before it runs"},
    {7901, "Sims", "Set-up and Calculate Attendance ask nothing before they run"},
    {7903, "Sims", "the same"},
    {7904, "Sims", "the same"},
    {7905, "Sims", "the same"},
    {21001, "SequenceNumbers", "a file for Wisconsin takes the next number, whoever makes it"},
    {21004, "SequenceNumbers", "the same"},
    {21006, "SequenceNumbers", "the same"},
    {21007, "SequenceNumbers", "the same"},
    {21009, "SequenceNumbers", "the same"},
    {21011, "SequenceNumbers", "the same"},
    {21013, "SequenceNumbers", "the same"},
    {21014, "SequenceNumbers", "the same"},
};

constexpr int switchDatabases = 201;  // ends the session when it is confirmed
constexpr int mostRuns = 6;           // of one command, to reach buttons that close its window
constexpr unsigned mostSeconds = 300;

bool isAskedFor(int command) {
  const char* asked = std::getenv("QEL_COMMANDS");
  if (!asked || !*asked) return true;
  std::istringstream ranges(asked);
  for (std::string range; std::getline(ranges, range, ',');) {
    int first = 0, last = 0;
    if (std::sscanf(range.c_str(), "%d-%d", &first, &last) == 1) last = first;
    if (command >= first && command <= last) return true;
  }
  return false;
}

struct Entry {
  Module module;
  const Command* command;
};
std::vector<Entry> commandsOf(int state) {
  std::vector<Entry> entries;
  std::set<int> seen;
  for (const auto& [module, menu] : MenusOfState(state))
    for (const Command& command : menu->commands)
      if (command.id != Line.id && isAskedFor(command.id) && seen.insert(command.id).second)
        entries.push_back({module, &command});
  return entries;
}

// A crash or a hang ends the test program: its last line names the command.
std::string running;
void tellWhatRuns() { std::fprintf(stderr, "\nENDED IN %s\n", running.c_str()); }
void endBySignal(int) {
  tellWhatRuns();
  _exit(1);
}

std::int64_t numberOf(Connection& connection, std::string_view query) {
  SqlErrorList e;
  std::int64_t number = 0;
  EXPECT_EQ(connection.rows(e, query, {}, [&](std::span<const Value> row) { number = row[0].i; }), 0) << e.message;
  return number;
}

// Sees the tables as another user does. Reads them again only after a statement that may have changed them.
class TableWatch {
 public:
  TableWatch() {
    TestDatabase_Open(desk_);
    sums_ = checksums();
    sqlFault = [this](std::string_view statement) {
      const auto begins = [&](const char* word) { return statement.starts_with(word); };
      written_ |= std::ranges::none_of(std::array{"SELECT", "SHOW", "SET", "START", "COMMIT", "ROLLBACK"}, begins);
      return false;
    };
  }
  ~TableWatch() { sqlFault = {}; }

  std::set<std::string> changed() {  // since the last call; a new table without rows is no change
    std::set<std::string> tables;
    if (!written_) return tables;
    const Sums before = std::exchange(sums_, checksums());
    Sums differing;
    std::ranges::set_symmetric_difference(before, sums_, std::inserter(differing, differing.end()));
    for (const auto& [table, sum] : differing) tables.insert(table);
    written_ = false;
    return tables;
  }

 private:
  using Sums = std::set<std::pair<std::string, std::int64_t>>;
  Sums checksums() {
    SqlErrorList e;
    std::string tables;
    desk_.rows(e, "SHOW TABLES", {},
               [&](std::span<const Value> row) { tables += (tables.empty() ? "`" : ",`") + row[0].s + "`"; });
    Sums sums;
    const auto add = [&](std::span<const Value> row) {
      if (row[1].i) sums.emplace(Str_UpperCopy(row[0].s.substr(row[0].s.find('.') + 1)), row[1].i);
    };
    EXPECT_EQ(desk_.rows(e, "CHECKSUM TABLE " + tables, {}, add), 0) << e.message;
    EXPECT_FALSE(sums.empty());
    return sums;
  }

  Connection desk_;
  Sums sums_;
  bool written_ = false;
};

struct State {
  int number;
  const char* name;
};
void PrintTo(const State& state, std::ostream* out) { *out << state.name; }

class EveryCommand : public testing::TestWithParam<State> {
 protected:
  using enum SampleDistrict::Place;

  void SetUp() override {
    if (commands.empty()) GTEST_SKIP();
    __sanitizer_set_death_callback(tellWhatRuns);
    for (const int signal : {SIGABRT, SIGALRM}) std::signal(signal, endBySignal);
  }

  void walk(const SampleDistrict& district, SampleDistrict::Place place, RightLevel level) {
    const bool readOnly = level == RightLevel::ReadOnly;
    ASSERT_NO_FATAL_FAILURE(district.open(place, level));
    TableWatch tables;
    for (const auto& [module, command] : commands) {
      if ((command->shown && !command->shown()) || !CommandAllowed(command->id)) continue;
      if (readOnly && command->id == switchDatabases) continue;
      running =
          Fmt("command %d \"%s\" (%s, %s login, %s)", command->id, std::string(command->text).c_str(), GetParam().name,
              place == District ? "district" : "building", readOnly ? "a Read Only user confirms" : "cancelled");
      if (!visit(module, command->id, readOnly ? Visitor::Confirms : Visitor::Cancels, tables))
        ASSERT_NO_FATAL_FAILURE(district.open(place, level));  // what this command left is not the next one's fault
    }
  }

  // False: the test has failed.
  bool visit(Module module, int command, Visitor::Manner manner, TableWatch& tables) {
    Visitor visitor(manner);
    const auto preferences = Preferences;
    std::string faults;
    for (int run = 0; run < mostRuns && faults.empty() && (run == 0 || visitor.hasMoreToTry()); ++run) {
      visitor.begin();
      alarm(mostSeconds);
      faults = runCommand(module, command);
      faults += leftBehind(command, tables);
      alarm(0);
      Preferences = preferences;
      QuitFlag = false;
    }
    if (!faults.empty()) ADD_FAILURE() << running << ":" << faults << "\n  Steps: " << visitor.trail();
    return faults.empty();
  }

  static std::string runCommand(Module module, int command) {
    SCOPED_TRACE(running);  // for Qt warnings
    try {
      if (module != OpenModule) SwitchModuleMenuBar(module);
      DoMenuCommand(command);
      return "";
    } catch (const Visitor::Stuck& stuck) { return "\n  " + stuck.why; } catch (const std::exception& thrown) {
      return std::string("\n  It throws ") + thrown.what();
    }
  }

  static std::string leftBehind(int command, TableWatch& tables) {
    std::string faults = SqlDefaultConnection ? "" : "\n  The session is closed.";
    for (Connection* connection : {&SqlDefaultConnection, &SqlSecondConnection}) {
      if (!*connection) continue;
      if (connection->inTransaction || numberOf(*connection, "SELECT @@in_transaction"))
        faults += "\n  A transaction stays open.";
      if (numberOf(*connection, "SELECT RELEASE_ALL_LOCKS()")) faults += "\n  A named lock stays held.";
    }
    for (const std::string& table : tables.changed()) {
      const auto isMeant = [&](const MeantWrite& write) {
        return write.command == command && table.find(Str_UpperCopy(write.table)) != table.npos;
      };
      if (table.starts_with("LOCK_") || table.find("_LOCK_") != table.npos) {  // it remembers who held it last
        if (numberOf(SqlDefaultConnection, "SELECT COUNT(*) FROM `" + table + "` WHERE IsLocked"))
          faults += "\n  The lock " + table + " stays held.";
      } else if (std::ranges::none_of(meantWrites, isMeant)) {
        faults += "\n  The table " + table + " has changed.";
      }
    }
    return faults;
  }

  const std::vector<Entry> commands = commandsOf(GetParam().number);
  FixedClock clock{{2018, 2, 6, 9}};
};

TEST_P(EveryCommand, InASmallDistrict) {
  const SampleDistrict district("--students 26", GetParam().number);
  walk(district, HighSchool, RightLevel::MakeChanges);
  walk(district, District, RightLevel::MakeChanges);
  walk(district, HighSchool, RightLevel::ReadOnly);
}

TEST_P(EveryCommand, InAnEmptyDistrict) {
  const SampleDistrict district("--empty", GetParam().number);
  walk(district, HighSchool, RightLevel::MakeChanges);
  walk(district, District, RightLevel::MakeChanges);
}

// Databases made by other programs lack the district's own copies of its buildings' tables, and period marks.
TEST_P(EveryCommand, InADatabaseOfOtherPrograms) {
  if (GetParam().number != Minnesota) GTEST_SKIP() << "the states' own tables are the whole district's";
  const SampleDistrict district("--students 26", GetParam().number);
  Connection administrator;
  TestDatabase_Open(administrator);
  SqlErrorList e;
  std::vector<std::string> lacking;
  administrator.rows(e,
                     "SELECT table_name FROM information_schema.tables WHERE table_schema=DATABASE() AND "
                     "(table_name LIKE '%PeriodAttendance' OR (table_name LIKE '000\\_%' AND table_name NOT LIKE "
                     "'%AdminInfo'))",
                     {}, [&](std::span<const Value> row) { lacking.push_back(row[0].s); });
  EXPECT_FALSE(lacking.empty());
  for (const std::string& table : lacking) administrator.run(e, "DROP TABLE " + SqlName(table));
  walk(district, HighSchool, RightLevel::MakeChanges);
  walk(district, District, RightLevel::MakeChanges);
}

// A file of the whole district contains the lines of its buildings' files, or can't be made.
TEST_P(EveryCommand, WritesForTheDistrictWhatItsBuildingsWrite) {
  static const std::set<int> exports{3601, 3602,  5409,  7501,  7725,  6510,  6512,  6514,  8001, 8002,
                                     8003, 21004, 21006, 21007, 21009, 21011, 21013, 21014, 21502};
  const auto isAboutTheFile = [](const std::string& line) {  // its time and number, or how many lines it has
    return line.starts_with("TT\t") || line.starts_with("\"01\"") || line.starts_with("\"02\"");
  };
  using Lines = std::set<std::string>;
  const SampleDistrict district("--students 60", GetParam().number);
  const auto written = [&](SampleDistrict::Place place) {
    std::map<int, Lines> files;
    district.open(place, RightLevel::MakeChanges);
    for (const auto& [module, command] : commands) {
      if (!exports.contains(command->id) || !CommandAllowed(command->id)) continue;
      Visitor visitor(Visitor::Exports);
      visitor.begin();
      EXPECT_EQ(runCommand(module, command->id), "") << visitor.trail();
      const auto lines = visitor.exported();
      EXPECT_FALSE(lines.empty() && place == District) << command->text << ": " << visitor.trail();
      files[command->id] = {lines.begin(), lines.end()};
    }
    return files;
  };
  std::map<int, Lines> joined = written(ElementarySchool);
  for (auto& [command, lines] : written(HighSchool)) joined[command].merge(lines);
  for (const auto& [command, lines] : written(District)) {
    Lines differing;
    std::ranges::set_symmetric_difference(lines, joined[command], std::inserter(differing, differing.end()));
    std::erase_if(differing, isAboutTheFile);
    EXPECT_THAT(differing, testing::IsEmpty()) << command;
  }
}

INSTANTIATE_TEST_SUITE_P(Menus, EveryCommand,
                         testing::Values(State{Minnesota, "Minnesota"}, State{SouthDakota, "SouthDakota"},
                                         State{Iowa, "Iowa"}, State{Wisconsin, "Wisconsin"},
                                         State{Nebraska, "Nebraska"}),
                         testing::PrintToStringParamName());
}  // namespace
