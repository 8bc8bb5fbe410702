#pragma once
// Window: the loop of a dialog that is nothing but a table of fields.
#include <concepts>

#include "platform/fields.h"

// Shows the dialog until OK or Cancel. `also` is called for every other hit that the fields accept. `complete` is
// called at OK, and tells the user what is missing. Options are compared with ==. Those with a range, such as grades,
// have a `putInOrder`: 10 to 9 means 9 to 10.
template <std::equality_comparable Options>
bool Dlg_AskOptions(Dialog dialog, std::vector<Field<Options>> table, Options& options,
                    const std::function<void(ItemId)>& also = {}, const std::function<bool()>& complete = {}) {
  const ItemId firstItem = table.front().item;
  const bool beginsWithText = table.front().typed;
  Fields<Options> fields(std::move(table));
  fields.Show(options);
  if (beginsWithText) DlgItem_SelectText(firstItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, options)) continue;
    if (hit == Cancel) return false;
    if (hit == OK && (!complete || complete())) break;
    if (hit != OK && also) also(hit);
  }
  if constexpr (requires { options.putInOrder(); }) options.putInOrder();
  return true;
}
