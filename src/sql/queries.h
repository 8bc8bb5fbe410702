#pragma once
// Statements that read or change a single thing. Table and column names are the program's own; values travel as
// arguments, one for each "?". Code that has the table's description calls that instead.
#include <cstdint>
#include <span>
#include <string_view>

#include "sql/connection.h"
#include "sql/names.h"

using SqlArgs = std::span<const Value>;

Rc SqlExecDefault(SqlErrorList&, std::string_view text, SqlArgs = {});
Rc SqlStatementReturnsRow(SqlErrorList&, std::string_view text, bool& found, SqlArgs = {});
// The first column of the first row; 0 without a row.
Rc SqlGetOneLong(SqlErrorList&, std::string_view text, std::int64_t& value, SqlArgs = {},
                 Connection& = SqlDefaultConnection);
Rc SqlCountRows(SqlErrorList&, std::string_view table, std::int32_t& count, Connection& = SqlDefaultConnection);

struct SqlKeyDescriptor {
  std::string_view table, column;
  std::int64_t value;
};
Rc SqlKeyExists(SqlErrorList&, const SqlKeyDescriptor&, bool& exists);
Rc SqlDeleteByKey(SqlErrorList&, const SqlKeyDescriptor&);

// A key that no record has ever had.
Rc SqlGetNextKey(SqlErrorList&, std::uint32_t& next, std::string_view table, std::string_view column);
