#pragma once
// The program's connections to the district's database: statements with parameters, transactions.
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"

enum class Sql : std::uint8_t {
  SmallInt,
  Integer,
  BigInt,
  UBigInt,
  Boolean,
  Char,  // one character, its code in Value::i
  VarChar,
  Text,
  Date,
  DateTime,
  Float,
  Double,
  Decimal,  // an exact amount, as text in Value::s
  Blob,
  MediumBlob,
  Bytes  // a text column that holds a file's bytes: accents stay as they are
};

// One column of a row, or one parameter. Columns fill every member that fits; a parameter uses its type's.
struct Value {
  bool null = false;
  std::int64_t i = 0;
  double d = 0;
  std::string s;
  Seconds1904 t = 0;
  Sql type = Sql::BigInt;  // of a parameter
};
Value Arg(std::int64_t);
Value Arg(double);
Value Arg(std::string_view);
inline Value Arg(int i) { return Arg(static_cast<std::int64_t>(i)); }
inline Value Arg(std::uint32_t i) { return Arg(static_cast<std::int64_t>(i)); }
inline Value Arg(const char* s) { return Arg(std::string_view(s)); }
inline Value Arg(const std::string& s) { return Arg(std::string_view(s)); }
Value Arg_Date(Seconds1904);  // 0: the zero date
Value Arg_DateTime(Seconds1904);

struct SqlConnectionParams {
  FixedText<29> dataSourceName, userName, password;
};

namespace sql_detail {
class Parameters;
}
using RowReader = std::function<void(std::span<const Value>)>;

class Connection {
 public:
  Connection() = default;
  ~Connection();
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  SqlConnectionParams login;  // in memory only; reconnecting uses it
  bool inTransaction = false;
  // The server dropped an open transaction: nothing is written or locked until a commit, which fails, a rollback or a
  // new start.
  bool workLost = false;
  explicit operator bool() const { return handle_ != nullptr; }

  // Runs one statement. Values travel as parameters, one for each "?"; the text never contains any.
  Rc run(SqlErrorList&, std::string_view text, std::span<const Value> args = {}, std::int64_t* rowsChanged = nullptr);
  // Hands every row to `row`, which must not use this connection. No rows are a success.
  Rc rows(SqlErrorList&, std::string_view text, std::span<const Value> args, const RowReader& row);

  // Runs one statement for many rows of values: `next` fills in the parameters and answers false when there are no
  // more. After a failure some rows may have been written: AllOrNothing undoes them.
  Rc repeat(SqlErrorList&, std::string_view text, std::size_t parameters,
            const std::function<bool(std::span<Value>)>& next);

  Rc open(SqlErrorList&, const SqlConnectionParams&);  // without messages
  void close();
  int lockWait = 3;  // seconds that a statement waits for rows that somebody else holds; set by setLockWait
  Rc setLockWait(SqlErrorList&, int seconds);

 private:
  friend class AllOrNothing;
  Rc connect(SqlErrorList&);
  Rc prepareSession(SqlErrorList&);
  void disconnect();
  bool reconnect();
  Rc ready(SqlErrorList&, std::string_view text);
  bool recovered(const SqlErrorList&, std::string_view text);
  bool accepts(SqlErrorList&, const sql_detail::Parameters&) const;
  Rc send(SqlErrorList&, std::string_view text, sql_detail::Parameters&, std::int64_t* changed, const RowReader* row);
  Rc send(SqlErrorList&, std::string_view text, const RowReader* row = nullptr);
  Rc execute(SqlErrorList&, std::string_view text, std::span<const Value> args, std::int64_t* changed,
             const RowReader* row);

  void* handle_ = nullptr;
  bool lost_ = false;          // and not back yet
  std::int64_t lastUsed_ = 0;  // seconds of the steady clock
  std::int64_t largest_ = 0;   // bytes that the server takes at once
  int savepoints_ = 0;
};
extern Connection SqlDefaultConnection, SqlSecondConnection;

// Opens a connection and selects its database. A refused login is explained when `showMessages` is set.
Rc SqlConnectToServer(const SqlConnectionParams&, SqlErrorList&, bool showMessages, Connection& = SqlDefaultConnection);
void SqlDisconnectFromServer(Connection&);
std::optional<std::string> GetLocalIpAddress();  // none: not in a network

// On the default connection. There is one transaction at a time; starting again inside one does nothing.
Rc SqlStartTransaction(SqlErrorList&);
Rc SqlCommit(SqlErrorList&);    // also releases the row locks; without a transaction: 0
Rc SqlRollback(SqlErrorList&);  // without a transaction: -1
Rc SqlCommitIfInTransaction(SqlErrorList&);

// What is written in this scope is written whole or not at all: a transaction of its own, or a savepoint in the open
// one, whose locks stay. Without commit() everything is undone.
class AllOrNothing {
 public:
  explicit AllOrNothing(Connection& = SqlDefaultConnection);
  ~AllOrNothing();
  AllOrNothing(const AllOrNothing&) = delete;
  AllOrNothing& operator=(const AllOrNothing&) = delete;
  Rc commit(SqlErrorList&);  // fails as well when the scope could not begin

 private:
  Connection& connection_;
  int savepoint_ = 0;  // 0: a transaction of its own
  Rc begun_;
  SqlErrorList beginning_;
  bool open_ = false, blocked_ = false;
};

// For tests: asked before every statement; true lets it fail as if the server had refused it.
extern std::function<bool(std::string_view text)> sqlFault;
