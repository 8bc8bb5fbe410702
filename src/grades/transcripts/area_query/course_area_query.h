#pragma once
// Window: "Course Area Query": the high school's students who have, or are about to have, so many credits in one area.

void CourseAreaQueryCommand();
