#pragma once
// Window: picks courses to drop from all schedules, or to add to those of a grade or of an advisor's students.
void BulkLoadCoursesCommand();
void DropCoursesCommand();
