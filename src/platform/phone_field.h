#pragma once
// Window: a field for a phone number, which is stored in the one form that all have.
#include "platform/fields.h"
#include "platform/phone_text.h"

template <class Rec>
Field<Rec> Field_Phone(Field<Rec> text) {
  text.take = [item = text.item, take = std::move(text.take)](Rec& r) {
    DlgItem_SetTextNoFocus(item, Phone_Text(DlgItem_GetText(item)));
    return take(r);
  };
  text.joined = Phone_IsJoined;
  return text;
}
