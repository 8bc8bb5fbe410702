#include <gmock/gmock.h>

#include "scheduling/engine/made_school.h"
#include "scheduling/engine/plain_search.h"
#include "scheduling/schedule_rows.h"

namespace {
using namespace scheduling;

// Some courses twice, some already in a section, some locked.
StuSchedGradesRec oddRequests(MadeSchool& school, int courses) {
  StuSchedGradesRec schedule;
  for (int n = 0, count = 3 + school.below(3); n < count; ++n) {
    ScheduleSlot& slot = schedule.slots[n];
    slot.course = n > 0 && school.below(4) == 0 ? schedule.slots[n - 1].course : 1 + school.below(courses);
    const int section = 1 + school.below(CountSectionsInUse(slot.course)), kind = school.below(12);
    if (kind < 3) slot.section = section;
    if (kind == 0) slot.sectionLock = LockedIntoSection;
    if (kind == 3) slot.sectionLock = GetSectionTermCode(slot.course, section);
  }
  return schedule;
}

void expectNowhereTwice(const StudentRequests& student, const Placed& placed, const SectionMasks& masks) {
  std::vector<const Choice*> seats;
  for (const ScheduleSlot& slot : rewriteSchedule(student, placed.placement).slots)
    if (const Choice* seat = masks.find(slot.course, slot.section)) seats.push_back(seat);
  for (std::size_t n = 0; n < student.requests.size(); ++n)
    if (const Choice* given = placed.placement[n]; given && !student.requests[n].lockedSection)
      EXPECT_EQ(std::ranges::count_if(seats, [&](const Choice* seat) { return seat->cells.meets(given->cells); }), 1);
}

TEST(ScheduleSearch, GivesTheAnswerOfThePlainSearch) {
  constexpr int courses = 14;
  int whole = 0, partial = 0, full = 0, prerequisites = 0;
  for (unsigned seed = 0; seed < 40; ++seed) {
    MadeSchool school({.courses = courses, .mostSections = 5, .periods = 4, .withTrimesters = seed % 3 == 0}, seed);
    for (int course = 1; course <= courses; ++course)
      for (CourseSectionRec& section : allCourses[course].Sections) section.Capacity = school.below(5);
    SectionMasks masks(seed % 2 ? EntireYear : static_cast<TimeFrame>(Semester2Only + seed / 2 % 3));
    for (int seats = 0; seats < 90; ++seats) masks.takeSeat(1 + school.below(courses), 1 + school.below(6));
    for (int n = 0; n < 40; ++n) {
      StudentRequests student = buildRequests(oddRequests(school, courses), masks);
      school.shuffleChoices(student);
      for (Request& request : student.requests)
        if (request.course % 4 == 0) request.after = {{request.course - 1, request.course - 2}, {request.course + 1}};
      const RunRules rules{n % 2 == 0, n % 3 != 0, n % 5 != 0};
      const Ties ties = n % 4 < 2 ? Ties::Ascending : Ties::Descending;
      Patience patience;
      const Placed placed = place(student, masks, rules, ties, patience);
      ASSERT_EQ(placed, PlainSearch(masks, rules).place(student, ties)) << "school " << seed << ", student " << n;
      expectNowhereTwice(student, placed, masks);
      const auto dropped = std::ranges::count(placed.placement, nullptr);
      whole += dropped == 0;
      partial += dropped > 0 && dropped < std::ssize(placed.placement);
      full += placed.fullCourse != 0;
      prerequisites += placed.prerequisiteCourse != 0;
    }
  }
  EXPECT_GT(std::min({whole, partial, full, prerequisites}), 20) << "the schools no longer show every outcome";
}

TEST(ScheduleSearch, FullDaysWithManySectionsTakeFewStepsAndEndWhenPatienceDoes) {
  MadeSchool school({.courses = 60, .mostSections = 12, .periods = 8}, 1);
  const SectionMasks masks(EntireYear);
  int timedOut = 0;
  for (int n = 0; n < 6; ++n) {
    const StudentRequests student = buildRequests(school.fullDays(), masks);
    Patience some([asked = 0]() mutable { return ++asked < 200; }), none([] { return false; });
    EXPECT_FALSE(place(student, masks, {}, Ties::Ascending, some).timedOut);
    const Placed hurried = place(student, masks, {}, Ties::Ascending, none);
    timedOut += hurried.timedOut;
    if (hurried.timedOut) EXPECT_THAT(hurried.placement, testing::Each(nullptr));
  }
  EXPECT_GT(timedOut, 0);
}

TEST(ScheduleSearch, SectionsMeetWhenTermPeriodAndDayDo) {
  struct Time {
    TermType term;
    int period, days = 0b11, block = 0;
  };
  const struct {
    Time one, other;
    bool meet;
  } cases[] = {{{Term::Sem1, 1}, {Term::Sem2, 1}, false},
               {{Term::Qtr2, 1}, {Term::Tri2, 1}, true},
               {{Term::Sem1, 3, 0b11, 1}, {Term::Sem1, 4}, true},
               {{Term::Sem1, 3, 0b11, 9}, {Term::Sem1, 4}, false},
               {{Term::Sem1, 9, 0b11, 8}, {Term::Sem1, 9}, true},
               {{Term::Sem1, 0, 0b01}, {Term::Sem1, 0, 0b10}, false},
               {{Term::Sem1, 1, 0b100}, {Term::Sem1, 1, 0b111}, false},  // the cycle has two days
               {{Term::Year, 1}, {Term::Sem1, 1}, false}};
  for (const auto& [one, other, meet] : cases) {
    const MadeSchool school({.courses = 0, .periods = 9}, 0);
    for (int course = 1; const Time& time : {one, other}) {
      allCourses[course].BlockLength = time.block;
      allCourses[course++].Sections[0] = {true, 1, std::uint8_t(time.term), std::uint8_t(time.period),
                                          std::uint16_t(time.days)};
    }
    const SectionMasks masks(EntireYear);
    EXPECT_EQ(masks.find(1, 1)->cells.meets(masks.find(2, 1)->cells), meet) << one.term << " " << one.period;
  }
}
}  // namespace
