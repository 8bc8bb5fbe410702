#pragma once
// What a database call says about its failure, and how the user is told.
#include <cstdint>
#include <string>
#include <string_view>

using Rc = std::int16_t;  // 0, 1: success; 100: no data; negative: failure

struct SqlErrorList {   // the last error alone
  std::string text;     // what was tried: a message, or the statement without its values
  std::string message;  // what the driver or the program says
  std::string state;    // SQLSTATE; "QELER": raised by the program
  std::string native;
};
inline constexpr const char* SqlLostWork =
    "The connection to the server was lost during this transaction. Please re-start this menu option.";
void AddProgramErrorToErrorList(SqlErrorList&, std::string_view message);
void ClearErrorList(SqlErrorList&);

constexpr bool SqlSucceeded(Rc rc) { return rc == 0 || rc == 1; }
constexpr bool SqlSucceededOrNoData(Rc rc) { return SqlSucceeded(rc) || rc == 100; }
constexpr bool SqlIsNoData(Rc rc) { return rc == 100; }

// 0 success, 1 cancelled or someone else holds the rows, 2 table exists, 3 no such table, 4 duplicate key,
// 5 no such data source, 6 no database selected, 21 transaction aborted, 253 raised by the program, 254 other.
int SqlStateToErrorCode(const SqlErrorList&);
int NativeErrorToErrorCode(const SqlErrorList&);  // 0 connection lost, 1 out of range, 2 no such key column, 254 other

void DisplaySqlError(std::string_view text, const SqlErrorList&, int mode = 0);  // 1, 6, 7: the text alone
void BetterDisplaySqlError(const SqlErrorList&);
void TellLostWork();
