#pragma once
// The course table while a window changes it in allCourses. Nobody else can change courses meanwhile.
#include <functional>
#include <vector>

#include "sql/lock_for_editing.h"
#include "sql/tables/Sql_Courses.h"

namespace scheduling {
// Whatever fails, the user has been told.
class EditedCourses {
 public:
  EditedCourses() = default;
  ~EditedCourses();  // ends the lock; allCourses is what is stored
  EditedCourses(const EditedCourses&) = delete;
  EditedCourses& operator=(const EditedCourses&) = delete;

  bool open();  // locks them, for a user who may change schedules, and reads them
  // Where another user has them, they are only read.
  bool openOrRead(WhenHeld = WhenHeld::Ask);
  bool held() const { return held_; }
  // Ends the lock: open again to go on. `withThem` writes what belongs to the changes, and is stored with them. False:
  // nothing is stored, and the changes are still there.
  bool save(const std::function<bool()>& withThem = {}) { return save(Unit::Course, withThem); }
  bool saveWhole() { return save(Unit::Table); }  // a plan in which each section depends on the others

 private:
  enum class Unit { Course, Table };  // of which two desks' changes are joined
  bool save(Unit, const std::function<bool()>& withThem = {});
  bool lockAgain(Unit);

  std::vector<NewCoursesStruct> stored_;
  bool held_ = false;
};
}  // namespace scheduling
