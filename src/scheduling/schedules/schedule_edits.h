#pragma once
// What Edit Schedules and Grades offers for a slot of a schedule, and what a choice or a typed value does to it.
#include <optional>
#include <string>
#include <string_view>

#include "grades/vocabulary/grade_columns.h"
#include "scheduling/section_tally.h"

namespace scheduling {
enum class Marks { Final, Midterm };

struct GradeHeading {
  const char* title;
  TermType term;  // none: the exam
};
extern const std::array<GradeHeading, 17> GradeHeaderColumns;
// Which of the slot's grades is typed under that heading, if any.
std::optional<GradeColumn> GradeUnder(const GradeHeading&, const ScheduleSlot&, Marks);
std::optional<int> FindMarkCodeIndex(std::string typed);  // a grade's number; "b" is "B" where no grade is called "b"

std::string WhyNoGradeIsTaken();  // what a new building still needs for grades, and where to enter it; or ""

struct SlotChoice {
  std::string text;
  int value;  // a section or a lock; the first choice, 0, is none
};
// Term, period, students if there is a tally, days, teacher and room.
std::string SectionText(int course, int section, const std::optional<SectionTally>&);
std::vector<SlotChoice> SectionChoices(const ScheduleSlot&, const std::optional<SectionTally>&);
std::vector<SlotChoice> LockChoices(const ScheduleSlot&);
void ApplySectionChoice(ScheduleSlot&, int section);
void SetSlotCourse(ScheduleSlot&, int course);  // grades stay, in case the old number was mistyped; 0 clears the slot
// Whether the first slot's grades would move to another course, or to the headings of another term.
bool GradesMoveWith(const ScheduleSlot&, const ScheduleSlot& changed);
ScheduleSlot SlotForSection(int course, int section);

// The last of these slots in each part of the year, except the last of all.
std::vector<int> SlotsEndingTermGroups(const StuSchedGradesRec&, const std::vector<int>& slotsInOrder);
}  // namespace scheduling
