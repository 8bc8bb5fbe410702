#include "state/iowa/iowa_enrollment_fields.h"

#include <algorithm>
#include <initializer_list>

#include "session/codes/iowa_codes.h"

namespace {
constexpr std::size_t codeLength = 8;
using Code = FixedText<codeLength> EnrollmentHistoryRecord::*;

EnrollmentField locationCode(ItemId item, Code member, std::initializer_list<std::size_t> lengths,
                             const char* refused) {
  EnrollmentField field = Field_Text(item, member);
  field.take = [=, allowed = std::vector(lengths)](EnrollmentHistoryRecord& r) {
    const std::string typed = Str_TrimTrailing(DlgItem_GetText(item));
    if (std::ranges::find(allowed, typed.size()) == allowed.end()) return false;
    r.*member = PadLocationCode_IA(typed, codeLength);
    return true;
  };
  field.refused = refused;
  return field;
}
}  // namespace

EnrollmentField Field_Destination(ItemId item) {
  return locationCode(item, &EnrollmentHistoryRecord::DestinationLocation, {0, 2, 8},
                      "Please enter a valid school, college, AEA, state, or other valid destination location code.");
}
EnrollmentField Field_Facility(ItemId item) {
  return locationCode(item, &EnrollmentHistoryRecord::ServiceProviderOrFacility, {0, 2, 6, 8},
                      "Please enter a valid residential facility code.");
}
EnrollmentField Field_AccountableDistrict(ItemId item) {
  return locationCode(item, &EnrollmentHistoryRecord::AccountableDistrict, {0, 4, 8},
                      "Please enter a valid district code.");
}
EnrollmentField Field_NonpublicSchool(ItemId item) {
  return locationCode(item, &EnrollmentHistoryRecord::NonPublicSchoolNumber, {0, 8},
                      "Please enter a valid nonpublic school number code.");
}

EnrollmentField Field_ResidentCounty(ItemId item) {
  DlgItem_LimitText(item, 2);
  return Field_Number(item, &EnrollmentHistoryRecord::ResidentCounty, 0, 99);
}

EnrollmentField Field_Fte(ItemId item) {
  return {.item = item,
          .show = [=](const EnrollmentHistoryRecord& r) { DlgItem_SetTextNoFocus(item, Num_DecimalText(r.FTE, 2)); },
          .take =
              [=](EnrollmentHistoryRecord& r) {
                const auto millionths = Num_FromDecimal(DlgItem_GetText(item), 6);
                if (!millionths || *millionths < 0 || *millionths > 1'000'000) return false;
                r.FTE = static_cast<std::uint8_t>(*millionths / 10'000);  // cut off: nearly full time is not full time
                return true;
              },
          .refused = "Enter a number from 0.00 to 1.00.",
          .typed = true};
}
