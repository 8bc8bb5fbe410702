#include "grades/transcripts/prior_year_dialog.h"

#include "platform/dialogs.h"

std::optional<int> PriorYearDialog(std::string_view title, int year, int count) {
  constexpr ItemId years = 2701;
  const DlgScope dialog(407);
  Win_SetTitle(dialog, title);
  for (int back = 1; back <= count; ++back) Combo_Append(years, std::to_string(year - back));
  Combo_SetSelection(years, 1);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;)
    if (hit == OK) return year - Combo_GetSelection(years);
  return {};
}
