#pragma once
// Window: choosing the courses that instances are made for, and the test that a benchmark's instance is tied to.
#include <vector>

struct TestCodeEntry;

namespace standards {

enum class Courses { One, Several };
// Course numbers, ascending; those that come in are selected at first. False: cancelled. Load allCourses first.
bool SelectCourseDialog(std::vector<int>& numbers, Courses);

const TestCodeEntry* SelectStandardizedTestDialog();  // of the tests that this workstation uses; null: cancelled

}  // namespace standards
