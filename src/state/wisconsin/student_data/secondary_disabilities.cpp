#include "state/wisconsin/student_data/secondary_disabilities.h"

#include <set>

#include "platform/alerts.h"
#include "platform/choice_list.h"
#include "session/codes/student_codes.h"

namespace {
using General = GeneralStudentRow;
constexpr std::int16_t General::*places[] = {&General::SD_MultipleDisability1, &General::SD_MultipleDisability2,
                                             &General::SD_MultipleDisability3, &General::SD_MultipleDisability4,
                                             &General::SD_MultipleDisability5};
constexpr ItemId saveItem = 1062, listItem = 2601;

std::string faultOf(const std::set<int>& chosen, int primary) {  // empty: none
  constexpr int cognitive = 2, learning = 6;
  const auto has = [&](int code) { return primary == code || chosen.contains(code); };
  if (chosen.contains(primary))
    return Fmt(
        "%s can not also be a secondary disability because it is already the primary disability for this student.",
        DisabilityCode().desc(primary).c_str());
  if (StateSelector == Wisconsin && has(cognitive) && has(learning))
    return "Cognitively Disabled and Learning Disabled cannot be paired for a student.";
  return "";
}

bool store(const std::set<int>& chosen, int primary, General& general) {
  if (const std::string fault = faultOf(chosen, primary); !fault.empty()) {
    WarningBox(fault);
    return false;
  }
  auto code = chosen.begin();
  for (const auto place : places) general.*place = static_cast<std::int16_t>(code == chosen.end() ? 0 : *code++);
  return true;
}
}  // namespace

void EditSecondaryDisabilitiesDialog(General& general, int primaryDisability) {
  std::set<int> chosen;
  for (const auto place : places)
    if (general.*place) chosen.insert(general.*place);
  std::vector<int> offered;
  for (const CodeRow& row : DisabilityCode().rows.subspan(1)) offered.push_back(row.code);

  const DlgScope dialog(521);
  ChoiceList<int> list(listItem,
                       {{"", 3, Align::Center, [&](int code) { return ChoiceMark(chosen.contains(code)); }},
                        {"Disability", 0, Align::Left, [](int code) { return DisabilityCode().desc(code); }}});
  list.Show(offered);
  Win_Show(dialog);
  const auto save = [&] { return store(chosen, primaryDisability, general); };
  for (bool changed = false;;) {
    DlgItem_Enable(saveItem, changed);
    const ItemId hit = Dlg_Modal();
    if (hit == OK && AskSaveChanges(changed, save, {.canCancel = false}) != Leaving::Stay) return;
    if (hit == saveItem) changed = !save();
    const std::optional<int> code = list.Chosen(hit);
    if (!code) continue;
    if (!chosen.contains(*code) && chosen.size() == std::size(places)) {
      WarningBox(
          Fmt("The maximum number of secondary disabilities per student is %zu.  You will need to remove a disability "
              "from the list in order to include a new one.",
              std::size(places)));
      continue;
    }
    if (!chosen.erase(*code)) chosen.insert(*code);
    changed = true;
    list.Show(offered);
  }
}
