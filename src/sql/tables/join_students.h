#pragma once
// For a student whom two desks have changed.
#include "sql/save_lock.h"
#include "sql/tables/Sql_Students.h"

StudentsRow JoinStudents(const StudentsRow& latest, const StudentsRow& stored, const StudentsRow& now, Overlap& both);
