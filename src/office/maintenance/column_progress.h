#pragma once
#include "sql/tables/student_columns.h"

// SqlSetColumn, with a progress bar when there are many students.
Rc SetColumnWithProgress(SqlErrorList&, const TableName&, const char* column, std::span<const StudentValue>,
                         ColumnRows = ColumnRows::All);
