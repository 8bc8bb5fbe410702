#pragma once
// Which grades a section has: for its parts, its term, an exam, and the whole year.
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "session/terms.h"
#include "sql/tables/Sql_Courses.h"
#include "sql/tables/Sql_ScheduleGrades.h"

enum class GradeColumn : std::int16_t { SubTerm1, SubTerm2, SubTerm3 = 4, Exam, Term, Year };
std::uint8_t& gradeIn(GradeSet&, GradeColumn);
std::uint8_t gradeIn(const GradeSet&, GradeColumn);

// The grading periods within a semester or trimester, as the course divides it. Other terms have none. Their grades are
// in SubTerm1, SubTerm2 and SubTerm3.
std::span<const TermType> subTermsOf(TermType section, const NewCoursesStruct&);
GradeColumn subTermColumn(std::size_t n);  // n counts from 0

// A year-long course has one section per term. The last of them may have a grade for the year.
bool isYearLong(TermType section, const NewCoursesStruct&);
bool endsTheYear(TermType section);  // Sem 2 and Tri 3
bool hasYearGrade(TermType section, const NewCoursesStruct&);

// Others may change a section's term while its grades are typed. None: the courses can't be read, and the user has been
// told.
std::optional<std::vector<NewCoursesStruct>> ReadLatestCourses();
// True: the section's grade columns differ from those in `allCourses`.
bool GradesHaveMoved(const std::vector<NewCoursesStruct>& latest, int course, int section);

struct HeadedColumn {
  GradeColumn column;
  int heading;  // its name's index in TermNames
  bool operator==(const HeadedColumn&) const = default;
};
// For a section of this term. A section without a term, or for the whole year, has no grades.
std::vector<HeadedColumn> GradeColumnsForTermType(TermType section, const NewCoursesStruct&);   // that hold grades
std::vector<HeadedColumn> GradeColumnsForCourse(TermType section, const NewCoursesStruct&);     // that are typed
std::vector<HeadedColumn> GradeColumnsForClassList(TermType section, const NewCoursesStruct&);  // next to each student
