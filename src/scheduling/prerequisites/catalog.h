#pragma once
// Window: all prerequisites of the school year, course by course.

void RunPrerequisitesCatalog();
