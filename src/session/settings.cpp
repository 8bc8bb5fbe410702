#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <sstream>

#include "platform/alerts.h"
#include "session/codes/language_codes.h"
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

class Ini {
 public:
  explicit Ini(const std::filesystem::path& file) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) {
      const auto equals = line.find('=');
      if (line.empty() || line[0] == ';' || line[0] == '#' || line[0] == '[' || equals == std::string::npos) continue;
      values_[trimmed(line.substr(0, equals))] = Text_FromUtf8(trimmed(line.substr(equals + 1)));
    }
  }
  std::string text(const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? "" : found->second;
  }
  int number(const std::string& key, int otherwise = 0) const {
    const std::string value = text(key);
    int n = otherwise;
    std::from_chars(value.data(), value.data() + value.size(), n);
    return n;
  }
  double real(const std::string& key) const { return std::atof(text(key).c_str()); }

 private:
  static std::string trimmed(std::string s) {
    const auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\r'; };
    s.erase(std::find_if_not(s.rbegin(), s.rend(), blank).base(), s.end());
    s.erase(s.begin(), std::ranges::find_if_not(s, blank));
    return s;
  }
  std::map<std::string, std::string> values_;
};

// Building numbers become part of table names.
bool isBuildingNumber(const std::string& s) {
  return !s.empty() && s.size() <= 5 && std::ranges::all_of(s, [](char c) { return c >= '0' && c <= '9'; });
}

bool missing(const std::string& key) {
  WarningBox("The district settings are missing: " + key + ".");
  return false;
}
}  // namespace

const std::filesystem::path& DistrictSettingsFolder() { return settingsFolder; }

bool LoadDistrictSettings(const std::filesystem::path& folder) {
  settingsFolder = folder;
  const std::filesystem::path file = folder / "District.ini";
  if (!std::filesystem::exists(file)) return missing(file.string());
  const Ini ini(file);
  for (const char* key : {"State", "DistrictNumber", "DistrictName", "Building1Number", "Building1Name"})
    if (ini.text(key).empty()) return missing(key);

  const auto i16 = [](int n) { return static_cast<std::int16_t>(n); };
  const auto flag = [&](const char* key) { return static_cast<std::uint8_t>(ini.number(key) != 0); };
  CurrentSchoolYear = i16(ini.number("SchoolYear", 2017));
  StateSelector = i16(ini.number("State"));
  if (!State_IsServed(StateSelector)) return missing("State");
  DistrictNumberText = ini.text("DistrictNumber");
  DistrictNumber = ini.number("DistrictNumber");
  StateDistrictNumberText = ini.text("StateDistrictNumber");
  const std::size_t digits = StateSelector == SouthDakota ? 5 : 4;
  if (StateDistrictNumberText.size() < digits)
    StateDistrictNumberText.insert(0, digits - StateDistrictNumberText.size(), '0');
  DistrictTypeText = ini.text("DistrictType");
  DistrictNameText = ini.text("DistrictName");
  DistrictStreetText = ini.text("Street");
  DistrictZipText = ini.text("Zip");
  DistrictCityLine = Fmt("%s %s  %s", ini.text("City").c_str(), ini.text("StateCode").c_str(), DistrictZipText.c_str());
  AdministrationModules = flag("AdministrationModules");
  PaymentServiceInUse = flag("PaymentService");
  PeriodAttendanceInUse = ini.number("PeriodAttendanceInUse", 1) != 0;
  UpdateServer = ini.text("UpdateServer");
  MailServerCertificate =
      ini.text("MailServerCertificate").empty() ? "" : folder / Text_ToUtf8(ini.text("MailServerCertificate"));
  HawkiPhone = ini.text("HawkiPhone");
  HawkiWebAddress = ini.text("HawkiWebAddress");
  LoadStateLanguages(folder);

  HonorRoll = {};
  HonorRoll.HonorRollLevelCount = i16(std::clamp(ini.number("HonorRollLevels", 1), 1, 4));
  for (std::size_t n = 0; n < 4; ++n) {
    HonorRoll.HonorRollLevelName[n] = ini.text("HonorRollName" + std::to_string(n + 1));
    HonorRoll.HonorRollMinimumGpa[n] =
        static_cast<int>(ini.real("HonorRollGpa" + std::to_string(n + 1)) * 1000 + 0.5) / 1000.0;
  }
  HonorRoll.FirstLevelTopGradesRule = flag("HonorRollFirstTopGrades");
  HonorRoll.FirstLevelMinimumGradeRule = flag("HonorRollFirstMinimumGrade");
  HonorRoll.SecondLevelMinimumGradeRule = flag("HonorRollSecondMinimumGrade");
  HonorRoll.AllLevelsMinimumGradeRule = flag("HonorRollAllMinimumGrade");

  BuildingTable = {};
  BuildingTable[0] = {DistrictNameText, "0", ""};
  BuildingCount = 1;
  for (int n = 1; n < MaxBuildings; ++n) {
    const std::string prefix = "Building" + std::to_string(n), number = ini.text(prefix + "Number");
    if (number.empty()) break;
    if (!isBuildingNumber(number)) return missing(prefix + "Number");
    if (ini.text(prefix + "Name").empty()) return missing(prefix + "Name");
    BuildingTable[static_cast<std::size_t>(BuildingCount++)] = {ini.text(prefix + "Name"), number,
                                                                ini.text(prefix + "SchoolNumber")};
  }
  return true;
}
