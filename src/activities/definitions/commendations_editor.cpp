#include "activities/definitions/commendations_editor.h"

#include "activities/definitions/definition_steps.h"
#include "platform/lists.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/read_only.h"

namespace activities {
namespace {
constexpr int form = 304, sizeSlot = 26;
constexpr ItemId readOnlyLabel = 2701;
constexpr const char* none = "No special commendations have been defined.";
using Steps = DefinitionSteps<CommendationDef, 3>;

const Steps::Kind kind{.id = &CommendationDef::CommendationID,
                       .name = &CommendationDef::CommendationName,
                       .addTitle = "Edit Special Commendation Definition",
                       .editTitle = "Edit Special Commendation Definition",
                       .nameLabel = "Commendation Name",
                       .taken = "This Special Commendation ID is already in use.",
                       .editWarning = "Editing a Special definition may affect existing student activity records.",
                       .what = "special commendation",
                       .toDelete = "this Special Commendation definition"};

const std::vector<ListColumn<CommendationDef>> columns{
    {"ID", 8, Align::Left, [](const CommendationDef& row) { return row.CommendationID.str(); }},
    {"Special Commendation", 0, Align::Left, [](const CommendationDef& row) { return row.CommendationName.str(); }}};

void print(const std::vector<CommendationDef>& commendations) {
  const char* title = "Special Commendation Definitions";
  TableReport<CommendationDef> report(columns, {.name = title, .none = none});
  report.add(commendations);
  report.preview();
}

void runEditor(std::vector<CommendationDef> commendations) {
  const DlgScope dialog(form);
  Steps steps(kind);
  RowList<CommendationDef> list(DefinitionList, columns);
  List_SetNone(list, none);
  list.Show(commendations);
  ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Activities, "activities"));
  for (const ItemId button : {AddButton, EditButton, DeleteButton}) DlgItem_Enable(button, MayChangeActivities());
  Win_RememberSize(dialog, Preferences.WindowGrowth[sizeSlot]);
  Win_Show(dialog);
  std::vector<CommendationDef> stored = commendations;
  const auto save = [&] {
    if (!SaveCommendations(stored, commendations, steps.toldOf())) return false;
    SortCommendationDefs(commendations);
    if (commendations != list.Rows()) list.Show(commendations);  // others have changed some, too
    stored = commendations;
    return true;
  };
  for (bool changed = false;;) {
    DlgItem_Enable(SaveButton, changed);
    const ItemId hit = Dlg_Modal();
    if (hit == OK && AskSaveChanges(changed, save) != Leaving::Stay) return;
    if (hit == SaveButton) changed = !save();
    if (hit == PrintButton) print(commendations);
    if (const auto selected = steps.accept(hit, commendations, List_FirstSelected(list))) {
      SortCommendationDefs(commendations);
      list.Show(commendations);
      List_SelectRow(list, steps.rowOf(commendations, *selected));
      changed = true;
    }
  }
}
}  // namespace
}  // namespace activities

void EditSpecialCommendations() {
  if (!MayOpenActivities()) return;
  if (auto commendations = GetCommendationDefs()) activities::runEditor(std::move(*commendations));
}
