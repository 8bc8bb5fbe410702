#include "scheduling/prerequisites/requirement_rows.h"

#include <algorithm>

namespace scheduling {
CourseRequirements::CourseRequirements(const PrerequisiteSet& all, int course) : course_(course) {
  for (const PrerequisiteGroup& group : all)
    if (group.course == course && !group.entries.empty()) groups_.push_back(group.entries);
}

std::vector<RequirementRow> CourseRequirements::rows() const {
  std::vector<RequirementRow> rows;
  int group = 0;
  for (; group < std::ssize(groups_); ++group) {
    for (const Prerequisite& entry : groups_[group])
      rows.push_back({RequirementRow::Course, group, entry, &entry != &groups_[group].back()});
    rows.push_back({RequirementRow::And, group});
  }
  rows.push_back({RequirementRow::NewGroup, group});
  return rows;
}

void CourseRequirements::add(Prerequisite entry, int group, const TranscriptTables& tables) {
  if (group == std::ssize(groups_)) groups_.emplace_back();
  groups_[group].push_back(entry);
  std::ranges::stable_sort(groups_[group], {}, [&](const Prerequisite& each) {
    const TranscriptCourse* course = tables.course(each.year, each.course);
    return std::pair(course ? course->CourseName.view() : "", each.year);
  });
}

void CourseRequirements::remove(const RequirementRow& row) {
  std::vector<Prerequisite>& entries = groups_[row.group];
  entries.erase(std::ranges::find(entries, row.entry));
  if (entries.empty()) groups_.erase(groups_.begin() + row.group);
}

void CourseRequirements::putInto(PrerequisiteSet& all) const {
  const auto place = std::ranges::find(all, course_, &PrerequisiteGroup::course) - all.begin();
  std::erase_if(all, [&](const PrerequisiteGroup& group) { return group.course == course_; });
  for (int n = 0; n < std::ssize(groups_); ++n) all.insert(all.begin() + place + n, {course_, n + 1, groups_[n]});
}
}  // namespace scheduling
