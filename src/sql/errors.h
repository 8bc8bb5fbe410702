#pragma once
// What a database call says about its failure, and how the user is told.
#include <cstdint>
#include <string>
#include <string_view>

using Rc = std::int16_t;  // 0, 1: success; negative: failure
inline constexpr Rc SqlNoData = 100;

struct SqlErrorList {   // the last error alone
  std::string text;     // what was tried: a message, or the statement without its values
  std::string message;  // what the driver or the program says
  std::string state;    // SQLSTATE; "QELER": raised by the program
  std::string native;
};
inline constexpr const char* SqlLostWork =
    "The connection to the server was lost during this transaction. Please re-start this menu option.";
inline constexpr const char* SqlDeclined = "Other users' changes were not to be replaced.";  // the user knows
void AddProgramErrorToErrorList(SqlErrorList&, std::string_view message);

constexpr bool SqlSucceeded(Rc rc) { return rc == 0 || rc == 1; }
constexpr bool SqlSucceededOrNoData(Rc rc) { return SqlSucceeded(rc) || rc == SqlNoData; }
constexpr bool SqlIsNoData(Rc rc) { return rc == SqlNoData; }

namespace SqlCode {
enum : int {
  Success,
  Held,  // by someone else; also a statement that was cancelled
  LoginRefused = Held,
  TableExists,
  NoSuchTable,
  DuplicateKey,
  NoSuchDataSource,
  NoDatabase,
  TransactionAborted = 21,
  ByProgram = 253,
  Other
};
}
int SqlStateToErrorCode(const SqlErrorList&);
int NativeErrorToErrorCode(const SqlErrorList&);  // 0 connection lost, 1 out of range, 2 no such key column, 254 other

// Shows what the server has said, or with SqlTextAlone `text` instead. A lost connection has messages of its own.
inline constexpr int SqlTextAlone = 1;
void DisplaySqlError(std::string_view text, const SqlErrorList&, int mode = 0);
inline bool SqlSucceededOrTold(Rc rc, const SqlErrorList& errors, std::string_view failure) {
  if (!SqlSucceeded(rc)) DisplaySqlError(failure, errors);
  return SqlSucceeded(rc);
}
void BetterDisplaySqlError(const SqlErrorList&);

// The connection tells of its loss when it meets it. For what fails from the same loss, until the user has done
// something new, the two above stay silent.
void TellLostWork();
void TellUnclearWork();  // the answer to the commit was lost
void TellLostServer();   // it could not be reached again
