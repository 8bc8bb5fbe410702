#pragma once
// Window: the students of each course by sex, race, special education and lunch status, on paper or as a file.

void CourseDisaggregationCommand();
