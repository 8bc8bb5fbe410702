#pragma once
// Only one user at a time changes transcripts: while a command runs, or while a window saves. Lock first, then read.
#include <optional>
#include <string>

#include "session/rights.h"
#include "sql/save_lock.h"

class TranscriptLock {
 public:
  TranscriptLock() {  // users who may only read lock nothing
    if (MayChange(Right::Grades)) lock_.emplace(LockedSubjects{&names::Lock_Transcript});
  }
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<SaveLock> lock_;
};

// For windows: many can show and edit transcripts at the same time. `asRead` is what `write` replaces. If `read` now
// gives something else, asks the user, and `show` gets what the user does not replace. False: nothing has been written,
// and the user knows.
template <class Stored, class Read, class Write, class Show>
bool SaveTranscriptData(const Stored& asRead, const Read& read, const Write& write, const Show& show,
                        const std::string& what) {
  return MayChange(Right::Grades) && SaveWhole({&names::Lock_Transcript}, asRead, read, write, show, what);
}
