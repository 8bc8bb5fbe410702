#pragma once
// Window: one student as MARSS Edit Student Data has him: read, changed and written as one.
#include <vector>

#include "session/draft.h"
#include "state/minnesota/marss_records.h"

namespace marss {
struct StudentData : StudentSummaryRecord, GeneralStudentRow {
  std::vector<MarssStatusLine> lines;
  bool operator==(const StudentData&) const = default;
};

// The first line is as the student's data and attendance make it. `attendance` gets what was read last: others post to
// it all day, which is no change of him.
Draft<StudentData>::Kind kindOf(int recordNumber, AttendanceRec& attendance);

// What the user changes in the last line holds for the student too.
void followLastLine(const MarssStatusLine& before, StudentData&);

// The first of these lines as the student's data and attendance will make it when he is read again.
MarssStatusLine firstLineReadAgain(StudentData, const AttendanceRec&, std::vector<MarssStatusLine>);

bool MarssLineCanBeFollowed(const MarssStatusLine&);
MarssStatusLine lineAfter(const MarssStatusLine&);
}  // namespace marss
