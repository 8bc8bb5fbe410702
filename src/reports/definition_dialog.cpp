#include "reports/definition_dialog.h"

#include "platform/dialogs.h"
#include "platform/fields.h"
#include "platform/text.h"

namespace {
constexpr ItemId idField = 1101, nameField = 1102, numberField = 1103, nameLabel = 2501;
constexpr IntRange anyNumber[] = {{INT16_MIN, INT16_MAX}};

void show(ItemId field, const std::string& text, int longest) {
  DlgItem_LimitText(field, longest);
  DlgItem_SetText(field, text);
}
}  // namespace

bool DefinitionDialog(const DefinitionText& texts, std::string& id, std::string& name, std::int16_t* number) {
  const DlgScope dlg(texts.form);
  Win_SetTitle(dlg, texts.title);
  if (!texts.nameLabel.empty()) DlgItem_SetText(nameLabel, texts.nameLabel);
  show(nameField, name, texts.nameLength);
  show(idField, id, texts.idLength);
  if (number && !id.empty()) DlgItem_SetText(numberField, std::to_string(*number));
  Dlg_MapKey(Key::Return, OK, nameField);  // even if the name field has several lines
  DlgItem_SelectText(idField);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    const std::string typedId = Str_TrimTrailing(DlgItem_GetText(idField)), typedName = DlgItem_GetText(nameField);
    if (typedId.empty() && id.empty() && Str_Trim(typedName).empty()) return false;
    if (typedId.empty()) {
      DlgItem_Refuse(idField, "Enter an ID.");
      continue;
    }
    const std::optional<int> typedNumber = number ? FieldText_InRanges(numberField, anyNumber) : 0;
    if (!typedNumber) {
      DlgItem_Refuse(numberField, "Enter a whole number of at most four digits.");
      continue;
    }
    if (typedId == id && typedName == name && (!number || *number == *typedNumber)) return false;
    const std::string refusal = typedId == id ? "" : texts.taken(typedId);
    if (!refusal.empty()) {
      DlgItem_Refuse(idField, refusal);
    } else if (!texts.nameLabel.empty() && Str_Trim(typedName).empty()) {
      DlgItem_Refuse(nameField, "Enter a name.");
    } else {
      id = typedId;
      name = typedName;
      if (number) *number = static_cast<std::int16_t>(*typedNumber);
      return true;
    }
  }
}
