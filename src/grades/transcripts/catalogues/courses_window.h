#pragma once
// Window: "Transcript Courses": the courses of one year, one at a time. Those below 601 come from the course table and
// keep its values, unless Alt is held as the window opens.

void EditTranscriptCoursesCommand();
