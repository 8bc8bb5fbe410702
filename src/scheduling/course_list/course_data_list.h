#pragma once
// Window: the building's courses in one of five layouts.

void CourseDataListCommand();
