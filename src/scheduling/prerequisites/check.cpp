#include "scheduling/prerequisites/check.h"

#include <algorithm>
#include <set>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "scheduling/schedule_rows.h"

namespace scheduling {
namespace {
bool ScheduledCourseEarnsCredit(const ScheduleSlot& slot) {
  const std::optional<int> term = GetSectionTerm(slot.course, slot.section);
  if (!term) return false;
  const CountedColumns counted = countedColumns(Counting::Credit, Term::Qtr4, *term, allCourses[slot.course]);
  return std::ranges::all_of(std::span(counted.column).first(counted.count), [&](GradeColumn column) {
    const int grade = gradeIn(slot.first, column);
    return grade == 0 || GradeValueOf(grade).IsCredit;
  });
}

bool isOnTranscript(Prerequisite entry, const TranscriptTables& tables, std::span<const TranscriptLine> lines) {
  return std::ranges::any_of(lines, [&](const TranscriptLine& line) {
    if (line.CourseNum != entry.course || line.Year != entry.year) return false;
    const TranscriptGrade* grade = lineGrade(tables, line);
    return line.GradeNumber == 0 || (grade && grade->IsGradeInGCR);
  });
}

bool isOnSchedule(Prerequisite entry, ScheduleMeets rule, std::span<const ScheduleSlot> slots) {
  return std::ranges::any_of(slots, [&](const ScheduleSlot& slot) {
    return slot.course == entry.course && (rule == ScheduleMeets::AnyEntry ||
                                           (entry.year == OpenTranscriptYear() && ScheduledCourseEarnsCredit(slot)));
  });
}
}  // namespace

std::vector<int> coursesLackingPrerequisites(const PrerequisiteSet& groups, ScheduleMeets rule,
                                             const StuSchedGradesRec& schedule, const TranscriptTables& tables,
                                             std::span<const TranscriptLine> lines) {
  const std::vector<ScheduleSlot> slots = takenSlots(schedule);
  const auto isMet = [&](Prerequisite entry) {
    return isOnTranscript(entry, tables, lines) || isOnSchedule(entry, rule, slots);
  };
  std::set<int> lacking;
  for (const PrerequisiteGroup& group : groups)
    if (std::ranges::count(slots, group.course, &ScheduleSlot::course) > 0 &&
        std::ranges::none_of(group.entries, isMet))
      lacking.insert(group.course);
  return {lacking.begin(), lacking.end()};
}
}  // namespace scheduling
