#include "sql/connection.h"

#include <sql.h>
#include <sqlext.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "platform/alerts.h"

Connection SqlDefaultConnection, SqlSecondConnection;
std::function<bool(std::string_view text)> sqlFault;

namespace {
constexpr const char* lostWork =
    "The connection to the server was lost during this transaction. Please re-start this menu option.";

// One for the whole program; every connection needs it.
SQLHENV environment(SqlErrorList& e) {
  struct Environment {
    SQLHENV handle = SQL_NULL_HENV;
    ~Environment() {
      if (handle) SQLFreeHandle(SQL_HANDLE_ENV, handle);
    }
  };
  static Environment one;
  if (one.handle) return one.handle;
  SQLHENV made = SQL_NULL_HENV;
  if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &made))) {
    e = {"SQLAllocHandle Error on Environment Handle", "", "", "0"};
  } else if (!SQL_SUCCEEDED(SQLSetEnvAttr(made, SQL_ATTR_ODBC_VERSION, reinterpret_cast<void*>(SQL_OV_ODBC3), 0))) {
    e = {"SQLSetEnvAttr Error on Environment Handle", "", "", "0"};
    SQLFreeHandle(SQL_HANDLE_ENV, made);
  } else {
    one.handle = made;
  }
  return one.handle;
}

void diagnose(SQLSMALLINT kind, SQLHANDLE handle, std::string_view text, SqlErrorList& e) {
  SQLCHAR state[6] = "", message[512] = "";
  SQLINTEGER native = 0;
  SQLSMALLINT length = 0;
  SQLGetDiagRec(kind, handle, 1, state, &native, message, sizeof message, &length);
  e = {std::string(text), reinterpret_cast<char*>(message), reinterpret_cast<char*>(state), std::to_string(native)};
}

std::int64_t steadySeconds() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

class Statement {
 public:
  Statement(SQLHDBC connection, SqlErrorList& e) {
    if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_STMT, connection, &handle_)))
      diagnose(SQL_HANDLE_DBC, connection, "Error in SQLAllocHandle.", e);
  }
  ~Statement() {
    if (handle_) SQLFreeHandle(SQL_HANDLE_STMT, handle_);
  }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;
  operator SQLHSTMT() const { return handle_; }

 private:
  SQLHSTMT handle_ = SQL_NULL_HSTMT;
};

SQLCHAR* chars(std::string_view text) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.data())); }

// The parameters' values must stay where they are until the statement has run.
class Parameters {
 public:
  explicit Parameters(std::size_t count) : texts_(count), lengths_(count) {}

  bool bind(SQLHSTMT statement, std::span<const Value> values) {
    for (std::size_t n = 0; n < values.size(); ++n)
      if (!SQL_SUCCEEDED(bindOne(statement, n, values[n]))) return false;
    return true;
  }

 private:
  SQLRETURN bindOne(SQLHSTMT statement, std::size_t n, const Value& v) {
    const auto number = static_cast<SQLUSMALLINT>(n + 1);
    const auto bind = [&](SQLSMALLINT c, SQLSMALLINT type, SQLULEN size, const void* at, SQLLEN length) {
      lengths_[n] = v.null ? SQL_NULL_DATA : length;
      return SQLBindParameter(statement, number, SQL_PARAM_INPUT, c, type, size, 0, const_cast<void*>(at), length, &lengths_[n]);
    };
    const auto text = [&](std::string_view s, SQLSMALLINT type) {
      return bind(SQL_C_CHAR, type, std::max<SQLULEN>(s.size(), 1), s.data(), static_cast<SQLLEN>(s.size()));
    };
    switch (v.type) {
      case Sql::SmallInt: case Sql::Integer: case Sql::BigInt: case Sql::UBigInt: case Sql::Boolean:
        return bind(SQL_C_SBIGINT, SQL_BIGINT, 0, &v.i, sizeof v.i);
      case Sql::Float: case Sql::Double: return bind(SQL_C_DOUBLE, SQL_DOUBLE, 0, &v.d, sizeof v.d);
      case Sql::Char:
        texts_[n].assign(v.i ? 1 : 0, static_cast<char>(v.i));
        return text(texts_[n], SQL_VARCHAR);
      case Sql::Date: case Sql::DateTime: {  // as text: the driver refuses a structure with the zero date
        const DateTimeFields f = v.t ? Date_SecondsToRecord(v.t) : DateTimeFields{};
        texts_[n] = Fmt("%04d-%02d-%02d", f.year, f.month, f.day);
        if (v.type == Sql::DateTime) texts_[n] += Fmt(" %02d:%02d:%02d", f.hour, f.minute, f.second);
        return text(texts_[n], SQL_VARCHAR);
      }
      case Sql::Blob: case Sql::MediumBlob:
        return bind(SQL_C_BINARY, SQL_LONGVARBINARY, std::max<SQLULEN>(v.s.size(), 1), v.s.data(), static_cast<SQLLEN>(v.s.size()));
      case Sql::VarChar: case Sql::Text: case Sql::Bytes: case Sql::Decimal: break;
    }
    return text(v.s, SQL_VARCHAR);
  }
  std::vector<std::string> texts_;
  std::vector<SQLLEN> lengths_;
};

// Reads a result many rows at a time into bound buffers. Numbers are read wide: the driver refuses or cuts narrow ones.
class Result {
 public:
  explicit Result(SQLHSTMT statement) : statement_(statement) {}

  bool describe() {
    SQLSMALLINT count = 0;
    if (!SQL_SUCCEEDED(SQLNumResultCols(statement_, &count))) return false;
    std::size_t rowSize = 1;
    bool anyLong = false;
    columns_.resize(static_cast<std::size_t>(count));
    values_.resize(columns_.size());
    for (std::size_t n = 0; n < columns_.size(); ++n) {
      SQLCHAR name[256];
      SQLSMALLINT length, type, digits, nullable;
      SQLULEN size = 0;
      if (!SQL_SUCCEEDED(SQLDescribeCol(statement_, static_cast<SQLUSMALLINT>(n + 1), name, sizeof name, &length, &type, &size,
                                        &digits, &nullable)))
        return false;
      columns_[n] = shape(type, size);
      anyLong = anyLong || columns_[n].size == 0;
      rowSize += columns_[n].size;
    }
    capacity_ = anyLong ? 1 : std::clamp<std::size_t>((std::size_t{1} << 18) / rowSize, 1, 1000);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<void*>(capacity_), 0);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROWS_FETCHED_PTR, &fetched_, 0);
    for (std::size_t n = 0; n < columns_.size(); ++n) {
      Bound& c = columns_[n];
      if (c.size == 0) continue;
      c.data.resize(c.size * capacity_);
      c.lengths.resize(capacity_);
      if (!SQL_SUCCEEDED(SQLBindCol(statement_, static_cast<SQLUSMALLINT>(n + 1), c.type, c.data.data(),
                                    static_cast<SQLLEN>(c.size), c.lengths.data())))
        return false;
    }
    return true;
  }

  // 0 when every row has been read.
  SQLRETURN read(const RowReader& row) {
    for (;;) {
      const SQLRETURN rc = SQLFetch(statement_);
      if (rc == SQL_NO_DATA) return 0;
      if (!SQL_SUCCEEDED(rc)) return rc;
      for (std::size_t r = 0; r < fetched_; ++r) {
        for (std::size_t n = 0; n < columns_.size(); ++n)
          if (!take(n, r)) return SQL_ERROR;
        row(values_);
      }
    }
  }

 private:
  struct Bound {
    SQLSMALLINT type;
    std::size_t size;  // 0: a long text, read in pieces
    std::vector<char> data{};
    std::vector<SQLLEN> lengths{};
  };

  static Bound shape(SQLSMALLINT type, SQLULEN size) {
    switch (type) {
      case SQL_BIT: case SQL_TINYINT: case SQL_SMALLINT: case SQL_INTEGER: case SQL_BIGINT: return {SQL_C_SBIGINT, 8};
      case SQL_REAL: case SQL_FLOAT: case SQL_DOUBLE: return {SQL_C_DOUBLE, 8};
      case SQL_TYPE_DATE: case SQL_TYPE_TIMESTAMP: return {SQL_C_TYPE_TIMESTAMP, sizeof(SQL_TIMESTAMP_STRUCT)};
      case SQL_DECIMAL: case SQL_NUMERIC: return {SQL_C_CHAR, size + 4};
      case SQL_CHAR: case SQL_VARCHAR: case SQL_WCHAR: case SQL_WVARCHAR:
        if (size <= 1024) return {SQL_C_CHAR, size + 1};
        break;
      default: break;
    }
    const bool bytes = type == SQL_LONGVARBINARY || type == SQL_VARBINARY || type == SQL_BINARY;
    return {static_cast<SQLSMALLINT>(bytes ? SQL_C_BINARY : SQL_C_CHAR), 0};
  }

  bool take(std::size_t n, std::size_t r) {
    Bound& c = columns_[n];
    Value& v = values_[n];
    if (c.size == 0) return takeLong(n);
    v.null = c.lengths[r] == SQL_NULL_DATA;
    const char* at = c.data.data() + r * c.size;
    if (c.type == SQL_C_SBIGINT) {
      if (v.null) v.i = 0;
      else std::memcpy(&v.i, at, sizeof v.i);
      v.d = static_cast<double>(v.i);
    } else if (c.type == SQL_C_DOUBLE) {
      if (v.null) v.d = 0;
      else std::memcpy(&v.d, at, sizeof v.d);
      v.i = static_cast<std::int64_t>(v.d);
    } else if (c.type == SQL_C_TYPE_TIMESTAMP) {
      v.t = 0;
      if (v.null) return true;  // the zero date reads as NULL
      SQL_TIMESTAMP_STRUCT s;
      std::memcpy(&s, at, sizeof s);
      const auto i16 = [](auto x) { return static_cast<std::int16_t>(x); };
      if (s.month) v.t = Date_RecordToSeconds({s.year, i16(s.month), i16(s.day), i16(s.hour), i16(s.minute), i16(s.second)});
    } else {
      const auto length = v.null ? 0 : std::min(static_cast<std::size_t>(c.lengths[r]), c.size - 1);
      v.s.assign(at, length);
      v.i = length ? static_cast<unsigned char>(*at) : 0;
      if (length && (std::isdigit(static_cast<unsigned char>(*at)) || *at == '-')) number(v);
    }
    return true;
  }
  static void number(Value& v) {  // decimals and counts that the server gives as text
    v.d = std::strtod(v.s.c_str(), nullptr);
    if (v.s.size() > 1) v.i = static_cast<std::int64_t>(v.d);
  }
  bool takeLong(std::size_t n) {
    Value& v = values_[n];
    v.s.clear();
    for (std::vector<char> piece(1 << 16);;) {
      SQLLEN left = 0;
      const SQLRETURN rc = SQLGetData(statement_, static_cast<SQLUSMALLINT>(n + 1), columns_[n].type, piece.data(),
                                      static_cast<SQLLEN>(piece.size()), &left);
      if (rc == SQL_NO_DATA) return true;
      if (!SQL_SUCCEEDED(rc)) return false;
      v.null = left == SQL_NULL_DATA;
      if (v.null) return true;
      const std::size_t room = piece.size() - (columns_[n].type == SQL_C_CHAR ? 1 : 0);
      v.s.append(piece.data(), left == SQL_NO_TOTAL ? room : std::min(static_cast<std::size_t>(left), room));
      if (rc == SQL_SUCCESS) return true;
      if (left != SQL_NO_TOTAL) piece.resize(static_cast<std::size_t>(left) + 1);  // the rest at once
    }
  }

  SQLHSTMT statement_;
  std::vector<Bound> columns_;
  std::vector<Value> values_;
  std::size_t capacity_ = 1;
  SQLULEN fetched_ = 0;
};

bool begins(std::string_view text, std::string_view word) { return text.substr(0, word.size()) == word; }
bool onlyReads(std::string_view text) { return begins(text, "SELECT") || begins(text, "SHOW"); }
}  // namespace

Value Arg(std::int64_t i) { return {.i = i}; }
Value Arg(double d) { return {.d = d, .type = Sql::Double}; }
Value Arg(std::string_view s) { return {.s = std::string(s), .type = Sql::VarChar}; }
Value Arg_Date(Seconds1904 t) { return {.t = t, .type = Sql::Date}; }
Value Arg_DateTime(Seconds1904 t) { return {.t = t, .type = Sql::DateTime}; }

Connection::~Connection() { close(); }

Rc Connection::open(SqlErrorList& e, const SqlConnectionParams& params) {
  close();
  const SQLHENV env = environment(e);
  if (!env) return -1;
  SQLHDBC made = SQL_NULL_HDBC;
  if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_DBC, env, &made))) {
    diagnose(SQL_HANDLE_ENV, env, "SQLAllocHandle Error on Connection Handle", e);
    return -1;
  }
  const SQLRETURN rc = SQLConnect(made, chars(params.dataSourceName.view()), SQL_NTS, chars(params.userName.view()), SQL_NTS,
                                  chars(params.password.view()), SQL_NTS);
  if (!SQL_SUCCEEDED(rc)) {
    diagnose(SQL_HANDLE_DBC, made, "Error connecting to database.", e);
    SQLFreeHandle(SQL_HANDLE_DBC, made);
    return static_cast<Rc>(rc);
  }
  handle_ = made;
  login = params;
  inTransaction = workLost = false;
  lastUsed_ = steadySeconds();
  // Dates may be zero, and texts are Windows-1252 on both sides.
  std::string charset;
  if (!SqlSucceeded(run(e, "SET SESSION sql_mode='STRICT_TRANS_TABLES,NO_ENGINE_SUBSTITUTION'")) ||
      !SqlSucceeded(setLockWait(e, lockWait)) ||
      !SqlSucceeded(rows(e, "SELECT @@character_set_client", {}, [&](std::span<const Value> v) { charset = v[0].s; }))) {
    close();
    return -1;
  }
  if (charset != "latin1") {
    AddProgramErrorToErrorList(e, "The data source must use the character set latin1 (CHARSET=latin1).");
    close();
    return -1;
  }
  return 0;
}

void Connection::close() {
  if (handle_) {
    SQLDisconnect(handle_);
    SQLFreeHandle(SQL_HANDLE_DBC, handle_);
  }
  handle_ = nullptr;
  inTransaction = workLost = false;
}

Rc Connection::setLockWait(SqlErrorList& e, int seconds) {
  lockWait = seconds;
  return run(e, "SET SESSION innodb_lock_wait_timeout=" + std::to_string(seconds));
}

// The connection is there, and may have been idle for so long that the server or a firewall has closed it.
Rc Connection::ready(SqlErrorList& e, std::string_view text) {
  if (!handle_) return AddProgramErrorToErrorList(e, "No database is open."), Rc{-1};
  if (workLost && text != "ROLLBACK") return AddProgramErrorToErrorList(e, lostWork), Rc{-1};
  const std::int64_t idle = steadySeconds() - std::exchange(lastUsed_, steadySeconds());
  if (idle < 60 || inTransaction || onlyReads(text)) return 0;
  return rows(e, "SELECT 1", {}, [](auto) {});  // reconnects when it has to
}

// After a failure: whether the statement may be sent again, over a new connection.
bool Connection::lost(SqlErrorList& e, bool repeatable) {
  if (e.state == "40001" || e.native == "1213") {  // a deadlock: the server has undone the whole transaction
    workLost = inTransaction;
    inTransaction = false;
    return false;
  }
  SQLUINTEGER dead = 0;
  const bool gone = NativeErrorToErrorCode(e) == 0 || e.native == "5014" || e.state == "08S01" ||
                    (SQL_SUCCEEDED(SQLGetConnectAttr(handle_, SQL_ATTR_CONNECTION_DEAD, &dead, 0, nullptr)) && dead == SQL_CD_TRUE);
  if (!gone) return false;
  if (this != &SqlDefaultConnection) return close(), false;  // whoever opened it decides
  const bool working = std::exchange(inTransaction, false);
  const SqlErrorList first = e;
  SqlErrorList again;
  if (!SqlSucceeded(open(again, SqlConnectionParams(login)))) {
    WarningBox("Lost connection to server. Please contact your network administrator.");
    workLost = working;
    return false;
  }
  e = first;
  if (!working) return repeatable;
  workLost = true;
  WarningBox(lostWork);
  return false;
}

Rc Connection::execute(SqlErrorList& e, std::string_view text, std::span<const Value> args, std::int64_t* changed,
                       const RowReader* row) {
  if (const Rc rc = ready(e, text); !SqlSucceeded(rc)) return rc;
  for (bool again = false;; again = true) {
    if (sqlFault && sqlFault(text)) return e = {std::string(text), "The server refused the statement.", "HY000", "1105"}, Rc{-1};
    bool handedOut = false;
    {
      Statement statement(handle_, e);
      if (!statement) return -1;
      Parameters parameters(args.size());
      SQLRETURN rc = parameters.bind(statement, args) ? SQLExecDirect(statement, chars(text), static_cast<SQLINTEGER>(text.size())) : SQL_ERROR;
      if (rc == SQL_NO_DATA) rc = SQL_SUCCESS;  // an UPDATE or DELETE that found nothing
      if (SQL_SUCCEEDED(rc) && row) {
        Result result(statement);
        const RowReader reader = [&](std::span<const Value> values) { handedOut = true; (*row)(values); };
        rc = result.describe() ? result.read(reader) : SQL_ERROR;
      }
      if (SQL_SUCCEEDED(rc)) {
        SQLLEN rowsChanged = 0;
        if (changed && SQL_SUCCEEDED(SQLRowCount(statement, &rowsChanged))) *changed = rowsChanged;
        return 0;
      }
      diagnose(SQL_HANDLE_STMT, statement, text, e);
    }
    if (!lost(e, onlyReads(text) && !again && !handedOut)) return -1;
  }
}

Rc Connection::run(SqlErrorList& e, std::string_view text, std::span<const Value> args, std::int64_t* rowsChanged) {
  return execute(e, text, args, rowsChanged, nullptr);
}

Rc Connection::rows(SqlErrorList& e, std::string_view text, std::span<const Value> args, const RowReader& row) {
  return execute(e, text, args, nullptr, &row);
}

Rc Connection::repeat(SqlErrorList& e, std::string_view text, std::size_t count, const std::function<bool(std::span<Value>)>& next) {
  if (const Rc rc = ready(e, text); !SqlSucceeded(rc)) return rc;
  {
    Statement statement(handle_, e);
    if (!statement) return -1;
    std::vector<Value> values(count);
    Parameters parameters(count);
    SQLRETURN rc = SQLPrepare(statement, chars(text), static_cast<SQLINTEGER>(text.size()));
    while (SQL_SUCCEEDED(rc) && next(values)) {
      if (sqlFault && sqlFault(text)) return e = {std::string(text), "The server refused the statement.", "HY000", "1105"}, Rc{-1};
      rc = parameters.bind(statement, values) ? SQLExecute(statement) : SQL_ERROR;
      if (rc == SQL_NO_DATA) rc = SQL_SUCCESS;
    }
    if (SQL_SUCCEEDED(rc)) return 0;
    diagnose(SQL_HANDLE_STMT, statement, text, e);
  }
  lost(e, false);
  return -1;
}

Rc SqlStartTransaction(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (c.inTransaction) return 0;
  c.workLost = false;
  const Rc rc = c.run(e, "START TRANSACTION");
  if (SqlSucceeded(rc)) c.inTransaction = true;
  return rc;
}

Rc SqlCommit(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (std::exchange(c.workLost, false)) return AddProgramErrorToErrorList(e, lostWork), Rc{-1};
  if (!c.inTransaction) return 0;
  const Rc rc = c.run(e, "COMMIT");
  if (SqlSucceeded(rc)) c.inTransaction = false;
  return rc;
}

Rc SqlRollback(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (std::exchange(c.workLost, false)) return 0;  // the server has done it
  if (!c.inTransaction) return -1;
  const Rc rc = c.run(e, "ROLLBACK");
  if (SqlSucceeded(rc)) c.inTransaction = false;
  return rc;
}

Rc SqlCommitIfInTransaction(SqlErrorList& e) { return SqlCommit(e); }

AllOrNothing::AllOrNothing(Connection& connection) : connection_(connection) {
  if (connection.inTransaction) savepoint_ = ++connection.savepoints_;
  begun_ = connection.run(beginning_, savepoint_ ? "SAVEPOINT s" + std::to_string(savepoint_) : "START TRANSACTION");
  open_ = SqlSucceeded(begun_);
  if (open_) connection.inTransaction = true;
  else blocked_ = !std::exchange(connection.workLost, true);  // nothing of this scope may be written on its own
}

Rc AllOrNothing::commit(SqlErrorList& e) {
  if (!SqlSucceeded(begun_)) return e = beginning_, begun_;
  const Rc rc = connection_.run(e, savepoint_ ? "RELEASE SAVEPOINT s" + std::to_string(savepoint_) : "COMMIT");
  if (!SqlSucceeded(rc)) return rc;
  open_ = false;
  if (!savepoint_) connection_.inTransaction = false;
  return rc;
}

AllOrNothing::~AllOrNothing() {
  if (savepoint_) --connection_.savepoints_;
  if (blocked_) connection_.workLost = false;
  if (!open_) return;
  if (connection_.workLost) {  // the server has undone it. Whoever began an outer transaction has still to learn it
    if (!savepoint_) connection_.workLost = false;
    return;
  }
  SqlErrorList ignored;
  const Rc rc = connection_.run(ignored, savepoint_ ? "ROLLBACK TO SAVEPOINT s" + std::to_string(savepoint_) : "ROLLBACK");
  if (!savepoint_ && SqlSucceeded(rc)) connection_.inTransaction = false;
}
