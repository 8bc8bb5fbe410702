#pragma once
// When the Scheduling Aid can place a section, given those that it has already placed in allCourses.
#include <set>
#include <span>

#include "scheduling/aid/aid_units.h"

namespace scheduling {
struct SchedAidCandidate {
  TermType term;
  int period;
  int score = 0;  // the lower, the fewer students will have a conflict
  bool teacherConflict = false, roomConflict = false, overLoad = false;

  bool isTaken() const { return teacherConflict || roomConflict; }
};

class AidTimes {
 public:
  AidTimes(const SchedAidUnit&, std::span<const SchedAidUnit> placed);

  // Best first. loadLimit: a teacher's most periods a day; 0: no limit.
  std::vector<SchedAidCandidate> candidates(const CoRequests&, TimeFrame, int loadLimit) const;
  // The teachers, or rooms, of the placed sections that meet at that time.
  std::set<int> busy(std::uint8_t CourseSectionRec::*who, const SchedAidCandidate&) const;
  int daysTaught(int twelfth, int period) const;  // cycle days that the section's teacher teaches; twelfths from 0

 private:
  struct Lesson {
    int course, alike;
    const CourseSectionRec* section;
    std::uint16_t twelfths;
    int firstPeriod, lastPeriod;

    bool meets(const Lesson&) const;
    int load(std::uint16_t within) const;  // periods of the cycle, summed over these twelfths
  };
  static Lesson lessonOf(const SchedAidUnit&, TermType, int period);
  SchedAidCandidate candidateAt(TermType, int period, const CoRequests&, int loadLimit) const;

  SchedAidUnit unit_;
  std::vector<Lesson> placed_;
};
}  // namespace scheduling
