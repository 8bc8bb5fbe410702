// Makes a district's database: every table, and a sample district's data or the rows that a real one starts with.
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "platform/text.h"
#include "sample.h"
#include "session/session.h"
#include "sql/names.h"

namespace {
int usage() {
  std::puts(
      "qel-district create --data-source NAME --settings FOLDER [--state N] [--buildings N] [--students N] [--seed N]\n"
      "    makes a sample district; state: 1 Minnesota, 2 South Dakota, 4 Iowa, 5 Wisconsin, 6 Nebraska\n"
      "qel-district create --empty --data-source NAME --settings FOLDER [--state N] [--buildings N]\n"
      "    makes the tables of a real district, and its District.ini to be completed; asks for the administrator's "
      "password\n"
      "qel-district add-year --data-source NAME --settings FOLDER\n"
      "    makes the tables of the school year that District.ini names\n\n"
      "Both also take --user NAME and, from the environment, QEL_SQL_PASSWORD. They can be run again: what exists "
      "stays.");
  return 2;
}
}  // namespace

int main(int argc, char** argv) {
  Order order;
  const std::string_view command = argc > 1 ? argv[1] : "";
  for (int n = 2; n < argc; ++n) {
    const std::string_view option = argv[n];
    if (option == "--empty") {
      order.empty = true;
      continue;
    }
    if (n + 1 == argc) return usage();
    const char* value = argv[++n];
    if (option == "--data-source")
      order.dataSource = value;
    else if (option == "--user")
      order.user = value;
    else if (option == "--settings")
      order.settings = value;
    else if (option == "--state")
      order.state = std::atoi(value);
    else if (option == "--buildings")
      order.buildings = std::atoi(value);
    else if (option == "--students")
      order.students = std::atoi(value);
    else if (option == "--seed")
      order.seed = std::strtoull(value, nullptr, 10);
    else
      return usage();
  }
  const bool create = command == "create";
  if ((!create && command != "add-year") || order.dataSource.empty() || order.settings.empty() || order.buildings < 1 ||
      order.buildings >= MaxBuildings || order.students < 0 || !State_IsServed(order.state))
    return usage();
  if (const char* password = std::getenv("QEL_SQL_PASSWORD")) order.password = password;

  if (create && !Settings_Write(order, Sample_Schools(order))) {
    std::fprintf(stderr, "District.ini can't be written to %s.\n", order.settings.c_str());
    return 1;
  }
  if (!LoadDistrictSettings(order.settings)) return 1;
  order.year = CurrentSchoolYear;
  std::vector<School> schools = Sample_Schools(order);
  if (order.empty || !create) {  // the buildings as District.ini has them by now
    schools.clear();
    for (int n = 1; n < BuildingCount; ++n) {
      const BuildingEntry& b = BuildingTable[static_cast<std::size_t>(n)];
      schools.push_back({std::atoi(b.NumberText.c_str()), b.Name.str(), b.SchoolNumberText.str(), 0, 12});
    }
  }

  SqlErrorList e;
  RegisterTableNames(order.year);
  if (!SqlSucceeded(SqlDefaultConnection.open(e, {order.dataSource, order.user, order.password})) ||
      !District_Tables(order, schools, e) || !District_Rows(order, schools, e) ||
      (order.empty && !District_Administrator(order, e))) {
    std::fprintf(stderr, "%s (%s)\n", e.message.c_str(), e.text.substr(0, 300).c_str());
    return 1;
  }
  return order.empty || !create || Sample_Make(order, schools) ? 0 : 1;
}
