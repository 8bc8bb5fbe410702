#pragma once
// The rows of one student, by record number. Values that windows and files could not handle are repaired on reading. If
// something fails, the user has been told. Put writes that belong together in one StudentChange.
#include <span>
#include <string>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"

// Locks the rows of many students in Students. Without `wait`: false, with no message, if another user has some of
// them.
enum class LockedStudents { All = 1, Grade, Building };
bool LockStudentRecords(bool wait, LockedStudents = LockedStudents::All, int gradeOrBuilding = 0);
RowLock StudentRow(int recordNumber);                                   // the row lock for saving a student's data
std::string WhoHasOneOpen(const TableName&, const std::string& where);  // for sqlWhoHasOneOpen

// The summary, which changes in memory too. A deleted student reads as not in use.
Access ReadStudentRecord_Data(int recordNumber, bool lock, StudentSummaryRecord&);
bool WriteStudentRecord_Summary(int recordNumber, const StudentSummaryRecord&);  // not in use: deletes the row
// Why a window can no longer show the student, whom others deleted or moved to another building. Empty: still here.
std::string WhyGone(const StudentSummaryRecord&);
// Call before writing what was typed for students. In the meantime others may have deleted them, moved them to another
// building, or changed the numbers by which they were chosen. Then it fails, and the error says who they are.
Rc RefuseGoneStudents(SqlErrorList&, std::span<const std::uint32_t> stuRefNums);
inline Rc RefuseGoneStudent(SqlErrorList& e, std::uint32_t stuRefNum) { return RefuseGoneStudents(e, {&stuRefNum, 1}); }
Rc FindGoneStudents(SqlErrorList&, std::span<const std::uint32_t> stuRefNums, std::vector<std::uint32_t>& gone);
// Adds a new student's row, which claims the record number. If the transaction is undone, the number is free again.
enum class Claim { Got, Taken, HeldByOther /* who is about to take it */, Failed };
Claim AddStudentRecord_Data(int recordNumber, const StudentSummaryRecord&);

Access ReadStudentRecord_Whole(int recordNumber, bool lock, StudentSummaryRecord&, GeneralStudentRow&);  // in one read
bool ReadStudentRecord_GeneralData(int recordNumber, GeneralStudentRow&);
bool WriteStudentRecord_GeneralData(int recordNumber, const GeneralStudentRow&);

// Lists are written whole. Others may have changed them since they were shown: first read them again with a lock.
bool ReadStudentRecord_Removals(int recordNumber, std::vector<RemovalRecord>&, bool lock = false);
bool WriteStudentRecord_Removals(int recordNumber, const std::vector<RemovalRecord>&);
bool ReadStudentRecord_Incidents(int recordNumber, std::vector<IncidentRecord>&, bool lock = false);
bool WriteStudentRecord_Incidents(int recordNumber, const std::vector<IncidentRecord>&);
bool ReadStudentRecord_ProgramFacts(int recordNumber, std::vector<ProgramFactRecord>&, bool lock = false);
bool WriteStudentRecord_ProgramFacts(int recordNumber, const std::vector<ProgramFactRecord>&);
bool ReadStudentRecord_EnrollHist(int recordNumber, std::vector<EnrollmentHistoryRecord>&, bool lock = false);
bool WriteStudentRecord_EnrollHist(int recordNumber, const std::vector<EnrollmentHistoryRecord>&);
bool ReadStudentRecord_EarlyEducation(int recordNumber, EarlyEducationBlock&, bool lock = false);
bool WriteStudentRecord_EarlyEducation(int recordNumber, const EarlyEducationBlock&);

// Schedule and grades. The Lock functions wait while another user has them, until this user gives up.
Access ReadStudentRecord_ScheduleGrades(int recordNumber, bool lock, StuSchedGradesRec&);
// Writes only the part, courses or totals, that differs from `stored`.
bool WriteStudentRecord_ScheduleGrades(int recordNumber, const StuSchedGradesRec&,
                                       const std::optional<StuSchedGradesRec>& stored = {});
bool LockScheduleGrades_Student(int recordNumber), LockScheduleGrades_AllStudents();
bool LockScheduleGrades_Students(const std::vector<std::int64_t>& stuRefNums, SchedGradesByStuRefNum&);  // and reads
