#pragma once
// For subjects that many desks have open at the same time: they are locked only while one of them saves, or while a
// command changes many records. By then others may have stored something else than what is shown.
#include <algorithm>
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

// `join` makes what is to be stored out of the latest, and says whether it takes away what others have done; then the
// user is asked. `write` takes both; what it writes is kept whole or not at all. The answer is what has been stored;
// none: nothing, and the user knows. While he answers, nobody is locked out.
template <class Read, class Join, class Write, class Latest = typename std::invoke_result_t<Read>::value_type,
          class Joined = std::decay_t<std::invoke_result_t<Join, const Latest&, bool&>>>
std::optional<Joined> SaveJoined(const LockedSubjects& subjects, const Read& read, const Join& join, const Write& write,
                                 const std::string& what, std::string_view failure) {
  for (std::optional<Latest> agreed;;) {
    SqlErrorList errors;
    std::optional<Joined> joined;
    Rc rc = 0;
    {
      LockedSave saving(subjects);
      std::optional<Latest> latest = saving.held() ? read() : std::nullopt;
      if (!latest) return {};
      bool replacesOthers = false;
      joined = join(*latest, replacesOthers);
      if (replacesOthers && latest != agreed) {
        agreed = std::move(latest);
        joined.reset();
      } else {
        rc = write(errors, *joined, *latest);
        if (SqlSucceeded(rc)) rc = saving.commit(errors);
      }
    }
    if (joined) return SqlSucceededOrTold(rc, errors, failure) ? joined : std::nullopt;
    if (!AskToReplaceOthersChanges(what)) return {};
  }
}

// For what can only be replaced as a whole. `write` tells the user itself.
template <class Stored, class Read, class Write>
bool SaveWhole(const LockedSubjects& subjects, const Stored& asRead, const Read& read, const Write& write,
               const std::string& what) {
  const auto compare = [&](const Stored& latest, bool& replacesOthers) {
    replacesOthers = latest != asRead;
    return true;
  };
  const auto store = [&](SqlErrorList& errors, bool, const Stored&) {
    if (write()) return Rc{0};
    AddProgramErrorToErrorList(errors, SqlDeclined);
    return Rc{-1};
  };
  return SaveJoined(subjects, read, compare, store, what, "").has_value();
}

// What was typed here, unless only others have changed it.
template <class Value>
Value JoinValue(const Value& latest, const Value& stored, const Value& now, bool& bothChangedIt) {
  if (now == stored) return latest;
  bothChangedIt |= latest != stored && latest != now;
  return now;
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
                          const SameRow<Row>& same, bool& bothChangedOne) {
  if (latest == stored) return now;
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
      bothChangedOne |= changedFrom(former, mine) != mine.end();  // else both have deleted it
    } else if (std::ranges::find(mine, *changed) == mine.end()) {
      bothChangedOne = true;
      joined.erase(std::ranges::find(joined, *changed));
      theirs.erase(changed);
    }
  }
  const std::vector<Row> added = RowsWithout(mine, theirs);
  if (same.areUnique) bothChangedOne |= std::erase_if(joined, [&](const Row& row) { return hasKeyOf(row, added); }) > 0;
  joined.insert(joined.end(), added.begin(), added.end());
  return joined;
}
