#pragma once
// Window: choosing the courses that instances are made for, and the test that a benchmark's instance is tied to.
#include <vector>

struct TestCodeEntry;

namespace standards {

enum class Courses { One, Several };
// Course numbers, ascending; those passed in are selected at first. False: canceled. Load allCourses first.
bool SelectCourseDialog(std::vector<int>& numbers, Courses);

const TestCodeEntry* SelectStandardizedTestDialog();  // of the tests that this workstation uses; null: canceled

}  // namespace standards
