#pragma once
// Window: saved report settings: choosing one, and saving under a name.
#include <functional>

#include "reports/settings_store.h"

struct SettingsChoice {
  enum What { None, Cancelled, New, Chosen } what = None;
  SettingsName chosen{};
};
// None: nothing has been saved yet, and no dialog was shown. With mayEdit, the user can also ask for a new one and
// delete; with otherBuildings, see what those have saved.
SettingsChoice ReportSettings_Dialog(SettingsKind, bool mayEdit, bool otherBuildings = false);

std::optional<SettingsName> ReportSettings_PickFirst(SettingsKind);  // of the open building, without a dialog

// Asks for a name until `store` succeeds under it, and for permission to replace what already has that name. None:
// canceled, and nothing was stored. `older`: Alt was held with OK, which keeps a form as a text.
using StoreSettings = std::function<Stored(const std::string& name, bool replace, bool older)>;
std::optional<std::string> ReportSettings_SaveDialog(SettingsKind, std::string_view proposed,
                                                     const StoreSettings& store);

// Saves under the name that they were opened or saved by, without the dialog; asks only if somebody else has saved them
// since. False: not stored, and the user knows why.
bool ReportSettings_SaveAgain(SettingsKind, const std::string& name, bool older, const StoreSettings& store);
