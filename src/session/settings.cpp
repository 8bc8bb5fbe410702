#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <set>

#include "platform/alerts.h"
#include "platform/dates.h"
#include "session/codes/language_codes.h"
#include "session/school_years.h"
#include "session/session.h"
#include "session/settings_folder.h"

std::int16_t CurrentSchoolYear = 2017, StateSelector = 0, BuildingCount = 0;
std::int32_t DistrictNumber = 0;
std::string DistrictNumberText, StateDistrictNumberText, DistrictTypeText, DistrictNameText, DistrictStreetText,
    DistrictCityLine, DistrictZipText, UpdateServer, HawkiPhone, HawkiWebAddress;
bool AdministrationModules = false, PaymentServiceInUse = false, PeriodAttendanceInUse = true;
std::filesystem::path MailServerCertificate;
HonorRollSettings HonorRoll;
std::array<BuildingEntry, MaxBuildings> BuildingTable;

namespace {
std::filesystem::path settingsFolder;

// Keeps the first fault found in the file. A key that was never asked for counts as misspelled.
class Ini {
 public:
  explicit Ini(const std::filesystem::path& file) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) {
      line = trimmed(Text_FromUtf8(line));
      if (line.empty() || line[0] == ';' || line[0] == '#' || line[0] == '[') continue;
      const auto equals = line.find('=');
      const std::string key = trimmed(line.substr(0, equals)).substr(0, 60);
      if (equals == std::string::npos)
        refuse(key, "has no \"=\"");
      else if (!values_.emplace(key, trimmed(line.substr(equals + 1))).second)
        refuse(key, "is there twice");
    }
  }
  std::string text(const std::string& key) {
    asked_.insert(key);
    const auto found = values_.find(key);
    return found == values_.end() ? "" : found->second;
  }
  template <class Number>
  Number number(const std::string& key, Number low, Number high, Number otherwise = {}) {
    const std::string value = text(key);
    if (value.empty()) return otherwise;
    Number n{};
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), n);
    if (error == std::errc{} && end == value.data() + value.size() && n >= low && n <= high) return n;
    refuse(key, Fmt("must be a number from %d to %d", static_cast<int>(low), static_cast<int>(high)));
    return otherwise;
  }
  std::string digits(const std::string& key, std::size_t most) {  // a state's number, whose leading zeros count
    const std::string value = text(key);
    if (value.size() > most || value.find_first_not_of("0123456789") != value.npos)
      refuse(key, Fmt("must be at most %zu digits", most));
    return value;
  }
  bool flag(const std::string& key, bool otherwise = false) { return number(key, 0, 1, int{otherwise}) != 0; }

  void refuse(const std::string& key, const std::string& why) {
    if (fault_.empty()) fault_ = "District.ini: " + key + " " + why + ".";
  }
  bool accepted() {  // call it last. False: the user has been told
    for (const auto& [key, value] : values_)
      if (!asked_.contains(key)) refuse(key, "is not a setting of this program");
    if (!fault_.empty()) WarningBox(fault_);
    return fault_.empty();
  }

 private:
  static std::string trimmed(std::string s) {
    const auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\r'; };
    s.erase(std::find_if_not(s.rbegin(), s.rend(), blank).base(), s.end());
    s.erase(s.begin(), std::ranges::find_if_not(s, blank));
    return s;
  }
  std::map<std::string, std::string> values_;
  std::set<std::string> asked_;
  std::string fault_;
};

bool missing(const std::string& key) {
  WarningBox("The district settings are missing: " + key + ".");
  return false;
}

// Building numbers become part of table names, where 0 is the district.
bool readBuildings(Ini& ini) {
  for (int n = 1; n < MaxBuildings; ++n) {
    const std::string prefix = "Building" + std::to_string(n), key = prefix + "Number";
    const std::string name = ini.text(prefix + "Name"), school = ini.digits(prefix + "SchoolNumber", 3);
    if (ini.text(key).empty() && name.empty()) continue;
    if (BuildingCount < n) return missing(Fmt("Building%dNumber", BuildingCount));
    if (ini.text(key).empty()) return missing(key);
    if (name.empty()) return missing(prefix + "Name");
    const int number = ini.number(key, 1, 99999);
    if (BuildingIndexOfNumber(number) > 0) ini.refuse(key, "is the number of another building");
    BuildingTable[static_cast<std::size_t>(BuildingCount++)] = {name, ini.text(key), school};
  }
  return true;
}
}  // namespace

const std::filesystem::path& DistrictSettingsFolder() { return settingsFolder; }

bool LoadDistrictSettings(const std::filesystem::path& folder) {
  settingsFolder = folder;
  const std::filesystem::path file = folder / "District.ini";
  if (!std::filesystem::exists(file)) return missing(file.string());
  Ini ini(file);
  for (const char* key : {"State", "DistrictNumber", "DistrictName", "Building1Number", "Building1Name", "SchoolYear"})
    if (ini.text(key).empty()) return missing(key);

  const auto i16 = [](int n) { return static_cast<std::int16_t>(n); };
  const auto flag = [&](const char* key) { return static_cast<std::uint8_t>(ini.flag(key)); };
  CurrentSchoolYear = i16(ini.number("SchoolYear", FirstSchoolYear, LastSchoolYear, int{CurrentSchoolYear}));
  Date_SetSchoolYear(CurrentSchoolYear);
  StateSelector = i16(ini.number("State", ServedStates.front(), ServedStates.back()));
  if (!State_IsServed(StateSelector)) ini.refuse("State", "must be 1, 2, 4, 5 or 6");
  DistrictNumberText = ini.text("DistrictNumber");
  DistrictNumber = ini.number("DistrictNumber", 1, 999999);
  StateDistrictNumberText = ini.digits("StateDistrictNumber", 6);
  const std::size_t digits = StateSelector == SouthDakota ? 5 : 4;
  if (StateDistrictNumberText.size() < digits)
    StateDistrictNumberText.insert(0, digits - StateDistrictNumberText.size(), '0');
  DistrictTypeText = ini.digits("DistrictType", 2);
  DistrictNameText = ini.text("DistrictName");
  DistrictStreetText = ini.text("Street");
  DistrictZipText = ini.text("Zip");
  DistrictCityLine = Fmt("%s %s  %s", ini.text("City").c_str(), ini.text("StateCode").c_str(), DistrictZipText.c_str());
  AdministrationModules = flag("AdministrationModules");
  PaymentServiceInUse = flag("PaymentService");
  PeriodAttendanceInUse = ini.flag("PeriodAttendanceInUse", true);
  UpdateServer = ini.text("UpdateServer");
  MailServerCertificate =
      ini.text("MailServerCertificate").empty() ? "" : folder / Text_ToUtf8(ini.text("MailServerCertificate"));
  HawkiPhone = ini.text("HawkiPhone");
  HawkiWebAddress = ini.text("HawkiWebAddress");
  LoadStateLanguages(folder);

  HonorRoll = {};
  HonorRoll.HonorRollLevelCount = i16(ini.number("HonorRollLevels", 1, 4, 1));
  for (std::size_t n = 0; n < 4; ++n) {
    HonorRoll.HonorRollLevelName[n] = ini.text("HonorRollName" + std::to_string(n + 1));
    HonorRoll.HonorRollMinimumGpa[n] =
        static_cast<int>(ini.number("HonorRollGpa" + std::to_string(n + 1), 0.0, 1000.0) * 1000 + 0.5) / 1000.0;
  }
  HonorRoll.FirstLevelTopGradesRule = flag("HonorRollFirstTopGrades");
  HonorRoll.FirstLevelMinimumGradeRule = flag("HonorRollFirstMinimumGrade");
  HonorRoll.SecondLevelMinimumGradeRule = flag("HonorRollSecondMinimumGrade");
  HonorRoll.AllLevelsMinimumGradeRule = flag("HonorRollAllMinimumGrade");

  BuildingTable = {};
  BuildingTable[0] = {DistrictNameText, "0", ""};
  BuildingCount = 1;
  return readBuildings(ini) && ini.accepted();
}
