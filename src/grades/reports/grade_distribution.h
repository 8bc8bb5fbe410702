#pragma once
// Window: how often each grade was given, by course, by grade level and by teacher.

void RunGradeDistribution();
