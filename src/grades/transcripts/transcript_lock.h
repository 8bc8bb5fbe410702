#pragma once
// One user at a time changes transcripts, for as long as a command runs, or while a window saves. Lock first, then
// read.
#include <optional>
#include <string>

#include "session/rights.h"
#include "sql/save_lock.h"

class TranscriptLock {
 public:
  TranscriptLock() {  // somebody who may only read takes nothing
    if (MayChange(Right::Grades)) lock_.emplace(LockedSubjects{&names::Lock_Transcript});
  }
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<SaveLock> lock_;
};

// For windows: many can show and edit transcripts at the same time. `asRead` is what `write` is about to replace; if
// `read` gives something else by now, the user is asked, and `show` gets what he does not replace. False: nothing has
// been written, and he knows.
template <class Stored, class Read, class Write, class Show>
bool SaveTranscriptData(const Stored& asRead, const Read& read, const Write& write, const Show& show,
                        const std::string& what) {
  return MayChange(Right::Grades) && SaveWhole({&names::Lock_Transcript}, asRead, read, write, show, what);
}
