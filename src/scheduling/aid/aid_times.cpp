#include "scheduling/aid/aid_times.h"

#include <algorithm>
#include <bit>

#include "session/admin_info.h"

namespace scheduling {
namespace {
unsigned daysOf(const CourseSectionRec& section) { return section.DaysMet & ((1U << CycleDayCount) - 1); }
}  // namespace

bool AidTimes::Lesson::meets(const Lesson& other) const {
  return twelfths & other.twelfths && daysOf(*section) & daysOf(*other.section) && firstPeriod <= other.lastPeriod &&
         other.firstPeriod <= lastPeriod;
}

int AidTimes::Lesson::load(std::uint16_t within) const {
  return std::popcount<unsigned>(twelfths & within) * (lastPeriod - firstPeriod + 1) * std::popcount(daysOf(*section));
}

AidTimes::Lesson AidTimes::lessonOf(const SchedAidUnit& unit, TermType term, int period) {
  const int last = std::min<int>(period + allCourses[unit.course].BlockLength, LastPeriodNumber);
  return {unit.course, unit.alike, SectionInUse(unit.course, unit.section), TermMask(term), period, last};
}

AidTimes::AidTimes(const SchedAidUnit& unit, std::span<const SchedAidUnit> placed) : unit_(unit) {
  for (const SchedAidUnit& earlier : placed) {
    const CourseSectionRec& section = *SectionInUse(earlier.course, earlier.section);
    placed_.push_back(lessonOf(earlier, section.TermCode, section.Period));
  }
}

SchedAidCandidate AidTimes::candidateAt(TermType term, int period, const CoRequests& requests, int loadLimit) const {
  SchedAidCandidate candidate{term, period};
  const Lesson lesson = lessonOf(unit_, term, period);
  const CourseSectionRec& own = *lesson.section;
  int load = lesson.load(lesson.twelfths);
  for (const Lesson& other : placed_) {
    if (other.section->Teacher == own.Teacher) load += other.load(lesson.twelfths);
    if (other.meets(lesson)) {
      candidate.teacherConflict |= own.Teacher > 0 && own.Teacher == other.section->Teacher;
      candidate.roomConflict |= own.Room > 0 && own.Room == other.section->Room;
    }
    if (!(other.twelfths & lesson.twelfths) || period < other.firstPeriod || period > other.lastPeriod) continue;
    const int students = requests.together(unit_.course, other.course) * 100 / other.alike / unit_.alike;
    candidate.score +=
        own.DaysMet & other.section->DaysMet ? students : -students;  // on other days it fills their gaps
  }
  candidate.overLoad = loadLimit > 0 && load > loadLimit * CycleDayCount * std::popcount(lesson.twelfths);
  return candidate;
}

std::vector<SchedAidCandidate> AidTimes::candidates(const CoRequests& requests, TimeFrame frame, int loadLimit) const {
  const auto [course, section] = std::pair(unit_.course, unit_.section);
  const std::vector<TermType> terms =
      eligibleTermsIn(IsYearLongCourse(allCourses[course]) ? EntireYear : frame, course, section);
  std::vector<SchedAidCandidate> found;
  for (const TermType term : terms)
    for (int period = 0; period <= LastPeriodNumber; ++period)
      if (GetSectionEligiblePeriods(course, section) >> period & 1)
        found.push_back(candidateAt(term, period, requests, loadLimit));
  std::ranges::stable_sort(found, {}, &SchedAidCandidate::score);
  return found;
}

std::set<int> AidTimes::busy(std::uint8_t CourseSectionRec::*who, const SchedAidCandidate& time) const {
  const Lesson lesson = lessonOf(unit_, time.term, time.period);
  std::set<int> numbers;
  for (const Lesson& other : placed_)
    if (other.meets(lesson)) numbers.insert(other.section->*who);
  return numbers;
}

int AidTimes::daysTaught(int twelfth, int period) const {
  const int teacher = SectionInUse(unit_.course, unit_.section)->Teacher;
  int days = 0;
  for (const Lesson& lesson : placed_)
    if (lesson.section->Teacher == teacher && lesson.twelfths & 0x8000 >> twelfth && period >= lesson.firstPeriod &&
        period <= lesson.lastPeriod)
      days += std::popcount(daysOf(*lesson.section));
  return days;
}
}  // namespace scheduling
