#pragma once
// Window: Edit Student Activities: one student at a time, with the activities of all school years.

void EditStudentActivities();
