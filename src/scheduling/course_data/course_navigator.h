#pragma once
// Window: stepping through all course numbers, in the order that the user prefers.
#include "students/windows/navigator.h"

namespace scheduling {
// preview and show get course numbers. Begins with the course shown last, or at the letter A.
class CourseNavigator : public Navigator {
 public:
  CourseNavigator(NavigatorSteps, ItemId find, ItemId scroll);
  Did Begin();
  void Follow(int course);  // puts the courses in order again, and stays on this one

 private:
  int PositionOf(int course) const;
  int PositionOfNumber(int typed) const;
  std::vector<int> PositionsByName() const;

  std::vector<int> courses_;
  int place_ = 1;
  ItemId findItem_;
};
}  // namespace scheduling
