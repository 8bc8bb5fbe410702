#pragma once
// The slots of a student's schedule: what one contains, the order in which they are shown, and what may be requested.
#include <cstdint>
#include <optional>
#include <vector>

#include "session/course_table.h"

constexpr int SectionsOfACourse = 60, SlotsOfASchedule = 60;
constexpr std::uint8_t NoPeriod = 255;           // of a section
constexpr std::uint8_t LockedIntoSection = 'c';  // of a slot; other locks are the term to which a request is locked

ScheduleLine ScheduleLineOf(const ScheduleSlot&);                 // term and period only if the section is active
std::vector<int> SlotsInScheduleOrder(const StuSchedGradesRec&);  // all of them, from 0; the empty ones last
ScheduleSlot* FirstEmptySlot(StuSchedGradesRec&);                 // null: the schedule is full
bool HasCourse(const StuSchedGradesRec&, int course);
std::vector<ScheduleSlot> FilledSlots(const StuSchedGradesRec&);  // by course, as one student's schedule is loaded
inline bool HasGrades(const ScheduleSlot& slot) { return slot.first != GradeSet{} || slot.midterm != GradeSet{}; }

std::vector<int> CoursesOfferedTo(int grade);  // as Courses To Add has marked them, in the order that the user prefers

// Which part of the year the scheduling commands leave alone.
enum class ScheduleLock : std::int16_t { None, Year, Semester1, Trimester1, Trimesters1And2 };
std::optional<ScheduleLock> IsScheduleLocked();  // none: the user has been told
