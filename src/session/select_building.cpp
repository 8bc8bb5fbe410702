#include "session/select_building.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/session.h"

bool SelectBuildingDialog(bool withDistrict, std::int16_t& index, std::string_view prompt) {
  constexpr ItemId building = 2701;
  const int first = withDistrict ? 0 : 1;
  if (BuildingCount <= first) {
    WarningBox("The district settings name no building.");
    return false;
  }
  const DlgScope dialog(500);
  Win_SetTitle(dialog, prompt);
  for (int n = first; n < BuildingCount; ++n) Combo_Append(building, BuildingTable[static_cast<std::size_t>(n)].Name);
  Combo_SetSelection(building, index >= first && index < BuildingCount ? index - first + 1 : 1);
  Win_Show(dialog);
  for (;;) switch (Dlg_Modal()) {
      case OK: index = static_cast<std::int16_t>(std::max(Combo_GetSelection(building), 1) + first - 1); return true;
      case Cancel: return false;
    }
}
