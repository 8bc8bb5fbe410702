#pragma once
// Window: a field for a telephone number, which is taken in the one form that all have. A click there leaves the cursor
// to mend a digit, so that a whole number may be typed into the old one: that is refused.
#include <memory>

#include "platform/fields.h"
#include "platform/phone_text.h"

template <class Rec>
Field<Rec> Field_Phone(Field<Rec> text) {
  const auto before = std::make_shared<std::string>();
  text.show = [item = text.item, before, show = std::move(text.show)](const Rec& r) {
    show(r);
    *before = DlgItem_GetText(item);
  };
  text.take = [item = text.item, before, take = std::move(text.take)](Rec& r) {
    if (Phone_IsJoined(*before, DlgItem_GetText(item))) return false;
    DlgItem_SetTextNoFocus(item, Phone_Text(DlgItem_GetText(item)));
    return take(r);
  };
  text.refused = Phone_JoinedText;
  return text;
}
