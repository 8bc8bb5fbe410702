#pragma once
// Window: the dialogs in which users say what an item of a report card shows. False: cancelled, all is as before.
#include <string_view>

#include "forms/form_items.h"

namespace forms {
enum class SBAsk {
  Name,            // the benchmark or standard alone
  ResultInCourse,  // also term and style; the instance is the course of a table's row
  Result           // also the instance
};
// A benchmark or, where the reference says so, a standard. An empty reference begins with the first of everything.
bool PickSBReference(const SBDefinitions&, SBItemReference&, SBAsk);

enum class WholeYear { Offered, NotOffered };
bool PickAttendanceCriteria(AttendanceCriteria&, WholeYear);

enum class GradeTerm { Asked, NotAsked };
bool PickCourses(CourseSelection&, GradeTerm, std::string_view title);
}  // namespace forms
