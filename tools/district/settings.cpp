#include <fstream>

#include "platform/alerts.h"
#include "platform/text.h"
#include "sample.h"

std::vector<School> Sample_Schools(const Order& order) {
  const std::string town = StateTextOf(order.state).town;
  static constexpr const char* elementary[] = {"Lincoln",   "Washington", "Jefferson", "Roosevelt",    "Madison",
                                               "Riverside", "Lakeview",   "Franklin",  "Prairie View", "Oak Grove",
                                               "Sunrise",   "Garfield",   "Northside", "Whittier",     "Hillcrest",
                                               "Eastview",  "Westside"};
  if (order.buildings == 1) return {{1, town + " School", "001", 0, 12}};
  if (order.buildings == 2)
    return {{1, town + " Elementary School", "001", 0, 6}, {2, town + " High School", "002", 7, 12}};
  std::vector<School> schools = {{1, town + " Elementary School", "001", 0, 5},
                                 {2, town + " Middle School", "002", 6, 8},
                                 {3, town + " High School", "003", 9, 12}};
  for (int n = 4; n <= order.buildings; ++n)
    schools.push_back({n, Fmt("%s Elementary School", elementary[n - 4]), Fmt("%03d", n), 0, 5});
  return schools;
}

namespace {
constexpr const char* options = R"(; 1 shows the modules' buttons, 0 leaves only Design Forms:
AdministrationModules=1
; 1: Export All Files and Export Library Files have absences by class period. 0: only by half day:
PeriodAttendanceInUse=1
; The honor roll has 1 to 4 levels, the highest first, each with its name and lowest GPA:
HonorRollLevels=2
HonorRollName1=A
HonorRollGpa1=3.667
HonorRollName2=B
HonorRollGpa2=2.667
HonorRollName3=
HonorRollGpa3=
HonorRollName4=
HonorRollGpa4=
; 1: the first level takes only A-, A and A+, which are numbers 12 to 14 in Edit Grade Values:
HonorRollFirstTopGrades=0
; 1: the first level takes no grade below B-, number 9:
HonorRollFirstMinimumGrade=0
; 1: the second level takes no grade below B-, number 9:
HonorRollSecondMinimumGrade=0
; 1: no level takes a grade below C-, number 6:
HonorRollAllMinimumGrade=0
; The host that File > Preferences asks for newer versions:
UpdateServer=
; A mail server's own certificate, signed by no authority, is a PEM file beside this one:
MailServerCertificate=
; Iowa's letters about school meals name this telephone and address for Food Assistance:
HawkiPhone=
HawkiWebAddress=
)";

bool write(const Order& order, const StateText& place, const char* street, const std::vector<School>& schools,
           bool paymentService) {
  const std::filesystem::path file = order.settings / "District.ini";
  std::error_code ignored;
  std::filesystem::create_directories(order.settings, ignored);
  const auto number = [](int n) { return n ? std::to_string(n) : ""; };
  std::ofstream out(file);
  out << "; The district and its buildings. The program reads this file when it starts.\n"
      << "; The year in which the open school year begins:\nSchoolYear=" << order.year
      << "\n; 1 Minnesota, 2 South Dakota, 4 Iowa, 5 Wisconsin, 6 Nebraska:\nState=" << order.state
      << "\n; Part of the reference numbers of students and families. Don't change it later:\nDistrictNumber="
      << number(place.districtNumber)
      << "\n; As the state has them, for its files:\nStateDistrictNumber=" << place.stateDistrictNumber
      << "\nDistrictType=" << place.districtType << "\n; For reports and letters:\nDistrictName=" << place.district
      << "\nStreet=" << street << "\nCity=" << place.town << "\nStateCode=" << place.code << "\nZip=" << place.zip
      << "\n"
      << options
      << "; 1 gives Food Service the Integration menu, for RevTrak and rSchoolToday:\nPaymentService=" << paymentService
      << "\n; The buildings. Don't change their order or numbers later. SchoolNumber is the state's:\n";
  for (std::size_t n = 0; n < schools.size(); ++n) {
    const std::string building = "Building" + std::to_string(n + 1);
    out << building << "Number=" << number(schools[n].number) << "\n"
        << building << "Name=" << schools[n].name << "\n"
        << building << "SchoolNumber=" << schools[n].stateNumber << "\n";
  }
  out.close();
  if (!out.good()) WarningBox(Text_FromUtf8(file.string()) + " can't be written.");
  return out.good();
}
}  // namespace

bool Settings_WriteSample(const Order& order) {
  return write(order, StateTextOf(order.state), "400 School St", Sample_Schools(order), true);
}

bool Settings_WriteBlank(const Order& order) {
  const StateText nowhere{order.state, StateTextOf(order.state).code, "", "", "", "", "", 0, "", ""};
  return write(order, nowhere, "", std::vector<School>(static_cast<std::size_t>(order.buildings)), false);
}
