#pragma once
// Window: what the catalog files contain. First load the course table and the teachers; for students also grade values.
#include "scheduling/section_tally.h"
#include "state/minnesota/xml_submission.h"
#include "students/runs/student_run.h"

namespace minnesota {
struct McccFileOptions {
  std::int16_t AcademicYear = 0, Calendar = 0;  // for courses that have none of their own
  bool FixedPeriod = true;
  bool operator==(const McccFileOptions&) const = default;
};

// Only courses with a state course code are reported. The first two files have only what has students.
XmlFile mcccCourseFile(const SectionTally&);
XmlFile mcccStaffFile(const SectionTally&, const McccFileOptions&, IssueList&);
XmlFile mcccStudentFile(const StudentRun&, const McccFileOptions&, IssueList&);  // needs Rows::Schedules
}  // namespace minnesota
