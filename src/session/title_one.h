#pragma once
#include "session/session.h"
#include "sql/tables/Sql_Students.h"

// What a student takes part in. A building may decide it for a whole grade.
struct TitleOneFlags {
  bool schoolWide = false, reading = false, math = false;
  bool operator==(const TitleOneFlags&) const = default;
};
TitleOneFlags Stu_StateReportingFlags(const StudentSummaryRecord&, const GeneralStudentRow&, int state = StateSelector);
bool IsTitleOneSettled(const StudentSummaryRecord&);  // in Minnesota; true: nothing can be chosen for the student
