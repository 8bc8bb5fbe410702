#pragma once
// Which grades a section has: of its parts, of its term, an exam, and one for the whole year.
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

// The grading periods inside a semester or trimester, as the course divides it; others have none. Their grades stand in
// SubTerm1, SubTerm2 and SubTerm3.
std::span<const TermType> subTermsOf(TermType section, const NewCoursesStruct&);
GradeColumn subTermColumn(std::size_t n);  // from 0

// A course that runs all year lies in sections of one term each, of which the last may carry a grade for the year.
bool isYearLong(TermType section, const NewCoursesStruct&);
bool endsTheYear(TermType section);  // Sem 2 and Tri 3
bool hasYearGrade(TermType section, const NewCoursesStruct&);

// Others may give a section another term while its grades are typed. None: the courses can't be read, and the user
// knows.
std::optional<std::vector<NewCoursesStruct>> ReadLatestCourses();
// A grade stands elsewhere, or nowhere, than `allCourses` says.
bool GradesHaveMoved(const std::vector<NewCoursesStruct>& latest, int course, int section);

struct HeadedColumn {
  GradeColumn column;
  int heading;  // its name in TermNames
  bool operator==(const HeadedColumn&) const = default;
};
// By term of the section. A section without a term, or for the whole year, has no grades.
std::vector<HeadedColumn> GradeColumnsForTermType(TermType section, const NewCoursesStruct&);   // that hold grades
std::vector<HeadedColumn> GradeColumnsForCourse(TermType section, const NewCoursesStruct&);     // that are typed
std::vector<HeadedColumn> GradeColumnsForClassList(TermType section, const NewCoursesStruct&);  // beside each student
