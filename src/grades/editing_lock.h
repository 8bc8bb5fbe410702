#pragma once
// The lock on a small table of the Grades menus, for as long as the window is open in which it is edited.
#include <functional>
#include <string>
#include <utility>

#include "session/rights.h"
#include "sql/lock_for_editing.h"

namespace grades {
class EditingLock {
 public:
  // `take` locks the rows of `what` ("the comments"), or tells the user why not. Somebody who may only read takes
  // nothing.
  EditingLock(std::string what, bool (*take)(WhenHeld))
      : what_(std::move(what)), take_(take), held_(MayChange(Right::Grades) && take(WhenHeld::Ask)) {}
  ~EditingLock() { ReleaseRows(); }
  EditingLock(const EditingLock&) = delete;
  EditingLock& operator=(const EditingLock&) = delete;

  bool held() const { return held_; }
  bool takeIfFree() { return held_ = take_(WhenHeld::GiveUp); }

  // Stores for good what `write` writes. False: the user has been told.
  bool save(const std::function<bool()>& write) const {
    return held_ && RowsAsRead(what_) && write() && CommitEditsAndGoOn();
  }

 private:
  const std::string what_;
  bool (*const take_)(WhenHeld);
  bool held_;
};
}  // namespace grades
