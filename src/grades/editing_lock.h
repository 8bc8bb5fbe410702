#pragma once
// The lock on a small table of the Grades menus, for as long as the window is open in which it is edited.
#include <functional>

#include "session/rights.h"
#include "sql/locks.h"

namespace grades {
class EditingLock {
 public:
  // `take` locks the rows, or tells the user why not. Somebody who may only read takes nothing.
  explicit EditingLock(bool (*take)()) : take_(take), held_(MayChange(Right::Grades) && take()) {}
  ~EditingLock() { ReleaseRows(); }
  EditingLock(const EditingLock&) = delete;
  EditingLock& operator=(const EditingLock&) = delete;

  bool held() const { return held_; }

  // Stores for good what `write` writes. That ends the lock, so it is taken again. False: the user has been told.
  bool save(const std::function<bool()>& write) {
    if (!held_ || !(RowsStillLocked() || take_()) || !write() || !CommitEdits()) return false;
    held_ = take_();
    return true;
  }

 private:
  bool (*take_)();
  bool held_;
};
}  // namespace grades
