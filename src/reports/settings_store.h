#pragma once
// Report options and designed forms that users keep under a name. Every function tells the user why it failed.
// `older`: forms kept as texts like the other settings, not as documents.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class SettingsKind : std::int16_t { Lists = 1, Labels, MarssLists, SnBForms, StuInfoForms, ReportCardForms };

struct SettingsName {
  std::string name;
  std::int32_t building = 0;  // for forms: the building that saved it; 0: the district
};
// Sorted by name. All buildings share lists and labels; forms belong to one building (-1: forms of all).
std::optional<std::vector<SettingsName>> SettingsNames(SettingsKind, std::int32_t building);

// Saving and deleting need Make Changes on the data that the kind is about. This shows no message.
bool MayChangeSettings(SettingsKind);

enum class NameUse { Free, Taken, Refused };  // taken: by settings that may be replaced if the user agrees
NameUse SettingsNameUse(SettingsKind, std::string_view name, bool older = false);

// The text or document as it is stored; empty: there is none, or it can't be read (no message is shown). `lock`: nobody
// else can change it until the open transaction ends.
std::string SettingAsStored(SettingsKind, std::string_view name, bool older = false, bool lock = false);

enum class Stored { Yes, NameTaken, No };  // taken: somebody else has just stored something under this name
Stored SaveSetting(SettingsKind, std::string_view name, std::string content, bool replace, bool older = false);

bool DeleteSetting(SettingsKind, std::string_view name);
