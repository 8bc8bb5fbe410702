#include "forms/designer/page_setup.h"

#include "platform/dialogs.h"

bool PageSetupDialog(int& orientation, int& formSize) {
  constexpr ItemId orientations = 2401, sizes = 2403;
  const DlgScope dlg(15133);
  Radio_Check(orientations, orientation == 2 ? 2 : 1);
  Radio_Check(sizes, formSize == 2 ? 2 : 1);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    orientation = Radio_Get(orientations, 2);
    formSize = Radio_Get(sizes, 2);
    return true;
  }
}
