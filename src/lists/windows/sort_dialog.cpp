#include "lists/windows/sort_dialog.h"

#include "lists/windows/field_tree.h"
#include "platform/fields.h"

namespace {
constexpr int form = 397;
constexpr ItemId treeItem = 2601, orderItem = 2701;
constexpr int monthFirst = 1, yearFirst = 2;

bool canSortBy(int field, const ListDefinition& list) {
  if (IsTestField(field) || IsPeriodField(field))
    WarningBox("This option is not available at this time.");
  else if (HasOwnCriterion(field) && !list.criterionOn(field))
    WarningBox("To add this item to the sort keys, first add it from the Choices list to the To Print list.");
  else
    return true;
  return false;
}
}  // namespace

std::optional<ListSortKey> SortChoiceDialog(const ListDefinition& list, const FieldCatalogue& fields,
                                            const ListSortKey* edited) {
  const DlgScope dialog(form);
  const ListSortKey start = edited ? *edited : ListSortKey{fields.offered.front()};
  FieldTree tree(treeItem, fields, {.doubleClick = OK});
  const auto refuse = [&](std::string_view why) {
    WarningBox(why);
    tree.select(start.field);
  };
  Combo_Append(orderItem, "mmddyy");
  Combo_Append(orderItem, "yymmdd");
  Combo_SetSelection(orderItem, start.monthFirst ? monthFirst : yearFirst);
  tree.select(start.field);
  DlgItem_SelectText(treeItem);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(orderItem, tree.selected() && tree.selected()->id == FieldId::BirthDate);
    const ItemId hit = Dlg_Modal();
    const ListField* field = tree.selected();
    if (hit == Cancel) return {};
    if (hit == OK && tree.enterCategory()) continue;
    if (hit != OK && Dlg_Event().what != DlgEvent::Hit) continue;  // keys may pass over refused ones
    if (field && !field->maySelectOrSort())
      refuse("You currently do not have sufficient privileges for this item.");
    else if (hit != OK)
      continue;
    else if (!field)
      WarningBox("Please select a sort field.");
    else if (list.sortsBy(field->id) && !(edited && edited->field == field->id))
      refuse("This item is already selected.");
    else if (canSortBy(field->id, list))
      return ListSortKey{field->id, field->id != FieldId::BirthDate || Combo_GetSelection(orderItem) == monthFirst};
    else
      return {};
  }
}
