// Transactions: what belongs together is written together.
#include <utility>

#include "sql/connection.h"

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
  if (std::exchange(c.workLost, false)) return AddProgramErrorToErrorList(e, SqlLostWork), Rc{-1};
  if (!c.inTransaction) return 0;
  const Rc rc = c.run(e, "COMMIT");
  if (SqlSucceeded(rc))
    c.inTransaction = false;
  else
    c.workLost = false;  // it is over, and the caller knows
  return rc;
}

Rc SqlRollback(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (std::exchange(c.workLost, false)) return 0;  // the server has done it
  if (!c.inTransaction) return -1;
  const Rc rc = c.run(e, "ROLLBACK");
  if (SqlSucceeded(rc)) c.inTransaction = false;
  return std::exchange(c.workLost, false) ? Rc{0} : rc;
}

Rc SqlCommitIfInTransaction(SqlErrorList& e) { return SqlCommit(e); }

AllOrNothing::AllOrNothing(Connection& connection) : connection_(connection) {
  if (connection.inTransaction) savepoint_ = ++connection.savepoints_;
  begun_ = connection.run(beginning_, savepoint_ ? "SAVEPOINT s" + std::to_string(savepoint_) : "START TRANSACTION");
  open_ = SqlSucceeded(begun_);
  if (open_)
    connection.inTransaction = true;
  else
    blocked_ = !std::exchange(connection.workLost, true);  // nothing of this scope may be written on its own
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
  const Rc rc =
      connection_.run(ignored, savepoint_ ? "ROLLBACK TO SAVEPOINT s" + std::to_string(savepoint_) : "ROLLBACK");
  if (!savepoint_ && SqlSucceeded(rc)) connection_.inTransaction = false;
}
