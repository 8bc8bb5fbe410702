#pragma once
// Window: which courses to take out of all schedules, or to put into those of a grade or of an advisor's students.
void BulkLoadCoursesCommand();
void DropCoursesCommand();
