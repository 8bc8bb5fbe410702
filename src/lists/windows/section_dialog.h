#pragma once
// Window: choosing course sections of the building. Load the course table and the teachers first.
#include "reports/course_sections.h"

enum class SectionsNeeded { None, AtLeastOne };
// False: canceled. The sections are unchanged, and the filters stay as the user left them.
bool CourseSectionInfoDialog(CourseSectionSelection&, SectionsNeeded);
