#pragma once
// Window: one discipline record of a student.
#include "discipline/discipline_records.h"
#include "sql/tables/Sql_Students.h"

// Stores what was changed. row: in the student's list. The answer is its number; 0: a new one was cancelled.
std::int32_t EditDisciplineRecord(const DisciplineRec&, int row, const StudentSummaryRecord&,
                                  const DisciplineCodeTables&);
void RemoveDisciplineRecord(const DisciplineRec& shown);  // unless others have changed it since
