#pragma once
#include "sql/tables/student_columns.h"

// SqlSetColumn, with a progress bar where the students are many.
Rc SetColumnWithProgress(SqlErrorList&, const TableName&, const char* column, std::span<const StudentValue>,
                         ColumnRows = ColumnRows::All);
