#include "state/iowa/removal_dialog.h"

#include <limits>

#include "platform/days.h"
#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"
#include "state/record_list.h"
#include "state/removal_length.h"

namespace {
constexpr int form = 366;
constexpr ItemId dateItem = 1101, incidentItem = 1103, typeItem = 2701;
}  // namespace

RemovalRecord NewRemoval() { return {.Date = Date_Now(), .Type = 0}; }

bool EditARemovalDialog(RemovalRecord& record) {
  const DlgScope dialog(form);
  RemovalRecord removal = record;
  removal.Date = Day_Start(removal.Date);
  Fields<RemovalRecord> fields(
      {Field_Date(dateItem, &RemovalRecord::Date, {.year = CurrentSchoolYear, .blank = false}),
       Field_NumberOrBlank(incidentItem, &RemovalRecord::ID, {1, std::numeric_limits<std::int32_t>::max()},
                           "Enter the number of the incident, or nothing."),
       Field_RemovalLength<RemovalRecord>(1102), Field_Code(typeItem, &RemovalRecord::Type, RemovalType_IA),
       Field_Code(2702, &RemovalRecord::Reason, RemovalReason_IA),
       Field_Code(2703, &RemovalRecord::WeaponType, WeaponType_IA), Field_Check(1003, &RemovalRecord::IsUnsafeChoice)});
  fields.Show(removal);
  DlgItem_SelectText(dateItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, removal)) continue;
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    if (removal.Date && removal.Type) break;
    if (removal.Date)
      DlgItem_Refuse(typeItem, "Choose the type of the removal.");
    else
      DlgItem_Refuse(dateItem, "Enter the date of the removal.");
  }
  record = removal;
  return true;
}
