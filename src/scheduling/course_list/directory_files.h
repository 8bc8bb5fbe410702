#pragma once
// Window: the courses and sections for other programs: CourseDir.txt, SectionList.txt and TeachersAndSections.txt. Asks
// where to save each of the three.
#include "scheduling/course_list/course_values.h"

// All courses by name, in the short form. False: canceled, or the user knows why not.
bool ExportsMenu_CourseDirectory();

namespace scheduling {
void ExportCourseDirectory(const std::vector<DirectoryRow>& courses);  // with the open state's columns
}
