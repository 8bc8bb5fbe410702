#pragma once
// One student as MARSS Edit Student Data has him: read, changed and written as one.
#include <optional>
#include <vector>

#include "state/minnesota/marss_records.h"

namespace marss {
struct StudentData : StudentSummaryRecord, GeneralStudentRow {
  std::vector<MarssStatusLine> lines;
  bool operator==(const StudentData&) const = default;
};

struct EditedStudent {
  int recordNumber = 0;
  bool held = false;  // nobody else changes him until the rows are released
  StudentData now, stored;
  AttendanceRec attendance;
};

// These tell the user why they fail. The first line is brought up to date, which is a change while the student is held.
std::optional<EditedStudent> loadStudent(int recordNumber);
bool saveStudent(const EditedStudent&);  // all or nothing; with success he is no longer held

// What the user changes in the last line holds for the student too.
void followLastLine(const MarssStatusLine& before, StudentData&);

// The first of these lines as the student's data and attendance will make it when he is read again.
MarssStatusLine firstLineReadAgain(const EditedStudent&, std::vector<MarssStatusLine>);

bool MarssLineCanBeFollowed(const MarssStatusLine&);
MarssStatusLine lineAfter(const MarssStatusLine&);
}  // namespace marss
