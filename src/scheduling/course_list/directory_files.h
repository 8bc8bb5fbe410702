#pragma once
// Window: the courses and sections for other programs: CourseDir.txt, SectionList.txt and TeachersAndSections.txt.
// The user is asked for each of the three.
#include "scheduling/course_list/course_values.h"

// All courses by name, in the short form. False: cancelled, or the user knows why not.
bool ExportsMenu_CourseDirectory();

namespace scheduling {
void ExportCourseDirectory(const std::vector<DirectoryRow>& courses);  // with what the state asks of a course
}
