#include "students/district_defaults.h"

#include <algorithm>
#include <iterator>

#include "platform/alerts.h"
#include "platform/text.h"
#include "session/codes/nebraska_codes.h"
#include "session/session.h"
#include "sql/tables/Sql_Students.h"

namespace {
struct Rule {
  int firstDistrict, lastDistrict, resident;
};
// clang-format off
constexpr Rule rules[] = {  // by district number
    {1007, 1007, 625}, {1009, 1009, 625}, {1012, 1012, 1}, {1070, 1070, 861}, {1071, 1071, 625}, {1082, 1082, 1},
    {1091, 1091, 625}, {1096, 1096, 625}, {1102, 1102, 625}, {1104, 1104, 625}, {1107, 1107, 625}, {1301, 1301, 625},
    {1352, 1352, 833}, {1375, 1376, 1}, {1377, 1377, 300}, {1391, 1391, 625}, {1401, 1401, 625}, {1409, 1409, 861},
    {1416, 1416, 535}, {1423, 1423, 1}, {1620, 1620, 279}, {1626, 1626, 625}, {1683, 1683, 625}, {1708, 1708, 77},
    {1724, 1724, 1}, {1734, 1734, 31}, {1770, 1770, 1}, {1796, 1796, 625}, {1915, 1915, 625}, {1953, 1953, 625},
    {1956, 1956, 1}, {1984, 1984, 625}, {1997, 1997, 1}, {2004, 2004, 535}, {2023, 2023, 625}, {2059, 2060, 1},
    {2063, 2063, 625}, {2067, 2067, 625}, {2069, 2069, 861}, {2071, 2072, 1}, {2121, 2121, 1}, {2190, 2190, 625},
    {2332, 2332, 197}, {2334, 2334, 861}, {2520, 2528, 0}, {2529, 2529, 786}, {2530, 2530, 787}, {2531, 2531, 2759},
    {2532, 2532, 545}, {2533, 2533, 2753}, {2534, 2534, 821}, {2535, 2535, 2170}, {2536, 2536, 116}, {2537, 2537, 821},
    {2538, 2538, 2170}, {2539, 2539, 818}, {2540, 2540, 2155}, {2541, 2541, 2753}, {2542, 2542, 2170}, {2543, 2543, 2155},
    {2544, 2544, 787}, {2545, 2545, 2759}, {2546, 2546, 2753}, {2547, 2547, 821}, {2548, 2548, 116}, {2549, 2549, 820},
    {2550, 2550, 2170}, {2597, 2597, 1}, {2617, 2617, 1}, {2660, 2660, 281}, {20231, 20231, 625}};
// clang-format on
}  // namespace

std::uint32_t DistrictRefNum(int n) {
  return static_cast<std::uint32_t>(n % 4290) * 1'000'000u +
         static_cast<std::uint32_t>((CurrentSchoolYear + 1) % 100 * 10'000 + (9 - n / 4290) * 1'000 +
                                    DistrictNumber % 1'000);
}

bool NewStudentRefNum(int recordNumber, std::uint32_t& refNum) {
  if (recordNumber > MaxDistrictRefNums) {
    WarningBox("It appears you have more than 38610 students.  Please call QEL for help in expanding your database.");
    return false;
  }
  refNum = DistrictRefNum(recordNumber);
  return true;
}

int OwnDistrict() {
  std::string code = StateSelector == Nebraska ? GetStateDistrictCode_NE() : UnknownDistrict_NE;
  return code == UnknownDistrict_NE ? DistrictNumber : Num_FromText(code.erase(2, 1));
}

int StudentDataRuleValue() {
  const auto rule = std::ranges::find_if(
      rules, [](const Rule& r) { return DistrictNumber >= r.firstDistrict && DistrictNumber <= r.lastDistrict; });
  return rule == std::end(rules) ? OwnDistrict() : rule->resident;
}

namespace {

struct NewStudentRule {
  int district;
  std::uint8_t race = 5, county = 0, residentStatus = 0, transported = 0, homeLanguage = 11;
  char gender = ' ';
  std::uint8_t lepPart = 0;
};
constexpr NewStudentRule newStudents[] = {
    {1376, 1},    {1584, 1},           {1770, 3}, {2069, 5, 85, 1, 1}, {2093, 1},
    {2142, 4, 1}, {2334, 5, 85, 1, 1}, {2617, 4}, {2706, 4, 1},        {2597, 4, 0, 0, 0, 69, 'M', 1}};
}  // namespace

int DefaultMnTransportation() {
  return District_IsOneOf({1224, 1278, 1436, 1890, 1904, 1919, 2261, 2500, 2555}) ? 0 : 1;
}

void SetDistrictDefaults(StudentSummaryRecord& s) {
  const auto rule = std::ranges::find(newStudents, DistrictNumber, &NewStudentRule::district);
  const NewStudentRule own = rule == std::end(newStudents) ? NewStudentRule{} : *rule;
  s.Race = own.race;
  s.County = own.county;
  s.ResidentStatus = own.residentStatus;
  s.Transported = own.transported;
  s.HomeLanguage = own.homeLanguage;
  s.Gender = own.gender;
  s.LepPart = own.lepPart;
}

void SetDistrictDefaults(GeneralStudentRow& g) {
  g.MN_MigrantIndicator = g.MN_TitleOneParticipation = 'N';
  g.MN_Transportation = static_cast<std::uint8_t>(DefaultMnTransportation());
  if (DistrictNumber == 1584) g.MN_EconomicIndicator = 2;
  g.MN_IndependentStudy = District_IsOneOf({2115, 2521, 2523});
  g.NativeLanguage = DistrictNumber == 2597       ? "069"
                     : StateSelector == Minnesota ? "011"
                     : StateSelector == Wisconsin ? "eng"
                                                  : "";
  if (DistrictNumber == 2660) g.TransportationDistrictNumber = 4124;
  if (District_IsOneOf({2230, 2237, 2440, 2449, 2660})) g.TransportationDistrictType = 7;
  g.ResidentDistrict = StudentDataRuleValue();
  g.AttendingDistrict = OwnDistrict();
  g.BuildingNumber = LoggedInBuilding();
}
