#pragma once
// Window: what the Grade Report and the Grade Distribution share: the choice of grade levels and terms, and the grades
// given in them.
#include <vector>

#include "platform/fields.h"
#include "platform/lists.h"
#include "session/student_index.h"
#include "session/terms.h"
#include "students/runs/student_run.h"

namespace grades {
struct GradesAndTerms : GradeRange {
  std::vector<int> terms = {};  // rows of the list "Grades for:"
  bool operator==(const GradesAndTerms&) const = default;
};

class GradesAndTermsItems {  // the fields 1101 and 1102, and a list of terms
 public:
  GradesAndTermsItems(ItemId termList, GradesAndTerms&);
  bool Accept(ItemId hit);  // false: a grade level was refused; ignore the hit

 private:
  GradesAndTerms& range_;
  Fields<GradesAndTerms> fields_;
  CellList terms_;
};

struct GivenGrade {
  const StudentSummaryRecord* student;
  int course, section, grade;
};
using WhichSet = GradeSet ScheduleSlot::*;
// The grades of ranked students, by grade level, name and course. Includes grades that are still missing.
std::vector<GivenGrade> givenGrades(const StudentRun&, const GradesAndTerms&, WhichSet);
}  // namespace grades
