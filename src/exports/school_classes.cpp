#include "exports/school_classes.h"

#include "session/admin_info.h"
#include "session/course_table.h"

namespace exports {
std::vector<int> namedCourses() {
  std::vector<int> courses;
  for (int course = 1; course < CourseCount; ++course)
    if (Str_TrimTrailing(allCourses[course].CourseName).size() > 1) courses.push_back(course);
  return courses;
}

std::vector<SchoolClass> activeClasses() {
  std::vector<SchoolClass> classes;
  for (const int course : namedCourses())
    for (const int section : ListActiveSectionsSorted(course)) classes.push_back({course, section});
  return classes;
}

std::vector<SchoolClass> classesOf(const StuSchedGradesRec& schedule) {
  std::vector<SchoolClass> classes;
  for (const ScheduleSlot& slot : schedule.slots)
    if (IsCourseNumber(slot.course) && slot.section) classes.push_back({slot.course, slot.section});
  return classes;
}

std::vector<int> namedTeachers() {
  std::vector<int> teachers;
  for (int teacher = 1; teacher < std::ssize(CurrentAdminInfo->TeacherNames); ++teacher)
    if (CurrentAdminInfo->TeacherNames[teacher].view() > "  ") teachers.push_back(teacher);
  return teachers;
}

int teacherOf(SchoolClass schoolClass) {
  const int teacher = GetSectionTeacher(schoolClass.course, schoolClass.section).value_or(0);
  return teacher < std::ssize(CurrentAdminInfo->TeacherNames) ? teacher : 0;
}
}  // namespace exports
