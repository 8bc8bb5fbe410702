#pragma once
// One column of many students at once. The rows have been locked before; an AllOrNothing keeps them together.
#include <span>

#include "sql/tables/student_rows.h"

struct StudentValue {
  std::uint32_t key;  // the record number in Students, StuRefNum in all other tables
  Value value;
};
Rc SqlFetchColumn(SqlErrorList&, const TableName&, const char* column, std::vector<StudentValue>&);  // of every row

enum class ColumnRows { All, Zero };  // of a student who has several
Rc SqlSetColumn(SqlErrorList&, const TableName&, const char* column, std::span<const StudentValue>,
                ColumnRows = ColumnRows::All);
