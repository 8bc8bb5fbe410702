#include "attendance/reason_list.h"

#include <algorithm>
#include <numeric>

#include "platform/dialogs.h"
#include "session/admin_info.h"

namespace {
constexpr int ReasonCount = std::tuple_size_v<ReasonFlags>;

std::string numberOf(int reason) { return std::to_string(reason); }
std::string nameOf(int reason) { return CurrentAdminInfo->ReasonTexts[reason].str(); }
}  // namespace

ReasonList::ReasonList(Items items, const ReasonFlags& chosen)
    : items_(items), list_(items.list, {{"", 3, Align::Right, numberOf}, {"", 0, Align::Left, nameOf}}) {
  std::vector<int> reasons(ReasonCount);
  std::iota(reasons.begin(), reasons.end(), 0);
  List_AllowMany(list_);
  list_.Show(reasons);
  for (const int reason : reasons) List_SetSelect(list_, reason, chosen[reason]);
}

void ReasonList::Accept(ItemId hit) {
  if (hit != items_.selectAll && hit != items_.deselectAll) return;
  for (int reason = 0; reason < ReasonCount; ++reason) List_SetSelect(list_, reason, hit == items_.selectAll);
}

ReasonFlags ReasonList::selected() const {
  ReasonFlags chosen{};
  for (const int reason : List_SelectedRows(list_)) chosen[reason] = true;
  return chosen;
}

void ValidReasonsDialog(ReasonFlags& chosen) {
  const DlgScope dialog(211);
  ReasonList reasons({.list = 2601, .selectAll = 1062, .deselectAll = 1063}, chosen);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != OK;) reasons.Accept(hit);
  chosen = reasons.selected();
}

std::string ReasonsSummary(const ReasonFlags& chosen) {
  switch (std::ranges::count(chosen, true)) {
    case 0: return "None selected";
    case 1: return nameOf(static_cast<int>(std::ranges::find(chosen, true) - chosen.begin()));
    case ReasonCount: return "All selected";
    default: return "Multiple selected";
  }
}
