#pragma once
// One user at a time changes transcripts, for as long as a window is open or a command runs. Lock first, then read.
#include <optional>

#include "session/rights.h"
#include "sql/locks.h"

class TranscriptLock {
 public:
  // Somebody who may only read takes nothing. When another user has it, this one is told who that is.
  explicit TranscriptLock(bool wanted = true) {
    if (wanted && MayChange(Right::Grades)) lock_.emplace(names::Lock_Transcript);
  }
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<TableLock> lock_;
};
