#pragma once
// Window: one discipline record of a student.
#include "discipline/discipline_records.h"
#include "sql/tables/Sql_Students.h"

// Stores what was changed, also in `record`. number: its row in the student's list. False: a new one was cancelled.
bool EditDisciplineRecord(DisciplineRec& record, int number, const StudentSummaryRecord&, const DisciplineCodeTables&);
