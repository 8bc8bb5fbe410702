#pragma once
// Window: Course > Edit Course Data: one course at a time, with its sections. Save stores all courses.

void EditCourseDataCommand();
