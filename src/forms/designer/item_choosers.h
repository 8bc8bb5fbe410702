#pragma once
// Window: the dialogs in which users say what an item of a report card shows. False: canceled, nothing changed.
#include <string_view>

#include "forms/form_items.h"

namespace forms {
enum class SBAsk {
  Name,            // only the benchmark or standard
  ResultInCourse,  // also term and style; the instance is the course of a table's row
  Result           // also the instance
};
// Asks for a benchmark or, if the reference says so, a standard. An empty reference starts with the first of each.
bool PickSBReference(const SBDefinitions&, SBItemReference&, SBAsk);

enum class WholeYear { Offered, NotOffered };
bool PickAttendanceCriteria(AttendanceCriteria&, WholeYear);

enum class GradeTerm { Asked, NotAsked };
bool PickCourses(CourseSelection&, GradeTerm, std::string_view title);
}  // namespace forms
