#include "standards/editors/dependants.h"

#include "forms/storage/form_templates.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/session.h"
#include "standards/editors/editor_kinds.h"
#include "students/records/custom_fields.h"

namespace standards {
namespace {
std::optional<SBDependantRows> countDependants(SBKind kind, const SBKey& key) {
  SqlErrorList errors;
  SBDependantRows found;
  if (SqlSucceeded(SqlCountDependants_SB(errors, kind, key, found))) return found;
  DisplaySqlError("An error occurred looking for dependent records.  The definition stays as it is.", errors);
  return {};
}

bool confirmDeletion(const SBDependantRows& dependants) {
  constexpr ItemId deleteButton = 1062, explanation = 2501;
  const DlgScope dialog(515);
  if (dependants.results)
    DlgItem_SetText(
        explanation,
        "This record has dependent Standards and Benchmarks definitions, including student result records.");
  DlgItem_SelectText(Cancel);
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == deleteButton || hit == Cancel) return hit == deleteButton;
}

bool pointsTo(const SBItemReference& item, SBKind kind, const SBKey& key) {
  const auto id = SBKind_Id(kind);
  if (id == &SBKey::instance && item.isStandard != (kind == SBKind::StandardInstance)) return false;
  return item.*id == key.*id && SBKey_Parent(kind, item) == SBKey_Parent(kind, key);
}

// Items of the building's designed report cards keep an ID that is gone, and would no longer print anything.
bool mayLeaveFormsBehind(SBKind kind, const SBKey& key, const char* question) {
  if (kind == SBKind::ResultDef) return true;  // no item names a symbol
  const std::optional<CustomFieldSet> customFields = CustomFieldSet::load(false);
  if (!customFields) return false;
  std::string names;
  for (const FormType* type : {&SnBForms, &ReportCardForms}) {
    const auto saved = SettingsNames(static_cast<SettingsKind>(type->settingsKind), LoggedInBuilding());
    if (!saved) return false;
    for (const SettingsName& each : *saved) {
      Form form(*type);
      form.name = each.name;
      form.customFields = &*customFields;
      const auto points = [&](const FormItem& item) { return pointsTo(item.sb, kind, key); };
      if (ReadTemplate(form) && std::ranges::any_of(form.items, points)) Str_AppendTo(names, "\n", each.name);
    }
  }
  if (names.empty()) return true;
  const std::string text = Fmt("These report card forms use this ID and will have to be changed as well:\n\n%s\n\n%s",
                               names.c_str(), question);
  return Alert_Question(Alert::YesNo, {text}) == Answer::Yes;
}
bool deleteUnderLock(SBKind kind, const SBKey& key) {
  const SBEditLock lock;
  SqlErrorList errors;
  return lock.held() && SqlSucceededOrTold(SqlDeleteDependants_SB(errors, kind, key), errors,
                                           "There was a problem deleting the dependent records.  Nothing was deleted.");
}
}  // namespace

bool deleteDependants(SBKind kind, const SBKey& key) {
  const std::optional<SBDependantRows> dependants = countDependants(kind, key);
  if (!dependants || !mayLeaveFormsBehind(kind, key, "Delete the definition?")) return false;
  if (!dependants->definitions && !dependants->results) return true;
  if (!confirmDeletion(*dependants)) return false;
  if (!deleteUnderLock(kind, key)) return false;
  WarningBox(dependants->results
                 ? "Dependent Standards and Benchmarks student results and definitions records were deleted."
                 : "Dependent Standards and Benchmarks definitions records were deleted.");
  return true;
}

bool mayChangeId(SBKind kind, const SBKey& key) {
  const std::optional<SBDependantRows> dependants = countDependants(kind, key);
  if (!dependants) return false;
  if (!dependants->definitions && !dependants->results) return mayLeaveFormsBehind(kind, key, "Change the ID?");
  const EditorKind& editor = editorKindOf(kind);
  const char* what = editor.onlyResults    ? "student result records"
                     : dependants->results ? "student result records and standards and benchmarks definitions"
                                           : "standards and benchmarks definitions";
  WarningBox(
      Fmt("This %s ID has dependent %s. If you wish to change this %s ID, please delete this record and create a new "
          "one.",
          editor.idNoun, what, editor.idNoun));
  return false;
}

}  // namespace standards
