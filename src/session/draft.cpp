#include "session/draft.h"

#include "platform/alerts.h"
#include "session/record_access.h"

bool DraftName::take() {
  if (held() || !MayChange(right_)) return held();
  if (isAlone_.emplace(HolderNote_Text(table_, AllRecords, "")).held()) note_.put(table_, AllRecords);
  if (mark_) showAccess(mark_);
  return held();
}

void DraftName::showAccess(ItemId mark) {
  mark_ = mark;
  if (held()) return ReadOnly_Show(mark, "");
  if (!MayChange(right_)) return ReadOnly_Show(mark, ReadOnly_ByRight(right_, what_));
  ReadOnly_Show(mark, HeldText({table_, AllRecords, what_}) + ".", HolderOf(table_, AllRecords));
}

void DraftName::refuse() const { Alert_ReadOnlyRecord(right_, table_, AllRecords); }

void DraftName::tellChanged() const {
  WarningBox(Fmt("Someone else has changed %s meanwhile.  Please look again before you type.", what_));
}

void DraftName::tellUnsaved(const SqlErrorList& e) const {
  TellHeldOrFailed(e, "Your changes have not been saved.  Please try again.", {table_, AllRecords, what_}, "");
}
