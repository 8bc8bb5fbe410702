#pragma once
// Window: free and reduced meals on a state's student window. Who may not read Sensitive data doesn't see the field,
// and only who may change them can choose another value.
#include "platform/fields.h"
#include "session/rights.h"

template <class Rec>
Field<Rec> Field_Sensitive(Field<Rec> field) {
  if (!MayChange(Right::Sensitive)) {
    field.take = [take = field.take](const Rec& record) {
      Rec chosen = record;
      return take(chosen) && chosen == record;
    };
    field.refused =
        "Your user account does not have Make Change access to student Sensitive data.  See FILE->WHO AM I for more "
        "information.";
  }
  return Field_PutBack(std::move(field)).when([](const Rec&) { return MayRead(Right::Sensitive); });
}
