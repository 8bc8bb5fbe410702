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

Field<General> hours(ItemId item, std::int16_t General::*tenths) {
  return Field_PutBack(
      Field_Tenths(item, tenths, {0, 999},
                   "Please enter a number greater than 0 and less than or equal to 99.9 (one decimal place)."));
}

Field<General> session(ItemId item, FixedText<20> General::*member) {
  return {.item = item,
          .show = [=](const General& g) { DlgItem_SetTextNoFocus(item, g.*member); },
          .take = [=](General& g) {  // at each keystroke
            const std::string typed = DlgItem_GetText(item);
            g.*member = typed;
            if ((g.*member).view() == typed) return true;
            DlgItem_SetTextNoFocus(item, g.*member);
            WarningBox(Refusal_Text(typed, "Length of this comment must not exceed 20 characters."));
            DlgItem_SelectText(item, 20, 20);
            return true;
          }};
}

std::vector<Field<General>> fieldsOf() {
  std::vector<Field<General>> all{Field_Code(2722, &General::PreschoolProgramOneType, PKProgram1Type_IA),
                                  hours(1123, &General::PreschoolProgramOneHours),
                                  session(1124, &General::PreschoolProgramOneSession),
                                  Field_Code(2732, &General::PreschoolProgramTwoType, PKProgram2Type_IA),
                                  hours(1133, &General::PreschoolProgramTwoHours),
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
  General edited = general;
  Fields<General> fields(fieldsOf());
  fields.Show(edited);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, edited) || hit != OK) continue;
    general = edited;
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
