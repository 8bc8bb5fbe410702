#pragma once
// Reads or writes one column for many students. Lock the rows first. An AllOrNothing keeps the changes together.
#include <span>

#include "sql/tables/student_rows.h"

struct StudentValue {
  std::uint32_t key;  // the record number in Students, StuRefNum in all other tables
  Value value;
};
Rc SqlFetchColumn(SqlErrorList&, const TableName&, const char* column, std::vector<StudentValue>&);  // of every row

enum class ColumnRows { All, Zero };  // Zero: only rows that have 0 so far
Rc SqlSetColumn(SqlErrorList&, const TableName&, const char* column, std::span<const StudentValue>,
                ColumnRows = ColumnRows::All);
