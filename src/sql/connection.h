#pragma once
// The program's connections to the district's database: statements with parameters, transactions.
// Every statement sees all that others have committed by then, even in a transaction (READ COMMITTED): what is read
// after a lock is the latest. OneMoment makes several reads see the same state.
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/alerts.h"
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

// One column of a row, or one parameter. Columns fill every member that fits; a parameter uses only its type's.
struct Value {
  bool null = false;
  std::int64_t i = 0;
  double d = 0;
  std::string s;
  Seconds1904 t = 0;
  Sql type = Sql::BigInt;  // for parameters
  bool operator==(const Value&) const = default;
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
  using Name = FixedText<29>;  // as long as in the preferences
  Name dataSourceName, userName;
  std::string password;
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

  SqlConnectionParams login;   // in memory only; reconnecting uses it
  bool inTransaction = false;  // something is locked, or changed and not committed yet
  // The server dropped an open transaction, with its locks. Until the scope in which it began ends, nothing is written
  // or locked. Reads still work.
  bool workLost = false;
  explicit operator bool() const { return handle_ != nullptr; }

  // Runs one statement. Values travel as parameters, one for each "?"; the text never contains them.
  Rc run(SqlErrorList&, std::string_view text, std::span<const Value> args = {}, std::int64_t* rowsChanged = nullptr);
  // Hands every row to `row`, which must not use this connection. Finding no rows is a success.
  Rc rows(SqlErrorList&, std::string_view text, std::span<const Value> args, const RowReader& row);

  // Runs one statement for many rows of values: `next` fills in the parameters and returns false when there are no
  // more. After a failure some rows may have been written: AllOrNothing undoes them.
  Rc repeat(SqlErrorList&, std::string_view text, std::size_t parameters,
            const std::function<bool(std::span<Value>)>& next);

  Rc open(SqlErrorList&, const SqlConnectionParams&);  // shows no messages
  void close();
  int lockWait = 3;  // seconds that a statement waits for rows that somebody else holds; set by setLockWait
  Rc setLockWait(SqlErrorList&, int seconds);
  int patience = 120;  // seconds after which a silent server counts as lost, from the next open() on; 0: never

  // The server locks only rows that exist. Until the transaction ends, this holds the place of rows that don't: those
  // that `which` describes, or without it the whole table. Asking for the same place, or for any while the whole table
  // is held, fails as with a locked row. Locking reads and SqlLockAllRows do this themselves.
  Rc holdPlace(SqlErrorList&, std::string_view table, std::string_view which = {});

  // Notes how many rows a locking read of the open transaction found. Programs that don't call holdPlace can still add
  // some in the meantime, and replacing all rows would delete those unseen.
  void noteLockedRows(std::string_view table, const std::string& which, std::int64_t rows);
  // None: they were not read with a lock, or this program has changed the table since.
  std::optional<std::int64_t> lockedRows(std::string_view table, const std::string& which) const;

  // Notes a row that the open transaction has added, by its key. If the answer to the commit is lost, this row shows
  // whether it succeeded. Otherwise the user might add it again.
  void noteAddedRow(std::string_view table, std::string_view key, std::vector<Value> args);

  bool inScope() const { return !marks_.empty(); }  // of an AllOrNothing
  Rc needsNoScope(SqlErrorList&) const;             // for what can't be undone; fails in a scope

 private:
  friend class AllOrNothing;
  friend class OneMoment;
  Rc connect(SqlErrorList&);
  Rc prepareSession(SqlErrorList&);
  void disconnect();
  bool reconnect();
  Rc ensureConnected(SqlErrorList&, std::string_view text);
  Rc prepareFor(SqlErrorList&, std::string_view text);
  Rc prepareToLock(SqlErrorList&);                   // begins the transaction, if none is open
  Rc prepareToChange(SqlErrorList&);                 // the same, with a savepoint for the scope
  Rc control(SqlErrorList&, std::string_view text);  // a scope's own statement
  enum class Outcome { AsAsked, Undone, Unclear };
  Outcome outcomeOf(std::string_view text);
  void transactionEnded();
  void undo();                                        // the transaction
  void forgetLockedRows(std::string_view statement);  // for the tables that it changes
  bool recover(const SqlErrorList&, std::string_view text);
  bool accepts(SqlErrorList&, const sql_detail::Parameters&) const;
  Rc send(SqlErrorList&, std::string_view text, sql_detail::Parameters&, std::int64_t* changed, const RowReader* row);
  Rc send(SqlErrorList&, std::string_view text, const RowReader* row = nullptr);
  Rc execute(SqlErrorList&, std::string_view text, std::span<const Value> args, std::int64_t* changed,
             const RowReader* row);

  void* handle_ = nullptr;
  bool lost_ = false;          // and not back yet
  std::int64_t lastUsed_ = 0;  // seconds of the steady clock
  std::int64_t largest_ = 0;   // bytes that the server takes in one packet
  enum class Moment { None, Held, Lost } moment_ = Moment::None;
  SqlErrorList whyLost_;  // for Moment::Lost
  std::vector<Value> places_;
  std::map<std::string, std::map<std::string, std::int64_t>> lockedRows_;  // by table (as in statements) and condition
  // For each open scope, the savepoint that it rolls back to.
  static constexpr int WholeTransaction = 0, NothingWritten = -1;
  std::vector<int> marks_;
  bool hasChanged_ = false;  // the open (or lost) transaction tried to change something
  std::string added_;        // finds a row that exists only if the transaction was committed
  std::vector<Value> addedKey_;
  std::string deletedFrom_;  // the open transaction's DELETE statements
};
extern Connection SqlDefaultConnection, SqlSecondConnection;

// Opens a connection and selects its database. A refused login is explained when `showMessages` is set.
Rc SqlConnectToServer(const SqlConnectionParams&, SqlErrorList&, bool showMessages, Connection& = SqlDefaultConnection);
void SqlDisconnectFromServer(Connection&);
std::optional<std::string> GetLocalIpAddress();  // none: not on a network

// Use it to lock rows, and to write with more than one statement. Without commit() everything in its scope is undone.
// All locks end with the outermost scope. If an inner scope fails, only that one is undone. Outside of a scope no row
// can be locked; inside, no table can be created or locked. What WarningBox says inside is shown once the locks are
// gone. Ask questions before or after.
class AllOrNothing {
 public:
  explicit AllOrNothing(Connection& = SqlDefaultConnection);
  ~AllOrNothing();
  AllOrNothing(const AllOrNothing&) = delete;
  AllOrNothing& operator=(const AllOrNothing&) = delete;
  Rc commit(SqlErrorList&);
  bool keep();  // the same; false: the user has been told

 private:
  Connection& connection_;
  std::optional<TellAfterwards> othersWait_;  // none: it has been committed
};

// All reads in this scope see the database as it was when the scope began, so that a report adds up while others work.
// It blocks nobody. Nothing can be written or locked in it. If the moment can't be had or kept, the reads fail. Inside
// another OneMoment it does nothing, nor in an AllOrNothing, where locks protect what matters.
class OneMoment {
 public:
  explicit OneMoment(Connection& = SqlDefaultConnection);
  ~OneMoment();
  OneMoment(const OneMoment&) = delete;
  OneMoment& operator=(const OneMoment&) = delete;

 private:
  Connection& connection_;
  const bool own_;
};

// For tests: called before every statement; true makes it fail as if the server had refused it.
extern std::function<bool(std::string_view text)> sqlFault;
