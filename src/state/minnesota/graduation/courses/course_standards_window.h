#pragma once
// Window: Courses And Standards: for each content standard, the courses through which students complete it.

void CoursesStandardsWin_Open();
