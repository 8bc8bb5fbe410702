#pragma once
// Which courses must come before a course, in one building and school year. Every group of a course has to be met, and
// a group is met by any one of its entries. As in transcripts, the year 2018 means 2017-18.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "grades/transcripts/course_groups.h"

using Prerequisite = CourseOfYear;
struct PrerequisiteGroup {
  int course, number;
  std::vector<Prerequisite> entries;
  bool operator==(const PrerequisiteGroup&) const = default;
};
using PrerequisiteSet = std::vector<PrerequisiteGroup>;  // the groups of a course are next to each other

// These tell the user when they fail. Saving creates a missing table: make sure it exists before an AllOrNothing.
std::optional<PrerequisiteSet> LoadPrerequisites(int year = OpenTranscriptYear());
bool SavePrerequisites(const PrerequisiteSet&);  // numbers the groups of each course from 1

std::string PrerequisitesText(const PrerequisiteSet&);                    // as it is stored
std::optional<PrerequisiteSet> ParsePrerequisitesText(std::string_view);  // none: it is damaged
