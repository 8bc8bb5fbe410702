#pragma once
// Window: "Course Area Query": high school students who have, or are about to have, enough credits in one area.

void CourseAreaQueryCommand();
