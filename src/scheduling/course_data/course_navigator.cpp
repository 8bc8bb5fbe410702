#include "scheduling/course_data/course_navigator.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "session/course_table.h"
#include "session/preferences.h"

namespace scheduling {
namespace {
struct {
  int course = 0;
  CourseOrder order = CourseOrder::Number;
} shownLast;

std::string nameOf(int course) { return Str_UpperCopy(allCourses[course].StoredName); }

std::vector<int> namedCourses() {  // in the order of their names
  std::vector<int> named = BuildCourseSortIndex(CourseOrder::StoredName);
  std::erase_if(named, [](int course) { return Str_Trim(allCourses[course].StoredName).empty(); });
  return named;
}

CourseOrder preferredOrder() { return Preferences.CourseSort == 1 ? CourseOrder::StoredName : CourseOrder::Number; }
}  // namespace

CourseNavigator::CourseNavigator(NavigatorSteps steps, ItemId find, ItemId scroll)
    : Navigator({.count = [] { return CourseCount - 1; },
                 .leave = std::move(steps.leave),
                 .preview = [this, preview = std::move(steps.preview)](int to) { preview(courses_[to - 1]); },
                 .show =
                     [this, show = std::move(steps.show)](int to) {
                       const int course = courses_[to - 1];
                       Follow(course);  // the one that was left may have another name now
                       return show(course);
                     },
                 .key = [this](int place) { return nameOf(courses_[place - 1]); },
                 .numbered = [this](int number) { return PositionOfNumber(number); },
                 .byName = [this] { return PositionsByName(); }},
                place_, find, scroll),
      courses_(BuildCourseSortIndex(preferredOrder())),
      findItem_(find) {}

Navigator::Did CourseNavigator::Begin() {
  if (shownLast.course != 0 && shownLast.order == preferredOrder()) return Go(PositionOf(shownLast.course));
  DlgItem_SetText(findItem_, "A");
  const std::vector<int> named = namedCourses();
  const auto nameAt = [&](int n) { return nameOf(named[n]); };
  return Go(named.empty() ? 1 : PositionOf(named[Name_Nearest(static_cast<int>(named.size()), nameAt, "A")]));
}

void CourseNavigator::Follow(int course) {
  shownLast = {course, preferredOrder()};
  courses_ = BuildCourseSortIndex(shownLast.order);
  place_ = PositionOf(course);
  Navigator::Follow();
}

int CourseNavigator::PositionOf(int course) const {
  return static_cast<int>(std::ranges::find(courses_, course) - courses_.begin()) + 1;
}

int CourseNavigator::PositionOfNumber(int typed) const {
  return typed > 0 && typed < CourseCount ? PositionOf(typed) : 0;
}

std::vector<int> CourseNavigator::PositionsByName() const {
  std::vector<int> places = namedCourses();
  std::ranges::transform(places, places.begin(), [this](int course) { return PositionOf(course); });
  return places;
}
}  // namespace scheduling
