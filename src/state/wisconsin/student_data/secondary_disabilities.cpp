#include "state/wisconsin/student_data/secondary_disabilities.h"

#include "platform/alerts.h"
#include "platform/choice_list.h"
#include "session/codes/student_codes.h"
#include "state/wisconsin/student_data/disability_rules.h"

namespace {
using General = GeneralStudentRow;
constexpr ItemId saveItem = 1062, listItem = 2601;

bool store(const std::set<int>& chosen, int primary, General& general) {
  if (const std::string fault = DisabilityFault(chosen, primary); !fault.empty()) {
    WarningBox(fault);
    return false;
  }
  auto code = chosen.begin();
  for (const auto place : SecondaryDisabilityPlaces)
    general.*place = static_cast<std::int16_t>(code == chosen.end() ? 0 : *code++);
  return true;
}
}  // namespace

void EditSecondaryDisabilitiesDialog(General& general, int primaryDisability) {
  std::set<int> chosen = SecondaryDisabilities(general);
  std::vector<int> offered;
  for (const CodeRow& row : DisabilityCode().rows.subspan(1)) offered.push_back(row.code);

  const DlgScope dialog(521);
  const auto isChosen = [&](int code) { return chosen.contains(code); };
  ChoiceList<int> list(listItem,
                       {{"", 3, Align::Center, [=](int code) { return ChoiceMark(isChosen(code)); }},
                        {"Disability", 0, Align::Left, [](int code) { return DisabilityCode().desc(code); }}},
                       isChosen);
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
    if (!chosen.contains(*code) && chosen.size() == std::size(SecondaryDisabilityPlaces)) {
      WarningBox(
          Fmt("The maximum number of secondary disabilities per student is %zu.  You will need to remove a disability "
              "from the list in order to include a new one.",
              std::size(SecondaryDisabilityPlaces)));
      continue;
    }
    if (!chosen.erase(*code)) chosen.insert(*code);
    changed = true;
    list.Show(offered);
  }
}
