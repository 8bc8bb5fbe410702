#pragma once
// For subjects that many desks have open at the same time: they are locked only while one of them saves, or while a
// command changes many records. By then others may have stored something else than what is shown.
#include <algorithm>
#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "sql/locks.h"

using LockedSubjects = std::vector<const TableName*>;  // their lock tables

// Waits for another desk's save. When somebody has a subject for longer, the user is told who that is. Lock first, then
// read.
class SaveLock {
 public:
  explicit SaveLock(const LockedSubjects&);
  bool held() const { return held_; }

 private:
  std::list<TableLock> locks_;
  bool held_ = true;
};

// `join` makes what is to be stored out of the latest, and says whether it takes away what others have done; then the
// user is asked. `write` takes both. The answer is what has been stored; none: nothing, and the user knows. While he
// reads or answers, nobody is locked out.
template <class Read, class Join, class Write, class Latest = typename std::invoke_result_t<Read>::value_type,
          class Joined = std::decay_t<std::invoke_result_t<Join, const Latest&, bool&>>>
std::optional<Joined> SaveJoined(const LockedSubjects& subjects, const Read& read, const Join& join, const Write& write,
                                 const std::string& what, std::string_view failure) {
  for (std::optional<Latest> agreed;;) {
    SqlErrorList errors;
    std::optional<Joined> joined;
    Rc rc = 0;
    {
      const SaveLock lock(subjects);
      std::optional<Latest> latest = lock.held() ? read() : std::nullopt;
      if (!latest) return {};
      bool replacesOthers = false;
      joined = join(*latest, replacesOthers);
      if (replacesOthers && latest != agreed) {
        agreed = std::move(latest);
        joined.reset();
      } else {
        rc = write(errors, *joined, *latest);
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

template <class Row>
std::vector<Row> RowsWithout(std::vector<Row> rows, const std::vector<Row>& others) {
  for (const Row& other : others)
    if (const auto same = std::ranges::find(rows, other); same != rows.end()) rows.erase(same);
  return rows;
}

// `latest` with what was done here to `stored`. `isSame` knows a row again that has been changed; `areUnique`: there is
// only one of the kind.
template <class Row, class IsSame>
std::vector<Row> JoinRows(const std::vector<Row>& latest, const std::vector<Row>& stored, const std::vector<Row>& now,
                          const IsSame& isSame, bool areUnique, bool& bothChangedOne) {
  if (latest == stored) return now;
  std::vector<Row> joined = latest, theirs = RowsWithout(latest, stored);
  const std::vector<Row> mine = RowsWithout(now, stored);
  for (const Row& former : RowsWithout(stored, now)) {
    const auto isIt = [&](const Row& row) { return isSame(row, former); };
    if (const auto untouched = std::ranges::find(joined, former); untouched != joined.end()) {
      joined.erase(untouched);
    } else if (const auto changed = std::ranges::find_if(theirs, isIt); changed == theirs.end()) {
      bothChangedOne |= std::ranges::any_of(mine, isIt);  // else both have deleted it
    } else if (std::ranges::find(mine, *changed) == mine.end()) {
      bothChangedOne = true;
      joined.erase(std::ranges::find(joined, *changed));
      theirs.erase(changed);
    }
  }
  const std::vector<Row> added = RowsWithout(mine, theirs);
  const auto isReplaced = [&](const Row& row) {
    return std::ranges::any_of(added, [&](const Row& other) { return isSame(row, other); });
  };
  if (areUnique) bothChangedOne |= std::erase_if(joined, isReplaced) > 0;
  joined.insert(joined.end(), added.begin(), added.end());
  return joined;
}
