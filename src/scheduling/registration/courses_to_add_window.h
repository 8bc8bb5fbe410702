#pragma once
// Window: Course > Courses To Add: to which grades Add Courses offers each course.

void CoursesToAddWindow();
