#include "state/iowa/preschool.h"

#include <algorithm>

#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"
#include "session/session.h"
#include "students/student_values.h"

namespace {
using General = GeneralStudentRow;

struct Funding {
  ItemId item;
  std::uint8_t General::*member;
  const CodeTable& codes;
  const char* brief;
};
const Funding fundings[] = {{2702, &General::PkFundedBy_HeadStart, PKFundedHeadStart_IA, "HS"},
                            {2703, &General::PkFundedBy_CDCC, PKFundedSharedVisions_IA, "ShVis"},
                            {2704, &General::PkFundedBy_Empowerment, PKFundedEmpowerment_IA, "Emp"},
                            {2705, &General::PkFundedBy_Parent, PKFundedParent_IA, "Par"},
                            {2706, &General::PkFundedBy_Title1, PKFundedTitleI_IA, "TI"},
                            {2707, &General::PkFundedBy_SWVPP, PKFundedSWVPP_IA, "SWVPP"},
                            {2708, &General::PkFundedBy_Other, PKFundedOther_IA, "Other"}};

// Hours show rounded to tenths, but are stored without what follows them.
struct Preschool : General {
  int one = 0, two = 0;  // hundredths of an hour
  bool operator==(const Preschool&) const = default;
};

Field<Preschool> hours(ItemId item, int Preschool::*member) {
  constexpr int most = 9990;
  return {.item = item,
          .show = [=](const Preschool& p) { FieldText_Show(item, Num_DecimalText((p.*member + 5) / 10, 1)); },
          .take =
              [=](Preschool& p) {
                const std::string text = Str_TrimTrailing(DlgItem_GetText(item));
                const std::int64_t typed = text.empty() ? 0 : Num_FromDecimal(text, 2).value_or(-1);
                if (typed < 0 || typed > most) return false;
                p.*member = static_cast<int>(typed);
                return true;
              },
          .refused = "Please enter a number greater than 0 and less than or equal to 99.9 (one decimal place).",
          .typed = true,
          .putBack = true};
}

Field<General> session(ItemId item, FixedText<20> General::*member) {
  return {.item = item,
          .show = [=](const General& g) { FieldText_Show(item, g.*member); },
          .take = [=](General& g) {  // at each key
            const std::string typed = DlgItem_GetText(item);
            g.*member = typed;
            if ((g.*member).view() == typed) return true;
            FieldText_Show(item, g.*member);
            WarningBox("Length of this comment must not exceed 20 characters.");
            DlgItem_SelectText(item, 20, 20);
            return true;
          }};
}

std::vector<Field<Preschool>> fieldsOf() {
  std::vector<Field<Preschool>> all{Field_Code(2722, &General::PreschoolProgramOneType, PKProgram1Type_IA),
                                    hours(1123, &Preschool::one),
                                    session(1124, &General::PreschoolProgramOneSession),
                                    Field_Code(2732, &General::PreschoolProgramTwoType, PKProgram2Type_IA),
                                    hours(1133, &Preschool::two),
                                    session(1134, &General::PreschoolProgramTwoSession)};
  for (const Funding& f : fundings) all.push_back(Field_Code(f.item, f.member, f.codes));
  return all;
}
}  // namespace

bool EditPreschoolDataDialog(General& general, const StudentSummaryRecord& student) {
  constexpr ItemId programOne = 2520, programTwo = 2530, fundedByOther = 2708;
  const DlgScope dialog(569);
  Win_SetTitle(dialog, FormatStudentName_Full(student));
  for (const ItemId item : {programOne, programTwo, fundedByOther}) DlgItem_Show(item, StateSelector == Iowa);
  Preschool preschool{general, 10 * general.PreschoolProgramOneHours, 10 * general.PreschoolProgramTwoHours};
  Fields<Preschool> fields(fieldsOf());
  fields.Show(preschool);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, preschool) || hit != OK) continue;
    general = preschool;
    general.PreschoolProgramOneHours = static_cast<std::int16_t>(preschool.one / 10);
    general.PreschoolProgramTwoHours = static_cast<std::int16_t>(preschool.two / 10);
    return true;
  }
}

std::string FormatPreschoolSummary(const General& general) {
  std::string summary = "PK: ";
  const auto add = [&](const char* program, int type, const CodeTable& codes) {
    if (type) summary += program + codes().text(type) + "    ";
  };
  add("Prog1-", general.PreschoolProgramOneType, PKProgram1Type_IA);
  add("Prog2-", general.PreschoolProgramTwoType, PKProgram2Type_IA);
  for (const char* before = "PK Funds: "; const Funding& f : fundings) {
    if (general.*f.member != 1) continue;
    summary += std::string(before) + f.brief;
    before = " ";
  }
  return summary;
}
