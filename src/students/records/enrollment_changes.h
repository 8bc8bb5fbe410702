#pragma once
// Students who leave, come, or come back during the school year. Their attendance, their row and, in Iowa, their
// enrollment history change together, or not at all.
#include "students/records/enrollment_history.h"

struct EnrollmentRequest {
  int recordNumber = 0;
  int day = 0;   // the last one as a member, or the first; 0: dropped before the school year began
  int code = 0;  // of the withdrawal or entry in the attendance record; a re-entry has its own
  EnrollmentHistoryRecord history = {};  // Iowa: with the EntryCode and its details, or with destination and services
};

// False: nothing has changed, and the user has been told why. gradeHistories: for one of many students, whose history
// is counted when it has been written, and not talked about.
bool DropStudentRun(const EnrollmentRequest&, int* gradeHistories = nullptr);
bool AddStudentRun(const EnrollmentRequest&);
bool ReEnterStudentRun(const EnrollmentRequest&);
