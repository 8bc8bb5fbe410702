#pragma once
// Window: one discipline record of a student.
#include "discipline/discipline_records.h"
#include "sql/tables/Sql_Students.h"

// Stores the changes. `row`: in the student's list. Returns the record's number; 0: a new one was canceled.
std::int32_t EditDisciplineRecord(const DisciplineRec&, int row, const StudentSummaryRecord&,
                                  const DisciplineCodeTables&);
void RemoveDisciplineRecord(const DisciplineRec& shown);  // unless others have changed it since
