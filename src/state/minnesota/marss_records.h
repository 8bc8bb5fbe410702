#pragma once
// What Minnesota learns about a student's enrollment: up to 14 status lines. While there is only one, it follows the
// student's data and attendance.
#include <string>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_Students.h"

// One student's lines.
Access ReadMarssRecord(int recordNumber, bool lock, std::vector<MarssStatusLine>&);  // Failed: the user has been told

// All students' lines: lock first, then read. These tell the user when they fail, except when `wait` is false and
// another user holds some lines.
bool LockAllMarssRecords(bool wait = true);

// Call before any work on all lines: brings every student's first one up to date, or changes none.
bool UpdateAllMarssStatusLines(bool wait = true);
bool UpdateLockedMarssStatusLines();  // the same; call LockAllMarssRecords first
// The same for one student. Adds the first line if there is none. True: something changed.
bool UpdateFirstMarssStatusLine(const StudentSummaryRecord&, const GeneralStudentRow&, const AttendanceRec&,
                                std::vector<MarssStatusLine>&);

constexpr bool IsStateAidCategory41To45(int code) { return code >= 41 && code <= 45; }  // preschool
constexpr bool IsStateAidCategory46(int code) { return code == 46; }

std::string marssNumber(const StudentSummaryRecord&);  // for files: 13 characters, all zeros if the length is wrong
