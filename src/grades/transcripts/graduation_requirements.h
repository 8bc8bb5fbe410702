#pragma once
// The credits that a class needs to graduate: in all, in each subject area, and from each group of courses. They apply
// to the whole district. Credits are in thousandths.
#include <optional>
#include <string>

#include "grades/transcripts/course_groups.h"
#include "sql/errors.h"

struct SubjectArea {
  FixedText<3> id;  // letter case matters
  FixedText<35> name;
  int credits = 0;
  CourseGroups groups = {CourseGroup()};  // at least one
  bool operator==(const SubjectArea&) const = default;
};
struct GraduationRequirements {
  int gradYear = 0, gradCredits = 0;
  std::vector<SubjectArea> areas;
  bool operator==(const GraduationRequirements&) const = default;
};

int GraduationYearOfGrade(int grade);
constexpr int GraduationYearsOffered = 6;        // starting with the seniors'
std::vector<std::string> GraduationYearTexts();  // for these

// As stored: a tab-separated line for each group.
std::string GradCredReqText(const GraduationRequirements&);
std::optional<GraduationRequirements> ParseGradCredReqText(int gradYear, std::string_view);  // none: a line is short

// These tell the user when they fail. A year that has never been saved has no areas.
std::optional<GraduationRequirements> LoadGradCredReqs(int gradYear);
bool SaveGradCredReqs(const GraduationRequirements&);  // creates that year's table if there is none

Rc SqlLockGradCredReqs(SqlErrorList&, int gradYear);  // until the transaction ends
