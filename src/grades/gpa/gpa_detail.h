#pragma once
// What makes up a GPA and the credits: one line for each grade considered, even if it adds nothing.
#include <vector>

#include "grades/gpa/gpa.h"
#include "session/course_table.h"

struct CumDetailLine {
  ScheduleLine section;
  TermType ColumnTerm = Term::None;  // what the grade was given for
  int GradeNumber = 0;
  bool CountsInGPA = false, CountsForCredit = false;  // the course does, for this student
  bool GradeInGPA = false, GradeIsCredit = false;
  bool Incomplete = false;  // it would count, but has not been given yet
  double CourseWeight = 0, PointValue = 0;
  double EffWeight = 0, LinePoints = 0, CreditEarned = 0;  // what the line adds to the sums
};

// By course number: the lines behind gpa() with the same arguments, without the totals carried in.
std::vector<CumDetailLine> GpaDetailLines(const StuSchedGradesRec&, Counting, const GpaQuery&);
std::vector<CumDetailLine> BuildCumDetailList(const StuSchedGradesRec&, TermType asOf, int gradeLevel);  // cumulative
