#pragma once
// The lunch accounts of students and families: status and balance. Students are named by their record numbers; number 0
// stands for the cash accounts. When something fails the user has been told.
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_StudentLunch.h"

// Whoever changes an account locks it first: lunch record, student, contact, in this order. What is read before the
// last lock may be out of date. False: another user has it.
bool LockStudentLunchRecord(int recordNumber);
bool LockAllStudentLunchRecords();  // waits for other users, until the user gives up
// Those that nobody else holds; `held`: the others. A register holds one for the moment of a sale: that is waited for.
// Whoever calls it tells the user.
Rc LockFreeLunchRecords(SqlErrorList&, std::vector<std::uint32_t>& held);

bool ReadStudentLunchRecords(std::vector<StudentLunchRecord>&);  // everybody's, by record number
bool WriteStudentLunchRecord(std::uint32_t stuRefNum, const StudentLunchRecord&);
