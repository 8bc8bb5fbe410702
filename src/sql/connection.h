#pragma once
// The program's connections to the district's database: statements with parameters, transactions.
// Every statement sees all that others have committed until then, also in a transaction (READ COMMITTED): what is read
// after a lock is the latest. OneMoment keeps several reads together.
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

// One column of a row, or one parameter. Columns fill every member that fits; a parameter uses its type's.
struct Value {
  bool null = false;
  std::int64_t i = 0;
  double d = 0;
  std::string s;
  Seconds1904 t = 0;
  Sql type = Sql::BigInt;  // of a parameter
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
  using Name = FixedText<29>;  // as the preferences keep it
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
  // The server dropped an open transaction, with its locks: nothing is written or locked until the scope ends in which
  // it began. Reads go on.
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
  int patience = 120;  // seconds after which a silent server counts as lost, from the next opening on; 0: never

  // The server locks only rows that exist. This holds, until the transaction ends, the place of those that don't: of
  // the rows that `which` describes, or without it of all. Others who ask for the same place, or for any while all are
  // held, fail as with a row that is held. Locking reads and SqlLockAllRows do it by themselves.
  Rc holdPlace(SqlErrorList&, std::string_view table, std::string_view which = {});

  // How many rows a locking read of the open transaction has found. The server locks rows, not their places: a program
  // that does not ask for the place may add one meanwhile, and whoever replaces them all would delete it unseen.
  void noteLockedRows(std::string_view table, const std::string& which, std::int64_t rows);
  // None: nobody has read and locked them, or this program has changed the table since.
  std::optional<std::int64_t> lockedRows(std::string_view table, const std::string& which) const;

  // A row that the open transaction has added, by its key. If the answer to the commit is lost, it tells whether the
  // server has done it: whoever is told otherwise adds the row once more.
  void noteAddedRow(std::string_view table, std::string_view key, std::vector<Value> args);

  bool inScope() const { return !marks_.empty(); }  // of an AllOrNothing
  Rc needsNoScope(SqlErrorList&) const;             // for what can't be undone: in a scope it fails

 private:
  friend class AllOrNothing;
  friend class OneMoment;
  Rc connect(SqlErrorList&);
  Rc prepareSession(SqlErrorList&);
  void disconnect();
  bool reconnect();
  Rc ready(SqlErrorList&, std::string_view text);
  Rc allowed(SqlErrorList&, std::string_view text);
  Rc mayLock(SqlErrorList&);                         // asked before anything is locked
  Rc mayChange(SqlErrorList&);                       // asked before each statement that changes rows
  Rc control(SqlErrorList&, std::string_view text);  // a scope's own statement
  bool isCommitted();
  void transactionEnded();
  void undo();                                        // the transaction
  void forgetLockedRows(std::string_view statement);  // of the tables that it changes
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
  enum class Moment { None, Held, Lost } moment_ = Moment::None;
  SqlErrorList whyLost_;  // the moment
  std::vector<Value> places_;
  std::map<std::string, std::map<std::string, std::int64_t>> lockedRows_;  // by table, as in statements, and condition
  // Of each open scope, the savepoint to which it goes back.
  static constexpr int WholeTransaction = 0, NothingWritten = -1;
  std::vector<int> marks_;
  bool hasChanged_ = false;  // the open transaction, or the lost one: it was to change something
  std::string added_;        // finds a row that exists only if the transaction was committed
  std::vector<Value> addedKey_;
  std::string deletedFrom_;  // tables, in the open transaction
};
extern Connection SqlDefaultConnection, SqlSecondConnection;

// Opens a connection and selects its database. A refused login is explained when `showMessages` is set.
Rc SqlConnectToServer(const SqlConnectionParams&, SqlErrorList&, bool showMessages, Connection& = SqlDefaultConnection);
void SqlDisconnectFromServer(Connection&);
std::optional<std::string> GetLocalIpAddress();  // none: not in a network

// The way to lock rows, and to write more than one statement: in its scope it is done whole or not at all. Without
// commit() everything is undone, and all locks end when the outermost scope does. An inner scope that fails is undone
// alone. Outside of a scope no row can be locked; inside no table can be made or locked. What WarningBox tells inside
// is shown when nobody waits any more; questions come before or after.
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
// It holds up nobody. Nothing can be written or locked in it, and if the moment can't be had or kept, the reads fail.
// Inside another one, or of an AllOrNothing, it does nothing: there the locks keep still what matters.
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

// For tests: asked before every statement; true lets it fail as if the server had refused it.
extern std::function<bool(std::string_view text)> sqlFault;
