#pragma once
// Window: a student's data in MARSS Edit Student Data, read, changed and written together.
#include <vector>

#include "session/draft.h"
#include "state/minnesota/marss_records.h"

namespace marss {
struct StudentData : StudentSummaryRecord, GeneralStudentRow {
  std::vector<MarssStatusLine> lines;
  bool operator==(const StudentData&) const = default;
};

// The first line follows the student's data and attendance. `attendance` gets what was read last. Others post to it all
// day, which is not a change to the student.
Draft<StudentData>::Kind kindOf(int recordNumber, AttendanceRec& attendance);

// Copies what the user changed in the last line to the student's data.
void followLastLine(const MarssStatusLine& before, StudentData&);

// Returns the first of these lines as it will be when the student is read again.
MarssStatusLine firstLineReadAgain(StudentData, const AttendanceRec&, std::vector<MarssStatusLine>);

bool MarssLineCanBeFollowed(const MarssStatusLine&);
MarssStatusLine lineAfter(const MarssStatusLine&);
}  // namespace marss
