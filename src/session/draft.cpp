#include "session/draft.h"

#include "platform/alerts.h"
#include "session/read_only.h"

bool DraftName::take() {
  if (held() || !MayChange(right_)) return held();
  isAlone_.emplace(HolderNote_Text(table_, key_, ""), 0, OwnNote(table_, key_));
  if (mark_) showAccess(mark_);
  return held();
}

void DraftName::showAccess(ItemId mark) {
  mark_ = mark;
  const std::string holder = held() || !MayChange(right_) ? "" : HolderOf(table_, key_);
  why_ = holder.empty() ? ReadOnly_ByRight(right_, what_) : holder + " has " + what_ + " open.";
  ReadOnly_Show(mark, why_, holder);
}

void DraftName::refuse() const { Alert_ReadOnlyRecord(right_, table_, key_); }

void DraftName::tellChanged() const {
  WarningBox(Fmt("Someone else has changed %s in the meantime.  Please look again before you type.", what_));
}

void DraftName::tellUnsaved(const SqlErrorList& e) const {
  TellHeldOrFailed(e, "Your changes have not been saved.  Please try again.", {table_, key_, what_}, "");
}
