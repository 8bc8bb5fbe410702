#include "state/iowa/removal_dialog.h"

#include <limits>

#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"

namespace {
constexpr int form = 366;
constexpr ItemId dateItem = 1101, lengthItem = 1102, incidentItem = 1103;
constexpr int longest = 2560;  // tenths of a day
constexpr Seconds1904 secondsADay = 24 * 60 * 60;

// While it is typed a length beyond the limits becomes the limit.
void limitLength() {
  const std::int64_t tenths = FieldText_Decimal(lengthItem, 1).value_or(0);
  if (tenths >= 0 && tenths <= longest) return;
  Sound_Beep();
  DlgItem_SetText(lengthItem, Num_DecimalText(tenths < 0 ? 0 : longest, 1));
  DlgItem_SelectText(lengthItem);
}
}  // namespace

bool EditARemovalDialog(RemovalRecord& record) {
  const DlgScope dialog(form);
  RemovalRecord removal = record;
  removal.Date -= removal.Date % secondsADay;  // as it is stored, and sorted
  Fields<RemovalRecord> fields(
      {Field_Date(dateItem, &RemovalRecord::Date,
                  {.year = CurrentSchoolYear, .noYear = NoYear::SpringOrFall, .blank = false, .rollOver = true}),
       Field_NumberOrBlank(incidentItem, &RemovalRecord::ID, {1, std::numeric_limits<std::int32_t>::max()}),
       Field_Tenths(lengthItem, &RemovalRecord::LengthInDays, {0, longest}),
       Field_Code(2701, &RemovalRecord::Type, RemovalType_IA),
       Field_Code(2702, &RemovalRecord::Reason, RemovalReason_IA),
       Field_Code(2703, &RemovalRecord::WeaponType, WeaponType_IA), Field_Check(1003, &RemovalRecord::IsUnsafeChoice)});
  fields.Show(removal);
  DlgItem_SelectText(dateItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == lengthItem && Dlg_Event().what == DlgEvent::Changed) limitLength();
    if (!fields.Accept(hit, removal)) continue;
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    if (removal.Date) break;
    Sound_Beep();
    DlgItem_SelectText(dateItem);
  }
  record = removal;
  return true;
}
