#pragma once
// Window: free and reduced meals on a state's student window. Users see the field only if they may read Sensitive data,
// and can choose another value only if they may change them.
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
