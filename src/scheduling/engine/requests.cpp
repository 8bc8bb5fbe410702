#include "scheduling/engine/requests.h"

#include <algorithm>
#include <tuple>

#include "scheduling/schedule_rows.h"

namespace scheduling {
namespace {
// The term to which a slot is locked, if its course is offered then.
TermType pinnedTerm(const ScheduleSlot& slot, const SectionMasks& masks) {
  const TermType term = lockedTerm(slot);
  return masks.termsOf(slot.course) >> term & 1 ? term : Term::None;
}

bool isScheduled(const ScheduleSlot& slot, const SectionMasks& masks) {
  if (!IsCourseNumber(slot.course) || masks.offered(slot.course) == 0) return false;
  return !isBeforeTimeFrame(slot, masks.frame()) && TermInTimeFrame(masks.frame(), pinnedTerm(slot, masks));
}

Request requestFor(int course, TermType term, const SectionMasks& masks) {  // Term::None: any
  Request request{.course = course, .courseTerms = masks.termsOf(course)};
  if (term != Term::None && IsYearLongCourse(allCourses[course])) request.part = partOfTerm(course, term);
  request.offered = masks.offered(course, request.part);
  request.choices.reserve(request.offered);
  for (const Choice& choice : masks.of(course))
    if (term == Term::None ? masks.inFrame(choice) : choice.term == term) request.choices.push_back(&choice);
  return request;
}

Request singleRequest(const ScheduleSlot& slot, const SectionMasks& masks) {
  const TermType term = pinnedTerm(slot, masks);
  Request request = requestFor(slot.course, term, masks);
  request.lockedTerm = term;
  if (HasGrades(slot)) request.gradedTerm = GetSectionTermCode(slot.course, slot.section);
  const Choice* held = slot.sectionLock == LockedIntoSection ? masks.find(slot.course, slot.section) : nullptr;
  if (held) {
    request.choices = {held};
    request.lockedSection = slot.section;
  }
  return request;
}

void addParts(int course, std::span<const ScheduleSlot> slots, const SectionMasks& masks, std::vector<Request>& to) {
  const auto kept = std::ranges::find_if(
      slots, [&](const ScheduleSlot& slot) { return slot.course == course && isBeforeTimeFrame(slot, masks.frame()); });
  for (int part = 0; part < TermFamilyPeriodCount(allCourses[course].CourseTermType); ++part) {
    const TermType term = CourseTermTypeOfPeriod(course, part);
    const auto isLockedPart = [&](const ScheduleSlot& slot) {  // which is a request of its own
      return slot.course == course && pinnedTerm(slot, masks) == term;
    };
    if (!TermInTimeFrame(masks.frame(), term) || std::ranges::any_of(slots, isLockedPart)) continue;
    to.push_back(requestFor(course, term, masks));
    if (kept != slots.end()) to.back().keptPeriod = GetSectionPeriod(course, kept->section);
  }
}

struct Graded {
  ScheduleSlot slot;
  TermType term;  // in which its grades were, or will be, given; none: unknown
  bool isMatched = false;
};

// If a course runs all year, its slots without a section stand for the terms that it has no other slot for.
std::vector<Graded> oldGrades(const StudentRequests& student) {
  std::vector<Graded> slots;
  for (const auto* some : {&student.replaced, &student.staying})
    for (const ScheduleSlot& slot : *some) {
      const TermType term = GetSectionTermCode(slot.course, slot.section);
      slots.push_back({slot, term != Term::None ? term : lockedTerm(slot)});
    }
  for (Graded& old : std::span(slots).first(student.replaced.size())) {
    const int course = old.slot.course;
    const int parts =
        IsYearLongCourse(allCourses[course]) ? TermFamilyPeriodCount(allCourses[course].CourseTermType) : 0;
    for (int part = 0; part < parts && old.term == Term::None; ++part) {
      const TermType term = CourseTermTypeOfPeriod(course, part);
      if (std::ranges::none_of(slots,
                               [&](const Graded& other) { return other.slot.course == course && other.term == term; }))
        old.term = term;
    }
  }
  slots.resize(student.replaced.size());
  return slots;
}

Graded newSlot(const Request& request, const Choice* choice) {
  const ScheduleSlot slot{
      .course = static_cast<std::int16_t>(request.course),
      .section = static_cast<std::uint8_t>(choice ? choice->section : request.lockedSection),
      .sectionLock = static_cast<std::uint8_t>(request.lockedSection ? LockedIntoSection : request.lockedTerm)};
  if (choice) return {slot, choice->term};
  if (request.lockedTerm != Term::None || request.part == 0) return {slot, request.lockedTerm};
  return {slot, CourseTermTypeOfPeriod(request.course, request.part - 1)};
}

void carryGrades(std::vector<Graded>& from, std::vector<Graded>& to, bool (*fits)(TermType, TermType)) {
  for (Graded& now : to)
    for (Graded& old : from) {
      if (now.isMatched || old.isMatched || old.slot.course != now.slot.course || !fits(old.term, now.term)) continue;
      now.slot.first = old.slot.first;
      now.slot.midterm = old.slot.midterm;
      if (HasGrades(now.slot) && now.slot.section == 0 && now.slot.sectionLock == 0) now.slot.sectionLock = old.term;
      now.isMatched = old.isMatched = true;
    }
}
}  // namespace

StudentRequests buildRequests(const StuSchedGradesRec& schedule, const SectionMasks& masks) {
  const std::vector<ScheduleSlot> slots = FilledSlots(schedule);
  StudentRequests student;
  int splitCourse = 0;  // however many free slots hold it, each of its parts is asked for once
  for (const ScheduleSlot& slot : slots) {
    if (!isScheduled(slot, masks)) {
      student.staying.push_back(slot);
      continue;
    }
    student.replaced.push_back(slot);
    if (slot.sectionLock != 0 || !IsYearLongCourse(allCourses[slot.course])) {
      student.requests.push_back(singleRequest(slot, masks));
    } else if (slot.course != splitCourse) {
      addParts(slot.course, slots, masks, student.requests);
      splitCourse = slot.course;
    }
  }
  for (Request& request : student.requests)
    request.timesAsked = static_cast<int>(std::ranges::count(student.requests, request.course, &Request::course));
  return student;
}

NewSchedule rewriteSchedule(const StudentRequests& student, const Placement& placement) {
  std::vector<Graded> before = oldGrades(student), after;
  for (std::size_t n = 0; n < student.requests.size(); ++n) after.push_back(newSlot(student.requests[n], placement[n]));
  carryGrades(before, after, [](TermType old, TermType now) { return old == now; });
  carryGrades(before, after, [](TermType old, TermType now) { return old == Term::None || now == Term::None; });

  NewSchedule schedule{student.staying, {}};
  for (const Graded& old : before) {
    if (old.isMatched || !HasGrades(old.slot)) continue;
    if (old.slot.section == 0)
      schedule.slots.push_back(old.slot);  // its grades wait for a section of an earlier term
    else
      schedule.gradesRemoved.push_back(old.slot.course);
  }
  for (const Graded& now : after) schedule.slots.push_back(now.slot);
  std::ranges::stable_sort(schedule.slots, {}, &ScheduleSlot::course);
  return schedule;
}

void sortRequests(std::vector<const Request*>& requests, Ties ties) {
  const int sign = ties == Ties::Ascending ? 1 : -1;
  std::ranges::stable_sort(requests, {}, [sign](const Request* request) {
    return std::tuple(request->offered, sign * request->course, sign * request->part);
  });
}
}  // namespace scheduling
