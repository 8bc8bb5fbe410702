// What was read with a lock is still as it was read when it is saved, or the user is asked.
#include "sql/held_reads.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "sql/connection.h"
#include "sql/lock_holder.h"
#include "sql/names.h"
#include "sql/odbc.h"

namespace {
bool isAside = false;

Rc refusePlace(SqlErrorList& e, std::string_view text) {
  e = {std::string(text), "Another user holds these rows.", "HY000", "1205"};
  return -1;
}

// The name of the lock that stands for a place. The server may have several districts, and takes only short names.
constexpr const char* placeName = "MD5(CONCAT(DATABASE(),' ',?))";
}  // namespace

std::string HolderNote_Text(std::string_view table, std::int64_t key, std::string_view user) {
  return std::string(table) + Fmt(" %lld ", static_cast<long long>(key)) + Str_UpperCopy(user);
}

ReadAside::ReadAside() { isAside = true; }
ReadAside::~ReadAside() { isAside = false; }

Rc Connection::holdPlace(SqlErrorList& e, std::string_view table, std::string_view which) {
  std::vector<Value> names{Arg(table), Arg(std::string(table).append(which))};
  if (std::ranges::count(places_, names[1].s, &Value::s)) return 0;
  std::string take = Fmt("GET_LOCK(%s,%s)", placeName, lockWait ? "0.5" : "0");
  if (which.empty()) {  // with notes, so that others learn who has the whole table, or at least his computer
    take = Fmt("IF(%s=1,1+0*COALESCE(GET_LOCK(%s,0)+GET_LOCK(%s,0),0),0)", take.c_str(), placeName, placeName);
    for (const std::string& user : {Locks_User(), std::string()}) names.push_back(Arg(HolderNote_Text(table, 0, user)));
  }
  const std::string text = Fmt("SELECT IF(COALESCE(IS_USED_LOCK(%s),CONNECTION_ID())=CONNECTION_ID() OR %d,%s,0)",
                               placeName, which.empty(), take.c_str());
  HeldRead place{.text = text, .args = names, .isPlace = true};
  bool held = false;
  const Rc rc = rows(e, text, names, [&](std::span<const Value> row) {
    held = row[0].i == 1;
    place.add(row);
  });
  if (!SqlSucceeded(rc)) return rc;
  if (!held) return refusePlace(e, text);
  places_.insert(places_.end(), names.begin() + 1, names.end());
  if (!written_) held_.push_back(std::move(place));
  return 0;
}

void Connection::transactionBegun() {
  inTransaction = true;
  written_ = isMarked_ = false;
  added_ = {};
  deletedFrom_.clear();
  held_.clear();
  heldWhat_.clear();
}

void Connection::transactionEnded() {
  inTransaction = written_ = false;
  lockedRows_.clear();
  held_.clear();
  if (places_.empty()) return;
  std::string text;
  for (std::size_t n = 0; n < places_.size(); ++n) text += Fmt("%s RELEASE_LOCK(%s)", n ? "," : "DO", placeName);
  sql_detail::Parameters names(places_.size());
  names.add(places_);
  places_.clear();
  SqlErrorList ignored;  // they end with the connection, too
  send(ignored, text, names, nullptr, nullptr);
}

void Connection::HeldRead::add(std::span<const Value> row) {
  std::uint64_t one = 0;
  const auto mix = [&](std::uint64_t part) { one = (one ^ part) * 0x9E3779B97F4A7C15U + (one >> 29); };
  for (const Value& v : row) {
    mix(v.null);
    mix(static_cast<std::uint64_t>(v.i));
    mix(std::hash<double>{}(v.d));
    mix(std::hash<std::string_view>{}(v.s));
    mix(static_cast<std::uint64_t>(v.t));
  }
  found += one;
  ++rows;
}

// Whoever holds rows also reads, without locks, what belongs to them and is saved with them.
bool Connection::isHeld(std::string_view text) const {
  constexpr std::size_t enough = 200;  // a long run through the school
  if (!inTransaction || written_) return false;
  const bool belongs = !isAside && !held_.empty() && held_.size() < enough;
  return text.ends_with(" FOR UPDATE") || (belongs && text.starts_with("SELECT `"));
}

// Runs a statement, and remembers it. Repeated, it stands for what was read last.
Rc Connection::hold(SqlErrorList& e, std::string_view text, std::span<const Value> args, const RowReader& row) {
  HeldRead read{.text = std::string(text), .args = {args.begin(), args.end()}};
  const RowReader reader = [&](std::span<const Value> values) {
    read.add(values);
    row(values);
  };
  const Rc rc = execute(e, text, args, nullptr, &reader);
  if (!SqlSucceeded(rc)) return rc;
  std::erase_if(held_, [&](const HeldRead& former) { return former.text == read.text && former.args == read.args; });
  held_.push_back(std::move(read));
  return rc;
}

void Connection::noteLockedRows(std::string_view table, const std::string& which, std::int64_t rows) {
  lockedRows_[SqlName(table)][which] = rows;
  if (written_ || held_.empty()) return;
  held_.back().table = SqlName(table);
  held_.back().which = which;
}

std::optional<std::int64_t> Connection::lockedRows(std::string_view table, const std::string& which) const {
  const auto found = lockedRows_.find(SqlName(table));
  if (found == lockedRows_.end() || !found->second.contains(which)) return {};
  return found->second.at(which);
}

Rc Connection::readAgain(SqlErrorList& e) {
  Rc rc = 0;
  for (std::size_t n = 0; n < held_.size() && SqlSucceeded(rc); ++n) {
    HeldRead& read = held_[n];
    const std::uint64_t former = std::exchange(read.found, 0);
    read.rows = 0;
    sql_detail::Parameters parameters(read.args.size());
    parameters.add(read.args);
    const RowReader reader = [&](std::span<const Value> values) { read.add(values); };
    rc = send(e, read.text, parameters, nullptr, &reader);
    const bool isSame = read.found == former;
    read.overtaken |= !isSame;
    if (!read.table.empty()) lockedRows_[read.table][read.which] = read.rows;
    if (!read.isPlace || !SqlSucceeded(rc)) continue;
    if (!isSame) return refusePlace(e, read.text);
    places_.insert(places_.end(), read.args.begin() + 1, read.args.end());
  }
  return rc;
}

// A transaction that has ended begins again: its locks are taken, its scopes are open.
Rc Connection::resume(SqlErrorList& e) {
  const std::vector<HeldRead> before = held_;
  Rc rc = send(e, "START TRANSACTION");
  if (SqlSucceeded(rc)) rc = readAgain(e);
  std::ranges::fill(marks_, 0);
  isMarked_ = written_ = false;
  inTransaction = SqlSucceeded(rc);
  workLost = !inTransaction;
  if (inTransaction) return rc;
  SqlErrorList ignored;
  send(ignored, "ROLLBACK");
  transactionEnded();
  held_ = before;
  return rc;
}

// The savepoint to which a refused save goes back tells, too, whether the connection still has the transaction.
bool Connection::isAsRead() {
  if (!inTransaction) return false;
  SqlErrorList ignored;
  const std::string savepoint = Fmt("SAVEPOINT s%d", ++savepoints_);
  isMarked_ = SqlSucceeded(send(ignored, savepoint));
  if (!written_) {  // without a word: whoever asks locks the rows again, and tells the user if that fails
    const bool isHere = isMarked_ || SqlSucceeded(control(ignored, SqlQuietQuestion));
    return isHere && inTransaction && std::ranges::none_of(held_, &HeldRead::overtaken);
  }
  if (isMarked_) return true;
  inTransaction = false;  // the window has written as it opened: that can't be done again here, but nobody misses it
  recovered(ignored, savepoint);
  return false;
}

Rc Connection::mayOvertake(SqlErrorList& e) {
  if (std::ranges::none_of(held_, &HeldRead::overtaken)) return 0;
  if (!AskToReplaceOthersChanges(heldWhat_.empty() ? "this data" : heldWhat_)) {
    AddProgramErrorToErrorList(e, SqlDeclined);
    return -1;
  }
  for (HeldRead& read : held_) read.overtaken = false;
  return 0;
}

Rc Connection::mayChange(SqlErrorList& e) {
  Rc rc = this == &SqlDefaultConnection && !written_ && sqlMayChange ? sqlMayChange(e) : Rc{0};
  if (SqlSucceeded(rc) && std::ranges::find(marks_, 0) != marks_.end()) {
    if (!isMarked_) rc = control(e, Fmt("SAVEPOINT s%d", ++savepoints_));
    if (SqlSucceeded(rc)) std::ranges::replace(marks_, 0, savepoints_);
    isMarked_ = SqlSucceeded(rc);
  }
  return SqlSucceeded(rc) ? mayOvertake(e) : rc;
}

void Connection::noteChange(std::string_view text) {
  written_ |= inTransaction;
  isMarked_ = false;
  if (text.starts_with("DELETE")) deletedFrom_ += text;
}

void Connection::noteAddedRow(std::string_view table, std::string_view key, std::vector<Value> args) {
  if (!inTransaction || deletedFrom_.find(SqlName(table)) != deletedFrom_.npos) return;  // it may have been there
  added_.text = "SELECT 1 FROM " + SqlName(table) + " WHERE " + std::string(key) + " LOCK IN SHARE MODE";
  added_.args = std::move(args);
}

// After a commit whose answer was lost. The server may still be at it: the read waits.
bool Connection::isCommitted() {
  if (added_.text.empty()) return false;
  sql_detail::Parameters parameters(added_.args.size());
  parameters.add(added_.args);
  SqlErrorList ignored;
  bool isThere = false;
  const RowReader found = [&](auto) { isThere = true; };
  return SqlSucceeded(send(ignored, added_.text, parameters, nullptr, &found)) && isThere;
}

Rc Connection::holdAgain(SqlErrorList& e, std::string_view what) {
  heldWhat_ = what;
  if (!inTransaction && !inScope()) {
    workLost = workLost && !held_.empty();
    Rc rc = held_.empty() ? Rc{0} : control(e, SqlQuietQuestion);
    if (SqlSucceeded(rc) && !held_.empty()) rc = resume(e);
    if (!SqlSucceeded(rc)) return rc;
  }
  return mayOvertake(e);
}

Rc Connection::commitEdits(SqlErrorList& e, bool goOn) {
  const std::vector<HeldRead> asRead = held_;
  std::vector<HeldRead> asWritten;
  SqlErrorList ignored;
  if (goOn && inTransaction && SqlSucceeded(readAgain(ignored))) asWritten = held_;
  const Rc rc = SqlCommit(e);
  if (inScope() || asRead.empty() || heldWhat_.empty()) return rc;  // of a command that will not try again
  held_ = SqlSucceeded(rc) ? asWritten : asRead;
  for (HeldRead& read : held_) read.overtaken = false;
  if (!SqlSucceeded(rc))
    workLost = true;
  else if (!held_.empty())
    resume(ignored);  // if others are quicker, the next holdAgain() tries once more
  return rc;
}

void Connection::giveUp() {
  SqlErrorList ignored;
  if (!SqlSucceeded(mayEndTransaction(ignored))) return;
  const bool working = std::exchange(inTransaction, false);
  workLost = false;
  held_.clear();
  if (working) run(ignored, "ROLLBACK");
}
