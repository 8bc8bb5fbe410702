#pragma once
// What is open: the district, its school year, the building the user works in, and the user.
#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/text.h"

constexpr int MaxBuildings = 20;  // the district itself is entry 0

// The states' numbers in District.ini. North Dakota's districts run under South Dakota's number, with some codes of
// their own.
constexpr int Minnesota = 1, SouthDakota = 2, NorthDakota = 3, Iowa = 4, Wisconsin = 5, Nebraska = 6;
constexpr std::array ServedStates = {Minnesota, SouthDakota, Iowa, Wisconsin, Nebraska};  // ascending
constexpr bool State_IsServed(int state) { return std::ranges::count(ServedStates, state) > 0; }

// Grades are 0 (kindergarten) to 12, and one for adults. AllGrades: everybody except adults.
constexpr int AdultGrade = 98, AllGrades = 99;

struct BuildingEntry {
  FixedText<50> Name;
  FixedText<10> NumberText;
  FixedText<3> SchoolNumberText;  // the state's number
};

struct HonorRollSettings {
  std::int16_t HonorRollLevelCount = 0;
  std::array<FixedText<11>, 4> HonorRollLevelName;
  std::array<double, 4> HonorRollMinimumGpa{};
  std::uint8_t FirstLevelTopGradesRule = 0, FirstLevelMinimumGradeRule = 0, SecondLevelMinimumGradeRule = 0,
               AllLevelsMinimumGradeRule = 0;
};

// The installation, as District.ini describes it.
extern std::int16_t CurrentSchoolYear;  // the first calendar year of the open school year
extern std::int16_t StateSelector;      // the district's state
extern std::int32_t DistrictNumber;
extern std::string DistrictNumberText;
extern std::string StateDistrictNumberText;  // as the state writes it: "0625", in South Dakota "49001"
extern std::string DistrictTypeText;
extern std::string DistrictNameText, DistrictStreetText, DistrictCityLine, DistrictZipText;
extern bool AdministrationModules;  // the module buttons are shown
extern bool PaymentServiceInUse;    // food service has the Integration menu
extern bool PeriodAttendanceInUse;
extern std::string UpdateServer;
extern std::filesystem::path MailServerCertificate;
extern std::string HawkiPhone, HawkiWebAddress;
extern HonorRollSettings HonorRoll;
extern std::int16_t BuildingCount;  // entries of BuildingTable in use, the district included
extern std::array<BuildingEntry, MaxBuildings> BuildingTable;

// Reads District.ini. False: a setting is missing, and the user has been told which.
bool LoadDistrictSettings(const std::filesystem::path& folder);

// The open building and the user.
extern std::array<std::uint8_t, MaxBuildings> BuildingSelectedFlags;  // a district login selects all in use
extern std::string LoggedInBuildingText;  // number of the open building; empty at a district login
extern std::string BuildingNameText;
extern std::string StateSchoolNumberText;
extern std::string LoginUserName;
extern bool AdministratorLoggedIn;

extern bool CommandRunningFlag, SessionOpeningFlag;  // gray out the menus
extern bool QuitFlag;                                // the program ends at the next idle moment

// Sets the flag while a command runs.
class CommandRunning {
 public:
  CommandRunning() { CommandRunningFlag = true; }
  ~CommandRunning() { CommandRunningFlag = false; }
  CommandRunning(const CommandRunning&) = delete;
  CommandRunning& operator=(const CommandRunning&) = delete;
};

bool Login_IsDistrictLevel();
std::int32_t LoggedInBuilding();                 // its number; 0: the district
std::int32_t BuildingNumberAt(int index);        // in BuildingTable; 0: the district
std::string LoggedInPlaceText();                 // "Pine Lake High School", "Pine Lake (all buildings)"
int BuildingIndexOfNumber(std::int32_t number);  // in BuildingTable, from 1; -1: none of them
int FirstBuildingWithData();

bool State_IsMnSdOrNe(int state = StateSelector);

std::string TodayDateText();     // "December 26, 2017"
std::string ReportHeaderLine();  // first line of every report
