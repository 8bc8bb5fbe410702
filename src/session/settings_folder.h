#pragma once
// Data files that a district supplies lie beside its District.ini.
#include <filesystem>

const std::filesystem::path& DistrictSettingsFolder();  // the one that LoadDistrictSettings read
