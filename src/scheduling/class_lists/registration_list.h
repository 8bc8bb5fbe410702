#pragma once
// Window: for each chosen course, the students who have asked for it, with a section or without.

void CourseRegistrationCommand();
