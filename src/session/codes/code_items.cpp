#include "session/codes/code_items.h"

std::string Combo_Text(std::string_view text) {
  std::string shown(text);
  for (char& c : shown)
    if (std::string_view(";^!</(").find(c) != std::string_view::npos) c = '-';
  if (shown.starts_with('-')) shown[0] = ' ';
  return shown;
}

void Combo_Fill(ItemId item, const CodeList& list) {
  Combo_Clear(item);
  for (int n = 1; n <= static_cast<int>(list.rows.size()); ++n) Combo_Append(item, Combo_Text(list.shown(n)));
}

void Combo_Fill(ItemId item, const std::vector<std::string>& texts) {
  Combo_Clear(item);
  for (const std::string& text : texts) Combo_Append(item, Combo_Text(text));
}

void FillBuildingCombo(ItemId item, bool withDistrict) {
  std::vector<std::string> buildings;
  for (std::size_t n = withDistrict ? 0 : 1; n < static_cast<std::size_t>(BuildingCount); ++n)
    buildings.push_back(Fmt("%s - %s", BuildingTable[n].Name.c_str(), BuildingTable[n].NumberText.c_str()));
  Combo_Fill(item, buildings);
}

void CodeBox::Show(const CodeList& list, int position) {
  if (list_ == &list) Combo_SetSelection(item_, position);
  if (list_ != &list || position == 0 || Combo_GetSelection(item_) != position) {  // or the window was opened again
    Combo_Fill(item_, list);
    Combo_SetSelection(item_, position);
  }
  list_ = &list;
  position_ = position;
}

bool CodeBox::Choose(int& code) {
  const int position = Combo_GetSelection(item_);
  if (position == position_) return false;
  position_ = position;
  code = list_->at(position);
  return true;
}
