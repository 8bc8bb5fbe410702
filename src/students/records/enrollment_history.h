#pragma once
// Iowa: a student's stays in the district this year, which go to the state. The last one may be open; an exit closes
// it.
#include <string>
#include <vector>

#include "session/school_calendar.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "students/records/attendance_record.h"
#include "students/records/student_records.h"

// The day of attendance on which these stays begin, whatever else is stored there; 0: it decides nothing.
Seconds1904 EntryDateFromAttendance(const std::vector<EnrollmentHistoryRecord>&, const AttendanceRec&,
                                    const SchoolCalendar&);
// The only stay, while it is open, begins on the student's first day as a member; a student without any gets one. True:
// it has changed. When that day has no date the entry date stays.
bool SetEnrollmentHistoryEntryFromAttendance(std::vector<EnrollmentHistoryRecord>&, const AttendanceRec&,
                                             const SchoolCalendar&);
// The same for all students of the building, while their records are locked. False: outside Iowa, others were editing,
// or the user has been told what failed.
bool UpdateEnrollmentHistoryEntryDates(bool wait, LockedStudents = LockedStudents::All, int gradeOrBuilding = 0);

// Whether the stays follow each other; if not, the user is sent to their editor.
bool CheckEnrollmentHistorySequence(int recordNumber);
bool CheckEnrollmentHistorySequence(const std::vector<EnrollmentHistoryRecord>&);  // as they stand in an edit window

// What a student was before an enrollment change.
struct FormerEnrollment {
  bool wasMember = false;
  AttendanceRec attendance = {};
};
enum class EnrollmentChangeKind { Add, Drop, ReEnter, DropGrade };
struct EnrollmentChange {
  EnrollmentChangeKind kind;
  int day;                         // 1 to 255
  EnrollmentHistoryRecord fields;  // EntryCode and all that belongs to an entry; or ExitCode, destination and services
};
// These are parts of a larger change. `message` is what the user has to be told when nothing is locked any more.
bool CheckAddStudentEnrollmentHistory(int recordNumber, const FormerEnrollment&, std::string& message);
enum class HistoryResult { Written, Refused, Failed };  // Refused: only the history stays as it is
HistoryResult RecordEnrollmentHistoryChange(int recordNumber, const EnrollmentChange&, const FormerEnrollment&,
                                            std::string& message);
