#pragma once
// Which tables the database has, and copies of them.
#include <string>
#include <string_view>

#include "sql/connection.h"

Rc SqlFindTable(SqlErrorList&, std::string_view name, bool& exists, Connection& = SqlDefaultConnection);
bool TableExists(std::string_view name, Connection& = SqlDefaultConnection);  // also false if the query fails
bool TableHasRows(std::string_view name, bool& hasRows, Connection& = SqlDefaultConnection);  // false: the query failed
bool YearTablesExist(int year, Connection& = SqlDefaultConnection);

// Copies the table into one named after the current time, before a risky change. Call before an AllOrNothing.
Rc SqlBackupTable(SqlErrorList&, std::string_view name);
std::string BuildInsertSelectAll(std::string_view source, std::string_view destination);  // with the same columns
