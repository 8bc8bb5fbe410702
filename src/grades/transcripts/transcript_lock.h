#pragma once
// One user at a time changes transcripts, for as long as a command runs, or while a window saves. Lock first, then
// read.
#include <optional>
#include <string>

#include "session/rights.h"
#include "sql/locks.h"

class TranscriptLock {
 public:
  // Somebody who may only read takes nothing. When another user has it for longer than a save takes, this one is told
  // who that is.
  TranscriptLock();
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<TableLock> lock_;
};

// For windows: many can show and edit transcripts at the same time. `asRead` is what `write` is about to replace; if
// `read` gives something else by now, the user is asked, while nobody is locked out. False: nothing has been written,
// and he knows.
template <class Stored, class Read, class Write>
bool SaveTranscriptData(const Stored& asRead, const Read& read, const Write& write, const std::string& what) {
  for (std::optional<Stored> known = asRead;;) {
    {
      const TranscriptLock lock;
      std::optional<Stored> latest = lock.held() ? read() : std::nullopt;
      if (!latest) return false;
      if (latest == known) return write();
      known = std::move(latest);
    }
    if (!AskToReplaceOthersChanges(what)) return false;
  }
}
