#pragma once
// Window: the field for the days of a removal from school.
#include "platform/fields.h"

constexpr int LongestRemoval = 2560;  // tenths of a day

// While it is typed a length beyond the limits becomes the limit.
inline void RemovalLength_Limit(ItemId item) {
  const std::int64_t tenths = FieldText_Decimal(item, 1).value_or(0);
  if (Dlg_Event().what != DlgEvent::Changed || (tenths >= 0 && tenths <= LongestRemoval)) return;
  Sound_Beep();
  DlgItem_SetText(item, Num_DecimalText(tenths < 0 ? 0 : LongestRemoval, 1));
  DlgItem_SelectText(item);
}
