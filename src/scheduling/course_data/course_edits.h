#pragma once
// What Edit Course Data does to its copy of a course.
#include <string>

#include "session/course_table.h"

namespace scheduling {
NewCoursesStruct LoadCourseEditRec(int course);  // copies it from allCourses and repairs damaged values
// Stores it in allCourses. A nameless course gets a name if it has a long name. If it never had any, its number may be
// mistyped. The user is told.
void StoreCourseEditRec(int course, NewCoursesStruct&);
bool IsCourseNameless(int course, const NewCoursesStruct&);

int AddNewSection(NewCoursesStruct&);                           // its number; 0: all are in use
std::vector<int> SectionsInGridOrder(const NewCoursesStruct&);  // by term name, then by period
std::string SectionTermName(const CourseSectionRec&);

// These return why a value is refused; empty: it is stored.
std::string SetSectionTerm(const NewCoursesStruct&, CourseSectionRec&, TermType);
std::string SetSectionInstitution(CourseSectionRec&, const std::string& typed);
std::string SetSectionFte(CourseSectionRec&, const std::string& typed);

void SetSectionPeriod(CourseSectionRec&, int period);
enum class Ticks { One, All };  // All: every box of that kind, when Alt is held
void SetSectionDayMet(CourseSectionRec&, int day, bool on, Ticks);
void SetSectionEligibleTerm(const NewCoursesStruct&, CourseSectionRec&, int ordinal, bool on, Ticks);
void SetSectionEligiblePeriod(CourseSectionRec&, int period, bool on, Ticks);  // the only one left becomes the period
}  // namespace scheduling
