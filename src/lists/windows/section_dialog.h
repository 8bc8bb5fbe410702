#pragma once
// Window: choosing course sections of the building. Load the course table and the teachers before.
#include "reports/course_sections.h"

enum class SectionsNeeded { None, AtLeastOne };
// False: cancelled. The sections are then as they were, the filters as the user left them.
bool CourseSectionInfoDialog(CourseSectionSelection&, SectionsNeeded);
