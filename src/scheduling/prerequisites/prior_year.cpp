#include "scheduling/prerequisites/prior_year.h"

#include <algorithm>

#include "scheduling/course_columns.h"

namespace scheduling {
ImportedPrerequisites ImportPrerequisitesFromPriorYear(const PrerequisiteSet& prior, int years,
                                                       const TranscriptTables& tables) {
  const auto stillExists = [&](Prerequisite entry) { return CourseMatches(tables, entry, years); };
  ImportedPrerequisites result;
  for (const PrerequisiteGroup& group : prior) {
    const std::string name = Str_TrimTrailing(CourseNameOf(group.course));
    if (name.empty()) continue;
    if (std::ranges::none_of(group.entries, stillExists)) {
      result.leftOut.push_back(Fmt("%d %s:  cannot import courses from prior year subgroup %d, had %zu in prior year.",
                                   group.course, name.c_str(), group.number, group.entries.size()));
      ++result.groupsLeftOut;
      continue;
    }
    const int number =
        static_cast<int>(std::ranges::count(result.groups, group.course, &PrerequisiteGroup::course)) + 1;
    result.groups.push_back({group.course, number});
    for (const Prerequisite entry : group.entries) {
      if (stillExists(entry)) {
        result.groups.back().entries.push_back({entry.course, entry.year + years});
        ++result.entriesImported;
        continue;
      }
      const TranscriptCourse* course = tables.course(entry.year, entry.course);
      result.leftOut.push_back(Fmt("%d %s prior year subgroup %d:  did not import Course: %d %s from %s.", group.course,
                                   name.c_str(), group.number, entry.course,
                                   course ? course->CourseName.c_str() : "Unknown Course",
                                   TranscriptYearText(entry.year).c_str()));
      ++result.entriesLeftOut;
    }
  }
  return result;
}
}  // namespace scheduling
