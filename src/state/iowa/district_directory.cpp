#include "state/iowa/district_directory.h"

#include <span>
#include <vector>

#include "platform/files.h"
#include "session/session.h"
#include "session/settings_folder.h"

namespace {
struct Building {
  int district;
  std::string districtName;
  int building;
  std::string buildingName;
};

// Skips lines that aren't buildings, such as column titles.
std::vector<Building> read(const fs::path& file) {
  std::vector<Building> buildings;
  std::string text;
  if (File_ReadAll(file, text) != noErr) return buildings;
  TextReader reader(Text_FromUtf8(text));
  for (std::vector<std::string> fields; reader.row(fields, ',');)
    if (fields.size() >= 4 && Str_IsDigits(fields[0]) && Str_IsDigits(fields[2]))
      buildings.push_back({Num_FromText(fields[0]), fields[1], Num_FromText(fields[2]), fields[3]});
  return buildings;
}

std::span<const Building> directory(int state) {
  static std::vector<Building> buildings;  // read when it is first needed
  if (state != Iowa || StateSelector != Iowa) return {};
  if (buildings.empty()) buildings = read(DistrictSettingsFolder() / "IowaDirectory.csv");
  return buildings;
}
}  // namespace

std::string IowaDirectory_DistrictName(int state, int district) {
  for (const Building& row : directory(state))
    if (row.district == district) return row.districtName;
  return "";
}

std::string IowaDirectory_BuildingName(int state, int district, int building) {
  for (const Building& row : directory(state))
    if (row.district == district && row.building == building) return row.buildingName;
  return "";
}
