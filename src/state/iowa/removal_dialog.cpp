#include "state/iowa/removal_dialog.h"

#include <optional>

#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"

namespace {
constexpr ItemId dateItem = 1101, lengthItem = 1102, incidentItem = 1103;
constexpr std::int64_t longest = 2560;  // tenths of a day
constexpr Seconds1904 secondsADay = 24 * 60 * 60;

Field<RemovalRecord> incidentField() {
  return {.item = incidentItem,
          .show = [](const RemovalRecord& r) { FieldText_Show(incidentItem, r.ID ? std::to_string(r.ID) : ""); },
          .take =
              [](RemovalRecord& r) {
                std::int64_t number;
                if (!FieldText_Number(incidentItem, number) || number < 0 || !std::in_range<std::int32_t>(number))
                  return false;
                r.ID = static_cast<std::int32_t>(number);
                return true;
              },
          .typed = true};
}

std::optional<std::int64_t> typedLength() {  // none: no number
  const std::string text = Str_TrimTrailing(DlgItem_GetText(lengthItem));
  return text.empty() ? 0 : Num_FromDecimal(text, 1, true);
}

Field<RemovalRecord> lengthField() {
  return {.item = lengthItem,
          .show = [](const RemovalRecord& r) { FieldText_Show(lengthItem, Num_DecimalText(r.LengthInDays, 1)); },
          .take =
              [](RemovalRecord& r) {
                const auto tenths = typedLength();
                if (tenths) r.LengthInDays = static_cast<std::int16_t>(*tenths);
                return tenths.has_value();
              },
          .typed = true};
}

// While it is typed a length beyond the limits becomes the limit.
void limitLength() {
  const std::int64_t tenths = typedLength().value_or(0);
  if (tenths >= 0 && tenths <= longest) return;
  Sound_Beep();
  DlgItem_SetText(lengthItem, Num_DecimalText(tenths < 0 ? 0 : longest, 1));
  DlgItem_SelectText(lengthItem);
}
}  // namespace

bool EditARemovalDialog(RemovalRecord& record) {
  const DlgScope dialog(366);
  RemovalRecord removal = record;
  removal.Date -= removal.Date % secondsADay;  // as it is stored, and sorted
  Fields<RemovalRecord> fields(
      {Field_Date(dateItem, &RemovalRecord::Date,
                  {.year = CurrentSchoolYear, .noYear = NoYear::SpringOrFall, .blank = false, .rollOver = true}),
       incidentField(), lengthField(), Field_Code(2701, &RemovalRecord::Type, RemovalType_IA),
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
    if (removal.Date) return record = removal, true;
    Sound_Beep();
    DlgItem_SelectText(dateItem);
  }
}
