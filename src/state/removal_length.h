#pragma once
// Window: the field for the days of a removal from school.
#include "platform/fields.h"

template <class Removal>
Field<Removal> Field_RemovalLength(ItemId item) {
  constexpr IntRange tenths{0, 2560};
  return Field_Tenths(item, &Removal::LengthInDays, tenths);
}
