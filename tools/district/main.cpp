// Makes a district's database: every table, and a sample district's data or the rows that a real one starts with.
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string_view>

#include "platform/alerts.h"
#include "platform/console.h"
#include "platform/text.h"
#include "sample.h"
#include "session/building_order.h"
#include "session/school_years.h"
#include "session/session.h"
#include "session/users.h"
#include "sql/ensure.h"
#include "sql/names.h"
#include "sql/queries.h"

namespace {
constexpr const char* usage = R"(qel-district settings --settings FOLDER --state N --buildings N [--year YYYY]
    writes a District.ini to be filled in; state: 1 Minnesota, 2 South Dakota, 4 Iowa, 5 Wisconsin, 6 Nebraska
qel-district create --empty --settings FOLDER --data-source NAME --user NAME
    makes the tables of the district and the buildings that District.ini names, and asks for the administrator's
    password. What exists stays: run it again after adding a building
qel-district add-year --settings FOLDER --data-source NAME --user NAME
    makes the tables of the next school year, with the settings and the administrator's password of the open one
qel-district add-students --settings FOLDER --data-source NAME --user NAME
    carries last year's students into the school year of District.ini, a grade higher. Run it again for those who have
    come since
qel-district create --settings FOLDER --data-source NAME [--user NAME] --students N [--seed N]
    makes a sample district, which asks for no login, in a database without tables

Where there is no District.ini and the database has no tables, create writes one for a made-up district, by --state,
--buildings and --year. With --empty it does so only if --state is given.
--year is the first year of a school year; by default that of today. The SQL password is taken from QEL_SQL_PASSWORD
in the environment, else asked for if the server wants one.
)";

bool refuse(const std::string& why) {
  WarningBox(why);
  return false;
}
bool failed(const SqlErrorList& e) {
  return refuse(e.message + (e.text.empty() ? "" : " (" + e.text.substr(0, 300) + ")"));
}

int schoolYearOfToday() {
  constexpr int july = 7;
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  return today.month >= july ? today.year : today.year - 1;
}
std::string yearText(int year) { return Fmt("%d-%02d", year, (year + 1) % 100); }

struct Options : Order {
  std::set<std::string_view> given;
};

bool readOption(Order& order, const std::string& option, std::string_view value) {
  const auto number = [&]<class Number>(Number& n, int low, int high) {
    const auto [end, error] = std::from_chars(value.begin(), value.end(), n);
    const bool fits = error == std::errc{} && end == value.end() && n >= Number(low) && n <= Number(high);
    return fits || refuse(Fmt("%s takes a number from %d to %d.", option.c_str(), low, high));
  };
  const auto name = [&](std::string& text) {
    text = value;
    constexpr std::size_t longest = SqlConnectionParams::Name::Max;
    return text.size() <= longest || refuse(Fmt("%s takes at most %zu characters.", option.c_str(), longest));
  };
  if (option == "--data-source") return name(order.dataSource);
  if (option == "--user") return name(order.user);
  if (option == "--year") return number(order.year, FirstSchoolYear, LastSchoolYear);
  if (option == "--buildings") return number(order.buildings, 1, MaxBuildings - 1);
  if (option == "--students") return number(order.students, 0, 1'000'000);
  if (option == "--seed") return number(order.seed, 0, 2'000'000'000);
  if (option == "--state")
    return number(order.state, ServedStates.front(), ServedStates.back()) &&
           (State_IsServed(order.state) || refuse("There is no such state."));
  if (option != "--settings") return refuse("Unknown option " + option + ".");
  order.settings = value;
  return true;
}

bool readOptions(Options& options, std::span<char*> words) {
  options.year = schoolYearOfToday();
  for (std::size_t n = 0; n < words.size(); ++n) {
    const std::string option = words[n];
    options.given.insert(words[n]);
    if (option == "--empty")
      options.empty = true;
    else if (++n == words.size())
      return refuse(option + " needs a value.");
    else if (!readOption(options, option, words[n]))
      return false;
  }
  return true;
}

// From here on District.ini applies: the options may only say the same.
bool loadSettings(Options& options) {
  if (!LoadDistrictSettings(options.settings)) return false;
  const std::pair<const char*, bool> agreements[] = {{"--year", options.year == CurrentSchoolYear},
                                                     {"--state", options.state == StateSelector},
                                                     {"--buildings", options.buildings == BuildingCount - 1}};
  for (const auto& [option, agrees] : agreements)
    if (options.given.contains(option) && !agrees)
      return refuse(Fmt("District.ini does not agree with %s. Change the file, and leave the option out.", option));
  options.year = CurrentSchoolYear;
  options.state = StateSelector;
  options.buildings = BuildingCount - 1;
  return true;
}

std::vector<School> schoolsOfSettings() {
  std::vector<School> schools;
  for (int n = 1; n < BuildingCount; ++n) {
    const BuildingEntry& b = BuildingTable[static_cast<std::size_t>(n)];
    schools.push_back({BuildingNumberAt(n), b.Name.str(), b.SchoolNumberText.str(), 0, 12});
  }
  return schools;
}

bool connect(const Order& order) {
  const char* given = std::getenv("QEL_SQL_PASSWORD");
  SqlConnectionParams login{order.dataSource, order.user, given ? given : ""};
  SqlDefaultConnection.patience = 0;  // no window waits for the server
  SqlErrorList e;
  if (SqlSucceeded(SqlDefaultConnection.open(e, login))) return true;
  if (given || SqlStateToErrorCode(e) != SqlCode::LoginRefused) return failed(e);
  login.password = Password_Ask("SQL password of " + order.user + ": ");
  return SqlSucceeded(SqlDefaultConnection.open(e, login)) || failed(e);
}

// A server that tells capitals apart would lose the tables at a restart that changes the setting.
bool foldsCapitals() {
  SqlErrorList e;
  std::int64_t folds = 0;
  if (!SqlSucceeded(SqlGetOneLong(e, "SELECT @@lower_case_table_names", folds))) return failed(e);
  return folds != 0 ||
         refuse(R"(This database server tells capitals in the names of tables apart, which the program does not.
Nothing has been written. On the server, write into /etc/mysql/mariadb.conf.d/90-qel.cnf

    [mariadbd]
    lower_case_table_names = 1

and restart it: sudo systemctl restart mariadb. Then run this command again.)");
}

// The program refuses a year without a students table. It is created last, so that nobody opens half a district.
bool makeYear(const Order& order, const std::vector<School>& schools) {
  SqlErrorList e;
  RegisterTableNames(order.year);
  std::string fault;
  if (!SqlSucceeded(BuildingOrder_Check(e, fault))) return failed(e);
  if (!fault.empty()) return refuse(fault);
  const bool made = District_Tables(order, schools, e) && SqlSucceeded(BuildingOrder_Keep(e)) &&
                    District_Rows(order, schools, e) && (!order.empty || District_Administrator(order, e)) &&
                    District_Open(e);
  return made || failed(e);
}

bool hasSettings(const Order& order) {
  std::error_code ignored;
  return std::filesystem::exists(order.settings / "District.ini", ignored);
}

bool writeSettings(const Order& order) {
  if (hasSettings(order)) return refuse("There is a District.ini in that folder already.");
  if (!Settings_WriteBlank(order)) return false;
  std::printf("Fill in %s, then run \"qel-district create --empty\".\n", (order.settings / "District.ini").c_str());
  return true;
}

// A sample would replace a real district's calendar and teachers, and turn its logins off.
bool mayMakeUp() {
  SqlErrorList e;
  bool inUse = true;
  if (!SqlSucceeded(
          SqlStatementReturnsRow(e, "SELECT 1 FROM information_schema.tables WHERE table_schema=DATABASE()", inUse)))
    return failed(e);
  return !inUse || refuse("A sample is made only in a database without tables.");
}

bool create(Options& options) {
  if (options.empty == options.given.contains("--students"))
    return refuse("Say either --empty, for a real district, or --students N, for a sample.");
  const bool madeUp = !hasSettings(options);
  if (madeUp && options.empty && !options.given.contains("--state"))  // the folder's name may be mistyped
    return refuse("There is no District.ini in " + Text_FromUtf8(options.settings.string()) + ".");
  if ((!madeUp && !loadSettings(options)) || !connect(options) || !foldsCapitals()) return false;
  if ((madeUp || !options.empty) && !mayMakeUp()) return false;
  if (madeUp && !(Settings_WriteSample(options) && loadSettings(options))) return false;
  const std::vector<School> schools = options.empty ? schoolsOfSettings() : Sample_Schools(options);
  if (!makeYear(options, schools)) return false;
  if (!options.empty) return Sample_Make(options, schools);
  for (Order later = options; YearTablesExist(++later.year);)  // a new building belongs to these, too
    if (!makeYear(later, schools)) return false;
  std::printf("The school year %s is ready. The administrator logs in as %s.\n", yearText(options.year).c_str(),
              std::string(AdministratorName).c_str());
  return true;
}

bool addYear(Options& options) {
  if (!loadSettings(options) || !connect(options) || !foldsCapitals()) return false;
  const bool named = !YearTablesExist(options.year);  // District.ini already names the new year
  if (!named) ++options.year;
  if (!YearTablesExist(options.year - 1))
    return refuse("The database does not have the school year " + yearText(CurrentSchoolYear) + " of District.ini.");
  if (options.year > LastSchoolYear)
    return refuse("No school year can follow " + yearText(LastSchoolYear) + ", as tables are called by two digits.");
  const bool existed = YearTablesExist(options.year);
  if (!makeYear(options, schoolsOfSettings())) return false;
  std::printf("The school year %s %s.\n", yearText(options.year).c_str(),
              existed ? "was there already" : "is ready, with last year's settings and password, and without students");
  if (!named) std::printf("To open it, write SchoolYear=%d into District.ini on every machine.\n", options.year);
  return true;
}

bool addStudents(Options& options) {
  if (!loadSettings(options) || !connect(options) || !foldsCapitals()) return false;
  for (const int year : {options.year - 1, options.year})
    if (!YearTablesExist(year))
      return refuse("The database does not have the school year " + yearText(year) + ". Students go on into " +
                    yearText(options.year) + ", the school year of District.ini.");
  SqlErrorList e;
  RegisterTableNames(options.year);
  return District_AddStudents(options, e) || failed(e);
}
}  // namespace

int main(int argc, char** argv) {
  Console_Use();
  const std::string_view command = argc > 1 ? argv[1] : "";
  Options options;
  const bool known = command == "settings" || command == "create" || command == "add-year" || command == "add-students";
  if (known && !readOptions(options, std::span(argv + 2, argv + argc))) return 2;
  if (!known || options.settings.empty() || (command != "settings" && options.dataSource.empty())) {
    std::fputs(usage, stdout);
    return command == "--help" ? 0 : 2;
  }
  const bool done = command == "settings"       ? writeSettings(options)
                    : command == "create"       ? create(options)
                    : command == "add-students" ? addStudents(options)
                                                : addYear(options);
  return done ? 0 : 1;
}
