// Transactions: what belongs together is written together.
#include <algorithm>
#include <utility>

#include "sql/connection.h"
#include "sql/names.h"

Rc SqlStartTransaction(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (c.inTransaction) return 0;
  if (const Rc rc = c.mayEndTransaction(e); !SqlSucceeded(rc)) return rc;  // the scope's own was lost
  c.workLost = false;
  const Rc rc = c.run(e, "START TRANSACTION");
  if (SqlSucceeded(rc)) c.transactionBegun();
  return rc;
}

Rc SqlCommit(SqlErrorList& e) {
  Connection& c = SqlDefaultConnection;
  if (const Rc rc = c.mayEndTransaction(e); !SqlSucceeded(rc)) return rc;
  if (c.workLost) {
    const bool isMissed = c.done_ == Connection::Done::Changed;
    c.giveUp();
    if (isMissed) AddProgramErrorToErrorList(e, SqlLostWork);
    return isMissed ? -1 : 0;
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
  if (!c.inTransaction && !c.workLost) return -1;
  const Rc rc = c.inTransaction ? c.run(e, "ROLLBACK") : Rc{0};
  c.giveUp();
  return rc;
}

Rc SqlCommitIfInTransaction(SqlErrorList& e) { return SqlCommit(e); }

void Connection::transactionBegun() {
  inTransaction = true;
  isMarked_ = false;
  done_ = Done::Nothing;
  added_.clear();
  deletedFrom_.clear();
}

void Connection::giveUp() {
  SqlErrorList ignored;
  if (!SqlSucceeded(mayEndTransaction(ignored))) return;
  if (inTransaction) run(ignored, "ROLLBACK");
  transactionEnded();
  workLost = false;
}

Rc Connection::mayChange(SqlErrorList& e) {
  if (inTransaction) done_ = Done::Changed;  // also if it gets lost on its way
  if (std::ranges::find(marks_, 0) == marks_.end()) return 0;
  const Rc rc = isMarked_ ? Rc{0} : control(e, Fmt("SAVEPOINT s%d", ++savepoints_));
  isMarked_ = SqlSucceeded(rc);
  if (isMarked_) std::ranges::replace(marks_, 0, savepoints_);
  return rc;
}

void Connection::noteChange(std::string_view text) {
  isMarked_ = false;
  if (text.starts_with("DELETE")) deletedFrom_ += text;
}

void Connection::noteAddedRow(std::string_view table, std::string_view key, std::vector<Value> args) {
  if (!inTransaction || deletedFrom_.find(SqlName(table)) != deletedFrom_.npos) return;  // it may have been there
  added_ = "SELECT 1 FROM " + SqlName(table) + " WHERE " + std::string(key) + " LOCK IN SHARE MODE";
  addedKey_ = std::move(args);
}

// A savepoint is sent when the scope first writes, and one serves all scopes that have begun since the last write.
AllOrNothing::AllOrNothing(Connection& connection)
    : connection_(connection),
      depth_(connection.scopes_ + 1),
      isOwn_(!connection.inTransaction && !connection.inScope()),
      hasChanged_(connection.done_ == Connection::Done::Changed) {
  SqlErrorList e;
  begun_ = SqlSucceeded(connection.mayWrite(e)) &&
           (isOwn_ ? SqlSucceeded(connection.control(e, "START TRANSACTION")) : SqlSucceeded(connection.isWhole(e)));
  ++connection.scopes_;
  if (isOwn_ && begun_) connection.transactionBegun();
  if (!isOwn_) connection.marks_.push_back(0);
  if (begun_ || connection.spoilt_) return;
  connection.spoilt_ = depth_;  // nothing of this scope may be written on its own
  connection.refusal_ = e;
}

Rc AllOrNothing::commit(SqlErrorList& e) {
  if (committed_) return 0;
  Rc rc = connection_.mayWrite(e);
  if (SqlSucceeded(rc)) rc = isOwn_ ? connection_.control(e, "COMMIT") : connection_.isWhole(e);
  committed_ = SqlSucceeded(rc);
  if (committed_) leave();
  return rc;
}

int AllOrNothing::leave() {  // the savepoint to which it would go back
  --connection_.scopes_;
  if (connection_.spoilt_ == depth_) connection_.spoilt_ = 0;
  if (isOwn_) return 0;
  const int mark = connection_.marks_.back();
  connection_.marks_.pop_back();
  return mark;
}

AllOrNothing::~AllOrNothing() {
  if (committed_) return;
  const int mark = leave();
  if (!begun_) return;
  if (isOwn_) connection_.giveUp();  // whoever began an outer transaction has still to learn of a loss
  SqlErrorList ignored;
  if (!mark || !connection_.inTransaction || !SqlSucceeded(connection_.control(ignored, Fmt("ROLLBACK TO s%d", mark))))
    return;
  if (!hasChanged_) connection_.done_ = Connection::Done::Locked;
  connection_.savepoints_ = mark;
  connection_.isMarked_ = true;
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
