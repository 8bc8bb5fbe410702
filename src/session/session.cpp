#include "session/session.h"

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

std::string LoggedInPlaceText() {
  return Login_IsDistrictLevel() ? DistrictNameText + " (all buildings)" : BuildingNameText;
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

bool State_IsMnSdOrNe(int state) { return state == Minnesota || state == SouthDakota || state == Nebraska; }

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
