#pragma once
// Window: the columns of Nebraska's eight files, which the state calls templates.
#include <string>

#include "sql/tables/Sql_ProgramsFact.h"
#include "state/student_columns.h"

namespace nssrs {
using namespace states;

struct Snapshot : Student {
  Seconds1904 date = 0;  // as of which the student is reported
};
struct EnrollmentChange : Student {
  Seconds1904 date;
  std::string code;
};
struct AttendanceSummary : Student {
  Seconds1904 firstDate, lastDate;
  double present, absent;  // days
};
struct GradedSection {  // the same for every student
  std::string teacher, sced, number, dualCredit, institution;
};
struct CourseGrade : Student {
  const GradedSection& section;
  std::string letter;
  int half;  // of the year
};
struct ProgramFact : Student {
  ProgramFactRecord fact;
};

extern const FileLayout<Snapshot> studentTemplate, specialEducationTemplate, titleOneTemplate;
extern const FileLayout<EnrollmentChange> enrollmentTemplate;
extern const FileLayout<AttendanceSummary> attendanceTemplate;  // with a tab after each column
extern const FileLayout<CourseGrade> gradesTemplate;
extern const FileLayout<ProgramFact> programFactsTemplate;
}  // namespace nssrs
