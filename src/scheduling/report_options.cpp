#include "scheduling/report_options.h"

#include <algorithm>

#include "staff/teachers_rooms.h"

namespace scheduling {
CourseSort lastCourseSort = CourseSort::Number;

std::vector<int> coursesInOrder(CourseSort sort) {
  return BuildCourseSortIndex(sort == CourseSort::Name ? CourseOrder::Name : CourseOrder::Number);
}

Field<GradeRange> fromGrade() { return Field_Number(fromGradeField, &GradeRange::fromGrade, 0, LastGrade); }
Field<GradeRange> toGrade() { return Field_Number(toGradeField, &GradeRange::toGrade, 0, LastGrade); }

std::vector<RunStudent> studentsOfGrades(const StudentRun& run, GradeRange range, StudentSort sort) {
  std::vector<RunStudent> students = members(run, range.fromGrade, range.toGrade);
  if (students.empty()) WarningBox("No students found in the selected grade range.");
  if (sort == StudentSort::Grade)
    std::ranges::stable_sort(students, {}, [](const RunStudent& student) { return student.summary->Grade; });
  return students;
}

bool loadCoursesAndTeachers() { return LoadAllTeachersAndRooms() && LoadCourseData(); }
}  // namespace scheduling
