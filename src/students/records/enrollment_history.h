#pragma once
// Iowa: a student's stays in the district this year, which are reported to the state. The last one may be open; an exit
// closes it.
#include <string>
#include <vector>

#include "session/school_calendar.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "students/records/attendance_record.h"
#include "students/records/student_records.h"

// When attendance says that these stays begin, whatever date is stored; 0: attendance doesn't decide it.
Seconds1904 EntryDateFromAttendance(const std::vector<EnrollmentHistoryRecord>&, const AttendanceRec&,
                                    const SchoolCalendar&);
// Makes a single open stay begin on the student's first day as a member, and adds a stay if there is none. True:
// something has changed. If that day has no date, the entry date stays.
bool SetEnrollmentHistoryEntryFromAttendance(std::vector<EnrollmentHistoryRecord>&, const AttendanceRec&,
                                             const SchoolCalendar&);
// The same for all students of the building, with their records locked. False: this isn't Iowa, others were editing, or
// the user has been told what failed.
bool UpdateEnrollmentHistoryEntryDates(bool wait, LockedStudents = LockedStudents::All, int gradeOrBuilding = 0);

// Whether the stays follow each other. If not, the user is told where to edit them.
bool CheckEnrollmentHistorySequence(int recordNumber);
bool CheckEnrollmentHistorySequence(const std::vector<EnrollmentHistoryRecord>&);  // as shown in an edit window

// A student's status before an enrollment change.
struct FormerEnrollment {
  bool wasMember = false;
  AttendanceRec attendance = {};
};
enum class EnrollmentChangeKind { Add, Drop, ReEnter, DropGrade };
struct EnrollmentChange {
  EnrollmentChangeKind kind;
  int day;                         // 1 to 255
  EnrollmentHistoryRecord fields;  // EntryCode and the rest of an entry; or ExitCode, destination and services
};
// These are parts of a larger change. Show `message` to the user once nothing is locked anymore.
bool CheckAddStudentEnrollmentHistory(int recordNumber, const FormerEnrollment&, std::string& message);
enum class HistoryResult { Written, Refused, Failed };  // Refused: only the history stays unchanged
HistoryResult RecordEnrollmentHistoryChange(int recordNumber, const EnrollmentChange&, const FormerEnrollment&,
                                            std::string& message);
