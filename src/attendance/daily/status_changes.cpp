#include "attendance/daily/status_changes.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"

namespace attendance {
std::span<const ChangeKind> changeKinds() {
  static constexpr ChangeKind kinds[] = {{"Add", 1001, 2701, EntryCode, &EditedDay::entry},
                                         {"Drop", 1002, 2702, WithdrawalCode, &EditedDay::withdrawal}};
  return kinds;
}

bool ChangeKind::isValid(const EditedDay& day) const { return !(day.*code) || codes().index(*(day.*code)); }

std::string ChangeKind::text(const EditedDay& day) const {
  if (!(day.*code)) return "";
  return isValid(day) ? codes().text(*(day.*code)) : Fmt("%d ?", *(day.*code));
}

void StatusChanges_Begin() {
  for (const ChangeKind& kind : changeKinds()) Combo_Fill(kind.choices, kind.codes());
}

void StatusChanges_Show(const EditedDay& day) {
  for (const ChangeKind& kind : changeKinds()) {
    const CodeList& codes = kind.codes();
    const int position = day.*kind.code ? codes.index(*(day.*kind.code)) : 0;
    Combo_SetSelection(kind.choices, position ? position : codes.index(codes.standardCode()));
    DlgItem_Show(kind.choices, position != 0);
    DlgItem_SetCheck(kind.box, position != 0);
    DlgItem_Enable(kind.box, isMemberDay(day.code));
  }
}

bool StatusChanges_Accept(ItemId hit, EditedDay& day) {
  for (const ChangeKind& kind : changeKinds()) {
    if (hit != kind.box && hit != kind.choices) continue;
    const bool has = DlgItem_GetCheck(kind.box);
    day.*kind.code = has ? std::optional(kind.codes().at(Combo_GetSelection(kind.choices))) : std::nullopt;
    DlgItem_Show(kind.choices, has);
    return true;
  }
  return false;
}

bool StatusChanges_Check(const EditedYear& year, OnProblems how) {
  for (const std::string& problem : year.statusChangeProblems()) {
    Sound_Beep();
    if (how == OnProblems::Inform)
      WarningBox(problem);
    else if (Alert_Question(Alert::EditTheData, {problem}) == Answer::Yes)
      return false;
  }
  return true;
}
}  // namespace attendance
