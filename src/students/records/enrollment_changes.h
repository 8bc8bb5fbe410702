#pragma once
// Students who leave, enter or return during the school year. Their attendance, their row and, in Iowa, their
// enrollment history change together, or not at all.
#include "students/records/enrollment_history.h"

struct EnrollmentRequest {
  int recordNumber = 0;
  int day = 0;   // the last one as a member, or the first; 0: dropped before the school year began
  int code = 0;  // of the withdrawal or entry in the attendance record; ignored for a re-entry
  EnrollmentHistoryRecord history = {};  // Iowa: with the EntryCode and its details, or with destination and services
};

// False: nothing has changed, and the user has been told why. gradeHistories: for dropping many students. Counts the
// histories written, without a message for each.
bool DropStudentRun(const EnrollmentRequest&, int* gradeHistories = nullptr);
bool AddStudentRun(const EnrollmentRequest&);
bool ReEnterStudentRun(const EnrollmentRequest&);
