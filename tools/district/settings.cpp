#include <fstream>

#include "platform/text.h"
#include "sample.h"

std::vector<School> Sample_Schools(const Order& order) {
  const std::string town = StateTextOf(order.state).town;
  static constexpr const char* elementary[] = {"Lincoln",   "Washington", "Jefferson", "Roosevelt",    "Madison",
                                               "Riverside", "Lakeview",   "Franklin",  "Prairie View", "Oak Grove",
                                               "Sunrise",   "Garfield",   "Northside", "Whittier",     "Hillcrest",
                                               "Eastview",  "Westside"};
  if (order.buildings == 1) return {{1, town + " School", "010", 0, 12}};
  if (order.buildings == 2)
    return {{1, town + " Elementary School", "010", 0, 6}, {2, town + " High School", "020", 7, 12}};
  std::vector<School> schools = {{1, town + " Elementary School", "010", 0, 5},
                                 {2, town + " Middle School", "020", 6, 8},
                                 {3, town + " High School", "030", 9, 12}};
  for (int n = 4; n <= order.buildings; ++n)
    schools.push_back({n, Fmt("%s Elementary School", elementary[n - 4]), Fmt("%03d", n * 10), 0, 5});
  return schools;
}

bool Settings_Write(const Order& order, const std::vector<School>& schools) {
  const std::filesystem::path file = order.settings / "District.ini";
  if (std::filesystem::exists(file)) return true;
  const StateText& place = StateTextOf(order.state);
  std::ofstream out(file);
  out << "; The district and its buildings. The program reads this file when it starts.\n"
      << "SchoolYear=" << order.year << "\nState=" << order.state << "\nDistrictNumber=" << place.districtNumber
      << "\nStateDistrictNumber=" << place.stateDistrictNumber << "\nDistrictType=" << place.districtType
      << "\nDistrictName=" << place.district << "\nStreet=400 School St\nCity=" << place.town
      << "\nStateCode=" << place.code << "\nZip=" << place.zip
      << "\nAdministrationModules=1\nHonorRollLevels=2\nHonorRollName1=A\nHonorRollGpa1=3.667"
      << "\nHonorRollName2=B\nHonorRollGpa2=2.667"
      << "\n; The host that File > Preferences asks for newer versions:\nUpdateServer="
      << "\n; A mail server's own certificate, signed by no authority, is a PEM file beside this one:"
      << "\nMailServerCertificate=\n";
  for (std::size_t n = 0; n < schools.size(); ++n) {
    const std::string building = "Building" + std::to_string(n + 1);
    out << building << "Number=" << schools[n].number << "\n"
        << building << "Name=" << schools[n].name << "\n"
        << building << "SchoolNumber=" << schools[n].stateNumber << "\n";
  }
  out.close();
  return out.good();
}
