#pragma once
// The part of the year that a scheduling command works on.
#include <cstdint>

#include "scheduling/schedule_slots.h"

namespace scheduling {
enum TimeFrame : std::int16_t { EntireYear = 1, Semester2Only, Trimesters2And3, Trimester3Only };

inline bool TimeFrameIsLocked(TimeFrame frame, ScheduleLock lock) {
  switch (frame) {
    case EntireYear: return lock != ScheduleLock::None;
    case Semester2Only: return lock == ScheduleLock::Year || lock == ScheduleLock::Trimesters1And2;
    case Trimesters2And3: return lock != ScheduleLock::None && lock != ScheduleLock::Trimester1;
    case Trimester3Only: return lock == ScheduleLock::Year;
  }
  return true;
}

// The student sits in a section of a term that began before the time frame.
inline bool isBeforeTimeFrame(const ScheduleSlot& slot, TimeFrame frame) {
  const std::optional<int> term = GetSectionTerm(slot.course, slot.section);
  return term && !TermInTimeFrame(frame, *term);
}
}  // namespace scheduling
