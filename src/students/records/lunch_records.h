#pragma once
// The lunch accounts of students and families: status and balance. Students are identified by record number; 0 is the
// cash accounts. If something fails, the user has been told.
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_StudentLunch.h"

// Lock an account before you change it: lunch record, student, contact, in this order. What is read before the last
// lock may be out of date. False: another user has it.
bool LockStudentLunchRecord(int recordNumber);
bool LockAllStudentLunchRecords();  // waits for other users, until the user gives up
// Locks the records that nobody else has; `held`: the others. A register holds one for a moment during a sale, so this
// waits a little. The caller tells the user.
Rc LockFreeLunchRecords(SqlErrorList&, std::vector<std::uint32_t>& held);

bool ReadStudentLunchRecords(std::vector<StudentLunchRecord>&);  // everybody's, by record number
bool WriteStudentLunchRecord(std::uint32_t stuRefNum, const StudentLunchRecord&);
