#pragma once
// Data files that a district supplies are next to its District.ini.
#include <filesystem>

const std::filesystem::path& DistrictSettingsFolder();  // the one that LoadDistrictSettings read
