#pragma once
// Window: Import Course Data from Prior Year. Fills Minnesota's empty fields from last year's course with the same
// number and name.
void ImportCourseDataPriorYear();
