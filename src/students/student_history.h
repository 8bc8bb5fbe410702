#pragma once
// W
#include <string>

#include "platform/columns.h"
#include "platform/print.h"
#include "sql/tables/Sql_Students.h"

// Prints a student's "Removal" or "Enrollment" history, or writes it to a text file when the preview's user prefers
// that.
void PrintStudentHistory(const std::string& kind, const StudentSummaryRecord&, const TableText& printed,
                         const TableText& filed, const PageSetup& = {});
