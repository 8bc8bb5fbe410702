#include "session/subject_access.h"

SubjectAccess::SubjectAccess(const RecordAccess::Kind& kind, const TableName& table, bool isHeld,
                             std::function<bool()> take)
    : access_(kind), table_(table), held_(isHeld), take_(std::move(take)) {
  access_.show(held_, table_, AllRecords);
}

ItemId SubjectAccess::idle() { return access_.pause() ? OthersHaveLeft : 0; }

bool SubjectAccess::take() {
  held_ = HolderOf(table_, AllRecords).empty() && take_();
  access_.show(held_, table_, AllRecords);
  return held_;
}
