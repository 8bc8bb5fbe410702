#pragma once
// Gives the test program its own database, on the server that ./test started.
#include <functional>
#include <initializer_list>
#include <string>

#include "sql/connection.h"
#include "sql/names.h"

// Opens SqlDefaultConnection to this program's database, which is created on first use.
void TestDatabase_Open();
void TestDatabase_Open(Connection&);  // another user of the same database
SqlConnectionParams TestDatabase_Login();
void TestDatabase_Make(std::initializer_list<const TableName*>);  // these tables, empty, under their current names
void TestDatabase_Run(const std::string& statement);              // as the administrator, over its own connection
void TestDatabase_KillConnection(Connection&);                    // as a restarted server or a dead network does
void TestDatabase_Close(Connection&);                             // returns when the server has released its locks

// Makes the n-th statement fail, for n = 1, 2, ... until the operation succeeds. `check` looks at what each failure
// left. The operation returns whether it succeeded.
void SqlFault_EachStatement(const std::function<bool()>& operation, const std::function<void(int n)>& check);
