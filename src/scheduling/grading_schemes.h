#pragma once
// Which grades a course may require, depending on its kind of terms, and how windows and lists show them.
#include <span>
#include <string>
#include <vector>

#include "platform/basics.h"
#include "sql/tables/Sql_Courses.h"

struct GradingScheme {
  int subTerms = 0;  // grades inside each term
  bool term = false, year = false;
};
std::span<const GradingScheme> RequiredGradesPatterns(const NewCoursesStruct&);  // none without a term type
int GradingSchemeOf(const NewCoursesStruct&);                                    // its index among them; -1: not set
inline bool IsValidGradingScheme(const NewCoursesStruct& course) { return GradingSchemeOf(course) >= 0; }
void SetGradingScheme(NewCoursesStruct&, const GradingScheme&);  // the exam stays as it is

struct RequiredGrade {
  enum Kind { Hex, Quarter, Trimester, Semester, Year, Exam } kind;
  int column;          // from 0; fixed for each grade, whatever others there are
  bool carriesCredit;  // shown in bold
};
std::vector<RequiredGrade> RequiredGrades(const NewCoursesStruct&);  // from the left; not set: the first scheme's

std::string FormatRequiredGradesPattern(const NewCoursesStruct&);  // "qr qr       SM", 50 characters
inline constexpr const char* GradingSchemeNotSet = "---Not set---";
