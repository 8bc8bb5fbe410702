#pragma once
// What Edit Course Data does to its copy of a course.
#include <string>

#include "session/course_table.h"

namespace scheduling {
NewCoursesStruct LoadCourseEditRec(int course);  // of allCourses, with what is damaged repaired
// Into allCourses. A course that would be nameless gets a name if it is in use. If it never had one, its number may be
// mistyped. The user is told.
void StoreCourseEditRec(int course, NewCoursesStruct&);
bool IsCourseNameless(int course, const NewCoursesStruct&);

int AddNewSection(NewCoursesStruct&);                           // its number; 0: all are in use
std::vector<int> SectionsInGridOrder(const NewCoursesStruct&);  // by the name of the term, then by period
std::string SectionTermName(const CourseSectionRec&);

// These answer why a value is refused; nothing: it is stored.
std::string SetSectionTerm(const NewCoursesStruct&, CourseSectionRec&, TermType);
std::string SetSectionInstitution(CourseSectionRec&, const std::string& typed);
std::string SetSectionFte(CourseSectionRec&, const std::string& typed);

void SetSectionPeriod(CourseSectionRec&, int period);
enum class Ticks { One, All };  // All: of that kind, as Alt asks for
void SetSectionDayMet(CourseSectionRec&, int day, bool on, Ticks);
void SetSectionEligibleTerm(const NewCoursesStruct&, CourseSectionRec&, int ordinal, bool on, Ticks);
void SetSectionEligiblePeriod(CourseSectionRec&, int period, bool on, Ticks);  // the only one becomes its period
}  // namespace scheduling
