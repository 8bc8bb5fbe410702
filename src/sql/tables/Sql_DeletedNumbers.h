#pragma once
// No number is given twice: another user may still see the record that is deleted here, or have chosen it, and files
// may name it. Code that gives out numbers skips those of deleted records.
#include "sql/table.h"

// Deletes records for good. Their numbers are in the table's first column.
Rc SqlRemoveNumbered(SqlErrorList&, const TableCore&, const Cond&);
Rc SqlFetch_DeletedNumbers(SqlErrorList&, std::vector<std::int64_t>&, std::string_view table);
Rc SqlCreateTable_DeletedNumbers(SqlErrorList&);  // when the database opens
