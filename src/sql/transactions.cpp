// Transactions: what belongs together is written together.
#include <utility>

#include "sql/connection.h"

Rc SqlStartTransaction(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (c.inTransaction) return 0;
  if (const Rc rc = c.mayEndTransaction(e); !SqlSucceeded(rc)) return rc;  // the scope's own was lost
  c.workLost = false;
  const Rc rc = c.run(e, "START TRANSACTION");
  if (SqlSucceeded(rc)) c.inTransaction = true;
  return rc;
}

Rc SqlCommit(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (const Rc rc = c.mayEndTransaction(e); !SqlSucceeded(rc)) return rc;
  if (std::exchange(c.workLost, false)) {
    AddProgramErrorToErrorList(e, SqlLostWork);
    return -1;
  }
  if (!c.inTransaction) return 0;
  const Rc rc = c.run(e, "COMMIT");
  if (SqlSucceeded(rc)) return rc;
  SqlErrorList ignored;
  SqlRollback(ignored);  // or the next commit would keep what the user is told is lost
  return rc;
}

Rc SqlRollback(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (const Rc rc = c.mayEndTransaction(e); !SqlSucceeded(rc)) return rc;
  if (std::exchange(c.workLost, false)) return 0;  // the server has done it
  if (!c.inTransaction) return -1;
  const Rc rc = c.run(e, "ROLLBACK");
  return std::exchange(c.workLost, false) ? Rc{0} : rc;
}

Rc SqlCommitIfInTransaction(SqlErrorList& e) { return SqlCommit(e); }

AllOrNothing::AllOrNothing(Connection& connection)
    : connection_(connection),
      depth_(connection.scopes_ + 1),
      savepoint_(connection.inTransaction || connection.inScope() ? "SAVEPOINT s" + std::to_string(depth_) : "") {
  SqlErrorList e;
  begun_ = SqlSucceeded(connection.mayWrite(e)) &&
           SqlSucceeded(connection.control(e, savepoint_.empty() ? "START TRANSACTION" : savepoint_));
  ++connection.scopes_;
  if (begun_) {
    connection.inTransaction = true;
  } else if (!connection.spoilt_) {  // nothing of this scope may be written on its own
    connection.spoilt_ = depth_;
    connection.refusal_ = e;
  }
}

Rc AllOrNothing::commit(SqlErrorList& e) {
  if (committed_) return 0;
  Rc rc = connection_.mayWrite(e);
  if (SqlSucceeded(rc)) rc = connection_.control(e, savepoint_.empty() ? "COMMIT" : "RELEASE " + savepoint_);
  committed_ = SqlSucceeded(rc);
  if (committed_) leave();
  return rc;
}

void AllOrNothing::leave() {
  --connection_.scopes_;
  if (connection_.spoilt_ == depth_) connection_.spoilt_ = 0;
}

AllOrNothing::~AllOrNothing() {
  if (committed_) return;
  leave();
  if (!begun_) return;
  SqlErrorList ignored;
  if (connection_.inTransaction)
    connection_.control(ignored, savepoint_.empty() ? "ROLLBACK" : "ROLLBACK TO " + savepoint_);
  if (savepoint_.empty()) connection_.workLost = false;  // whoever began an outer transaction has still to learn it
}

OneMoment::OneMoment(Connection& connection)
    : connection_(connection),
      own_(connection.moment_ == Connection::Moment::None && !connection.inTransaction && !connection.workLost &&
           !connection.inScope()) {
  if (!own_) return;
  SqlErrorList e;
  const bool held = SqlSucceeded(connection.control(e, "SET TRANSACTION ISOLATION LEVEL REPEATABLE READ")) &&
                    SqlSucceeded(connection.control(e, "START TRANSACTION WITH CONSISTENT SNAPSHOT, READ ONLY"));
  connection.moment_ = held ? Connection::Moment::Held : Connection::Moment::Lost;
  connection.refusal_ = e;
}

OneMoment::~OneMoment() {
  if (!own_) return;
  connection_.moment_ = Connection::Moment::None;
  SqlErrorList ignored;
  connection_.control(ignored, "ROLLBACK");
}
