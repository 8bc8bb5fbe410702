#include "grades/transcripts/transcript_lock.h"

#include "platform/dates.h"
#include "sql/named_lock.h"

namespace {
constexpr int longestSave = 2;  // seconds
constexpr int ticks = 3, looks = longestSave * 60 / ticks;

bool isBeingSaved() {
  SqlErrorList ignored;
  bool found = false;
  const std::string text = Fmt("SELECT 1 FROM %s WHERE IsLocked=1 AND DateTime>NOW()-INTERVAL %d SECOND",
                               SqlName(names::Lock_Transcript).c_str(), longestSave);
  SqlDefaultConnection.rows(ignored, text, {}, [&](auto) { found = true; });
  return found;
}
}  // namespace

TranscriptLock::TranscriptLock() {
  if (!MayChange(Right::Grades)) return;
  const NamedLock turn("transcripts are being locked", longestSave);  // nobody else takes it between look and lock
  for (int n = 0; n < looks && isBeingSaved(); ++n) Sys_WaitTicks(ticks);
  lock_.emplace(names::Lock_Transcript);
}
