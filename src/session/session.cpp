#include "session/session.h"

#include <algorithm>
#include <cstdlib>

#include "platform/dates.h"

std::array<std::uint8_t, MaxBuildings> BuildingSelectedFlags{};
std::string LoggedInBuildingText, BuildingNameText, StateSchoolNumberText, LoginUserName;
bool AdministratorLoggedIn = false, CommandRunningFlag = false, SessionOpeningFlag = false, QuitFlag = false;

bool Login_IsDistrictLevel() { return BuildingSelectedFlags[0] != 0; }

std::int32_t LoggedInBuilding() { return std::atoi(LoggedInBuildingText.c_str()); }

std::int32_t BuildingNumberAt(int index) {
  return std::atoi(BuildingTable.at(static_cast<std::size_t>(index)).NumberText.c_str());
}

int BuildingIndexOfNumber(std::int32_t number) {
  for (int n = 1; n < BuildingCount; ++n)
    if (BuildingNumberAt(n) == number) return n;
  return -1;
}

int FirstBuildingWithData() {
  for (int n = 1; n < BuildingCount; ++n)
    if (BuildingSelectedFlags[static_cast<std::size_t>(n)]) return n;
  return 1;
}

int District_MarssDayRule() {
  if (DistrictNumber == 1102) return 29;
  return District_IsOneOf({1193, 1194, 1195, 2007, 2076, 2608}) ? 46 : 1;
}
bool District_UsesPeriodAttVariant() { return !District_IsOneOf({1092, 2082, 2124, 2182}); }
bool District_PhotoExportVariant() { return District_IsOneOf({1103, 1180, 1772, 1793, 1794, 2573}); }
int District_GpaDecimals() { return District_IsOneOf({1390, 1668}) ? 2 : 3; }
int District_HonorRollVariant() { return District_IsOneOf({2192}) ? 2 : 3; }
bool State_IsMnSdOrNe(int state) { return state == Minnesota || state == SouthDakota || state == Nebraska; }
bool IsDistrictPrefix57() { return DistrictZipText.size() > 4 && DistrictZipText.starts_with("57"); }
bool IsDistrictPrefix58() { return DistrictZipText.size() > 4 && DistrictZipText.starts_with("58"); }

std::string TodayDateText() {
  static constexpr const char* months[] = {"January", "February", "March",     "April",   "May",      "June",
                                           "July",    "August",   "September", "October", "November", "December"};
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  return Fmt("%s %02d, %d", months[today.month - 1], today.day, today.year);
}

std::string ReportHeaderLine() {
  const std::string& second = Login_IsDistrictLevel() ? DistrictCityLine : BuildingNameText;
  return Fmt("%-30s   %-25s   %d-%d  %s", DistrictNameText.c_str(), second.c_str(), CurrentSchoolYear,
             CurrentSchoolYear + 1, TodayDateText().c_str());
}

bool District_IsOneOf(const std::vector<int>& numbers) { return std::ranges::count(numbers, DistrictNumber) > 0; }
