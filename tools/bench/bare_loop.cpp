#include <sql.h>
#include <sqlext.h>

#include <array>

#include "bench.h"
#include "session/student_index.h"
#include "sql/connection.h"
#include "sql/names.h"

void bareLoop(const std::string& statement) {
  static const SQLHDBC connection = [] {
    SQLHENV environment;
    SQLHDBC made;
    SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
    SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<void*>(SQL_OV_ODBC3), 0);
    SQLAllocHandle(SQL_HANDLE_DBC, environment, &made);
    const SqlConnectionParams& login = SqlDefaultConnection.login;
    const auto text = [](const auto& t) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(t.c_str())); };
    SQLConnect(made, text(login.dataSourceName), SQL_NTS, text(login.userName), SQL_NTS, text(login.password), SQL_NTS);
    return made;
  }();
  constexpr std::size_t rows = 500, width = 64;
  SQLHSTMT handle;
  SQLAllocHandle(SQL_HANDLE_STMT, connection, &handle);
  SQLSetStmtAttr(handle, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<void*>(rows), 0);
  SQLExecDirect(handle, reinterpret_cast<SQLCHAR*>(const_cast<char*>(statement.c_str())), SQL_NTS);
  SQLSMALLINT columns = 0;
  SQLNumResultCols(handle, &columns);
  std::vector<std::array<char, rows * width>> cells(static_cast<std::size_t>(columns));
  std::vector<std::array<SQLLEN, rows>> lengths(cells.size());
  for (std::size_t n = 0; n < cells.size(); ++n)
    SQLBindCol(handle, static_cast<SQLUSMALLINT>(n + 1), SQL_C_CHAR, cells[n].data(), width, lengths[n].data());
  while (SQL_SUCCEEDED(SQLFetch(handle))) {}
  SQLFreeHandle(SQL_HANDLE_STMT, handle);
}

void bareTables(std::initializer_list<const TableName*> tables) {
  for (const TableName* table : tables) bareLoop("SELECT * FROM " + SqlName(*table));
}

void bareStudents() {
  static const std::string statement = [] {
    std::string last;
    sqlFault = [&](std::string_view sent) {
      last = sent;
      return false;
    };
    RefreshMemoryList();
    sqlFault = nullptr;
    return last;
  }();
  bareLoop(statement);
}
