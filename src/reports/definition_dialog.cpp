#include "reports/definition_dialog.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/text.h"

namespace {
constexpr ItemId idField = 1101, nameField = 1102, nameLabel = 2501;

void show(ItemId field, const std::string& text, int longest) {
  DlgItem_LimitText(field, longest);
  DlgItem_SetText(field, text);
}
}  // namespace

bool DefinitionDialog(const DefinitionText& texts, std::string& id, std::string& name) {
  const DlgScope dlg(301);
  Win_SetTitle(dlg, texts.title);
  DlgItem_SetText(nameLabel, texts.nameLabel);
  show(nameField, name, texts.nameLength);
  show(idField, id, texts.idLength);
  DlgItem_SelectText(idField);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    const std::string typedId = Str_TrimTrailing(DlgItem_GetText(idField)), typedName = DlgItem_GetText(nameField);
    if (typedId.empty() || (typedId == id && typedName == name)) return false;
    const std::string refusal = typedId == id ? "" : texts.taken(typedId);
    if (refusal.empty()) {
      id = typedId;
      name = typedName;
      return true;
    }
    WarningBox(refusal);
    DlgItem_SelectText(idField);
  }
}
