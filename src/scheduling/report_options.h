#pragma once
// Window: what the small option dialogs of the schedule and course reports have in common.
#include "platform/ask_options.h"
#include "scheduling/schedule_rows.h"
#include "session/student_index.h"

namespace scheduling {
enum class CourseSort { Number = 1, Name };
extern CourseSort lastCourseSort;  // every course report offers the order that was chosen last
std::vector<int> coursesInOrder(CourseSort);

enum class StudentSort { Name = 1, Grade };
constexpr ItemId fromGradeField = 1101, toGradeField = 1102;
Field<GradeRange> fromGrade(), toGrade();

// Empty: the user has been told.
std::vector<RunStudent> studentsOfGrades(const StudentRun&, GradeRange, StudentSort);

bool loadCoursesAndTeachers();  // and rooms; false: the user has been told
}  // namespace scheduling
