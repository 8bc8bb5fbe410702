#pragma once
// For subjects that many desks have open at the same time: they are locked only while one of them saves, or while a
// command changes many records. By then others may have stored something else than what is shown.
#include <algorithm>
#include <array>
#include <functional>
#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "sql/locks.h"

using LockedSubjects = std::vector<const TableName*>;  // their lock tables

// For commands. Waits for another desk's save. When somebody has a subject for longer, the user is told who that is.
// Lock first, then read.
class SaveLock {
 public:
  explicit SaveLock(const LockedSubjects&);
  bool held() const { return held_; }

 private:
  std::list<TableLock> locks_;
  bool held_ = true;
};

// For the save of a window, whole or not at all: waits and tells as SaveLock does, but takes two trips to the server,
// and ends with the connection, so that a program that crashes locks nobody out.
class LockedSave {
 public:
  explicit LockedSave(const LockedSubjects&);
  bool held() const { return writing_.has_value(); }
  Rc commit(SqlErrorList& e) { return writing_->commit(e); }

 private:
  std::optional<AllOrNothing> writing_;
};

// Where two desks have changed the same. The user is asked whether his own replaces it; what only he has changed is
// stored in either case.
struct Overlap {
  bool keepsTheirs = false;  // he has said No
  bool found = false;
  std::string inUse;  // what he has deleted has got records since: a name a line
};
bool AskToReplace(const Overlap&, const std::string& what);

// `join` makes what is to be stored out of the latest, and tells the overlap; then the user is asked. `write` takes
// both; what it writes is kept whole or not at all. The answer is what has been stored, and is to be shown; none:
// nothing, and the user knows. While he answers, nobody is locked out.
template <class Read, class Join, class Write, class Latest = typename std::invoke_result_t<Read>::value_type,
          class Joined = std::decay_t<std::invoke_result_t<Join, const Latest&, Overlap&>>>
std::optional<Joined> SaveJoined(const LockedSubjects& subjects, const Read& read, const Join& join, const Write& write,
                                 const std::string& what, std::string_view failure) {
  Overlap both;
  for (std::optional<Latest> agreed;;) {
    SqlErrorList errors;
    std::optional<Joined> joined;
    Rc rc = 0;
    {
      LockedSave saving(subjects);
      std::optional<Latest> latest = saving.held() ? read() : std::nullopt;
      if (!latest) return {};
      both = {both.keepsTheirs};
      joined = join(*latest, both);
      if ((both.found || !both.inUse.empty()) && !both.keepsTheirs && latest != agreed) {
        agreed = std::move(latest);
        joined.reset();
      } else {
        rc = write(errors, *joined, *latest);
        if (SqlSucceeded(rc)) rc = saving.commit(errors);
      }
    }
    if (joined) return SqlSucceededOrTold(rc, errors, failure) ? joined : std::nullopt;
    both.keepsTheirs = !AskToReplace(both, what);
  }
}

// For what can only be replaced as a whole: after a No it stays as it is, and what was typed is still there, unsaved.
// `write` tells the user itself.
template <class Stored, class Read, class Write>
bool SaveWhole(const LockedSubjects& subjects, const Stored& asRead, const Read& read, const Write& write,
               const std::string& what) {
  const auto compare = [&](const Stored& latest, Overlap& both) {
    both.found = latest != asRead;
    return !both.found || !both.keepsTheirs;
  };
  const auto store = [&](SqlErrorList& errors, bool replaces, const Stored&) {
    if (replaces && write()) return Rc{0};
    AddProgramErrorToErrorList(errors, SqlDeclined);
    return Rc{-1};
  };
  return SaveJoined(subjects, read, compare, store, what, "").has_value();
}

// What was typed here, unless only others have changed it.
template <class Value>
Value JoinValue(const Value& latest, const Value& stored, const Value& now, Overlap& both) {
  if (now == stored) return latest;
  if (latest == stored || latest == now) return now;
  both.found = true;
  return both.keepsTheirs ? latest : now;
}

template <class Value, std::size_t count>  // cell by cell
std::array<Value, count> JoinValue(std::array<Value, count> latest, const std::array<Value, count>& stored,
                                   const std::array<Value, count>& now, Overlap& both) {
  for (std::size_t n = 0; n < count; ++n) latest[n] = JoinValue(latest[n], stored[n], now[n], both);
  return latest;
}

// For what is locked already. `join` is repeated when the user wants to keep what others have done.
template <class Join>
auto JoinOrAsk(const Join& join, const std::string& what) {
  Overlap both;
  auto joined = join(both);
  if (!both.found || AskToReplaceOthersChanges(what)) return joined;
  both = {.keepsTheirs = true};
  return join(both);
}

template <class Row>
std::vector<Row> RowsWithout(std::vector<Row> rows, const std::vector<Row>& others) {
  for (const Row& other : others)
    if (const auto same = std::ranges::find(rows, other); same != rows.end()) rows.erase(same);
  return rows;
}

// How a row that has been changed is known again.
template <class Row>
struct SameRow {
  std::function<bool(const Row&, const Row&)> byKey, byRest;  // when its key has been changed
  bool areUnique = true;                                      // there is only one with the same key
};

// `latest` with what was done here to `stored`.
template <class Row>
std::vector<Row> JoinRows(const std::vector<Row>& latest, const std::vector<Row>& stored, const std::vector<Row>& now,
                          const SameRow<Row>& same, Overlap& both) {
  if (latest == stored) return now;
  if (both.keepsTheirs) {  // as they would store theirs over what was done here
    Overlap mirrored;
    std::vector<Row> joined = JoinRows(now, stored, latest, same, mirrored);
    both.found |= mirrored.found;
    return joined;
  }
  std::vector<Row> joined = latest, theirs = RowsWithout(latest, stored), gone = RowsWithout(stored, latest);
  const std::vector<Row> mine = RowsWithout(now, stored);
  const auto hasKeyOf = [&](const Row& row, const std::vector<Row>& rows) {
    return std::ranges::any_of(rows, [&](const Row& other) { return same.byKey(row, other); });
  };
  const auto changedFrom = [&](const Row& former, const std::vector<Row>& rows) {
    const auto found = std::ranges::find_if(rows, [&](const Row& row) { return same.byKey(row, former); });
    const auto isRenamed = [&](const Row& row) { return same.byRest(row, former) && !hasKeyOf(row, stored); };
    return found == rows.end() ? std::ranges::find_if(rows, isRenamed) : found;
  };
  for (const Row& former : RowsWithout(stored, now)) {
    const auto taken = std::ranges::find(gone, former);  // by others: of two equal rows each may have deleted one
    if (taken == gone.end()) {
      joined.erase(std::ranges::find(joined, former));
      continue;
    }
    gone.erase(taken);
    if (const auto changed = changedFrom(former, theirs); changed == theirs.end()) {
      both.found |= changedFrom(former, mine) != mine.end();  // else both have deleted it
    } else if (std::ranges::find(mine, *changed) == mine.end()) {
      both.found = true;
      joined.erase(std::ranges::find(joined, *changed));
      theirs.erase(changed);
    }
  }
  const std::vector<Row> added = RowsWithout(mine, theirs);
  if (same.areUnique) both.found |= std::erase_if(joined, [&](const Row& row) { return hasKeyOf(row, added); }) > 0;
  joined.insert(joined.end(), added.begin(), added.end());
  return joined;
}

// For rows that others may begin to use until their deletion is saved. `inUse`: those of the `latest` that are used.
template <class Row, class Name>
std::vector<Row> JoinUsedRows(const std::vector<Row>& latest, const std::vector<Row>& inUse,
                              const std::vector<Row>& stored, std::vector<Row> now, const SameRow<Row>& same,
                              const Name& name, Overlap& both) {
  const auto hasKeyOf = [&](const Row& row, const std::vector<Row>& rows) {
    return std::ranges::any_of(rows, [&](const Row& other) { return same.byKey(row, other); });
  };
  std::vector<Row> deleted = inUse;  // or with another key
  std::erase_if(deleted, [&](const Row& row) { return hasKeyOf(row, now); });
  if (both.keepsTheirs)
    for (const Row& row : deleted) {
      std::erase_if(now, [&](const Row& other) { return same.byRest(other, row) && !hasKeyOf(other, stored); });
      now.push_back(row);
    }
  std::vector<Row> joined = JoinRows(latest, stored, now, same, both);
  for (const Row& row : deleted)
    if (!hasKeyOf(row, joined)) Str_AppendTo(both.inUse, "\n", name(row));
  return joined;
}
