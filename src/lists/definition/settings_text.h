#pragma once
// The text format of stored lists, labels and MARSS lists: a header, then lines with a key, a tab and a value.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/dates.h"
#include "reports/settings_store.h"

struct SettingsRecord {
  std::string key;  // "Sort1" is the key "Sort" in slot 1
  std::optional<int> slot;
  std::string value;
};
std::string SettingsText_Write(SettingsKind, const std::vector<SettingsRecord>&);

// The user is told if the text is cut off or damaged. None: it can't be used.
std::optional<std::vector<SettingsRecord>> SettingsText_Read(std::string_view text);
std::optional<std::string> SettingsText_Fetch(std::string_view name);  // none: the user has been told
void SettingsText_TellDamaged();

std::string SixDigitDate(Seconds1904);                                   // "031518"; no date is "010104"
Seconds1904 ReportSettings_ParseDate6(std::string_view, bool endOfDay);  // 0: no date
