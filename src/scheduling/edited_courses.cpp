#include "scheduling/edited_courses.h"

#include "platform/progress.h"
#include "session/course_table.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "sql/lock_for_editing.h"
#include "sql/save_lock.h"

namespace scheduling {
EditedCourses::~EditedCourses() {
  ReleaseRows();
  if (!stored_.empty()) allCourses = std::move(stored_);
}

bool EditedCourses::open() { return openOrRead() && (held_ || !MayChange(Right::Schedules)); }

bool EditedCourses::openOrRead(WhenHeld whenHeld) {
  constexpr const char* what = "Course Data";
  held_ =
      MayChange(Right::Schedules) && LockForEditing({{names::Courses, what}, {names::CourseSections, what}}, whenHeld);
  if (!LoadCourseData()) return false;
  stored_ = allCourses;
  return true;
}

bool EditedCourses::save(Unit unit, const std::function<bool()>& withThem) {
  const WaitCursor wait;
  if (!RowsStillLocked() && !lockAgain(unit)) return false;
  if ((withThem && !withThem()) || !WriteCourseData()) {
    ReleaseRows();  // with what has been written of it: the next save locks the courses again
    return false;
  }
  if (!UnlockCourseData(true)) return false;
  stored_ = allCourses;
  return true;
}

// The connection was lost, and the lock with it. The table is written whole, so others may have changes to lose.
bool EditedCourses::lockAgain(Unit unit) {
  ReleaseRows();
  if (!LockCourseData()) return false;
  std::vector<NewCoursesStruct> edited = allCourses;
  const bool isRead = LoadCourseData(), isSame = isRead && allCourses == stored_;
  if (!isRead || (!isSame && unit == Unit::Table && !AskToReplaceOthersChanges("the course data"))) {
    allCourses = std::move(edited);
    ReleaseRows();
    return false;
  }
  if (isSame || unit == Unit::Table) {
    allCourses = std::move(edited);
    return true;
  }
  const std::vector<NewCoursesStruct> latest = allCourses;
  const auto join = [&](Overlap& both) {
    std::vector<NewCoursesStruct> joined = latest;
    for (std::size_t n = 0; n < joined.size(); ++n) joined[n] = JoinValue(latest[n], stored_[n], edited[n], both);
    return joined;
  };
  allCourses = JoinOrAsk(join, "the course data");
  stored_ = latest;
  return true;
}
}  // namespace scheduling
