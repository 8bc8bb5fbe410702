#include "scheduling/course_draft.h"

#include "scheduling/course_columns.h"

namespace scheduling {
namespace {
using Courses = std::vector<NewCoursesStruct>;

std::optional<Courses> read(bool) { return LoadCourseData() ? std::optional(allCourses) : std::nullopt; }

Courses join(const Courses& latest, const Courses& stored, const Courses& now, Overlap& both) {
  Courses joined = latest;
  for (std::size_t n = 0; n < joined.size(); ++n)
    joined[n] = JoinNamed(CourseInText(static_cast<int>(n)), both,
                          [&](Overlap& here) { return JoinValue(latest[n], stored[n], now[n], here); });
  return joined;
}
}  // namespace

CourseDraft::Kind CourseTable(std::function<bool()> withThem) {
  const auto write = [=](const Courses& now, const Courses&) {
    allCourses = now;
    return withThem() && WriteCourseData();
  };
  return {.what = "the courses",
          .right = Right::Schedules,
          .tables = {&names::Courses, &names::CourseSections},
          .read = read,
          .write = write,
          .join = join};
}
}  // namespace scheduling
