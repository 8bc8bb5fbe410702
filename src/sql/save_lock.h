#pragma once
// For subjects that many users have open at the same time. They are locked only while one user saves, or while a
// command changes many records. By then the stored data may differ from what is shown.
#include <algorithm>
#include <array>
#include <functional>
#include <list>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/alerts.h"
#include "sql/locks.h"

using LockedSubjects = std::vector<const TableName*>;  // their lock tables

// For commands. Waits for another user's save. If somebody has a subject for longer, it tells the user who that is.
// Lock first, then read.
class SaveLock {
 public:
  explicit SaveLock(const LockedSubjects&);
  bool held() const { return held_; }

 private:
  std::list<TableLock> locks_;
  bool held_ = true;
};

// For a window's save, which is stored whole or not at all. Waits and tells as SaveLock does, but in only two trips to
// the server. It ends with the connection: a crashed program locks nobody out.
class LockedSave {
 public:
  explicit LockedSave(const LockedSubjects&);
  bool held() const { return writing_.has_value(); }
  Rc commit(SqlErrorList& e) { return writing_->commit(e); }

 private:
  std::optional<AllOrNothing> writing_;
};

// Two users changed the same data. The user is asked whether to replace the other's changes. What only this user
// changed is always stored.
struct Overlap {
  bool keepsTheirs = false;  // the user said No
  bool found = false;
  std::string inUse;                // deleted here, but others' new records use it: one name per line
  std::set<std::string> rows = {};  // names of the rows where it was found, if any
};
bool AskToReplace(const Overlap&, const std::string& what);
std::string ListedInQuestion(std::vector<std::string> names);  // "Adams, Jo; Berg, Ann; ..."

// `join` merges the latest data into what is to be stored, and reports an overlap; then the user is asked. `write` gets
// both; all that it writes is kept, or nothing. Returns what was stored, for the window to show; none: nothing was, and
// the user knows. While the user answers, nobody is locked out.
template <class Read, class Join, class Write, class Latest = typename std::invoke_result_t<Read>::value_type,
          class Joined = std::decay_t<std::invoke_result_t<Join, const Latest&, Overlap&>>>
std::optional<Joined> SaveJoined(const LockedSubjects& subjects, const Read& read, const Join& join, const Write& write,
                                 const std::string& what, std::string_view failure) {
  Overlap both;
  for (std::optional<Latest> agreed;;) {
    {
      LockedSave saving(subjects);
      std::optional<Latest> latest = saving.held() ? read() : std::nullopt;
      if (!latest) return {};
      both = {both.keepsTheirs};
      std::optional<Joined> joined = join(*latest, both);
      if ((!both.found && both.inUse.empty()) || both.keepsTheirs || latest == agreed) {
        SqlErrorList errors;
        Rc rc = write(errors, *joined, *latest);
        if (SqlSucceeded(rc)) rc = saving.commit(errors);
        return SqlSucceededOrTold(rc, errors, failure) ? joined : std::nullopt;
      }
      agreed = std::move(latest);
    }
    both.keepsTheirs = !AskToReplace(both, what);
  }
}

// For data that can only be replaced as a whole. After a No the stored data stays, `show` gets it, and the result is
// false. `write` tells the user itself.
template <class Stored, class Read, class Write, class Show>
bool SaveWhole(const LockedSubjects& subjects, const Stored& asRead, const Read& read, const Write& write,
               const Show& show, const std::string& what) {
  const auto compare = [&](const Stored& latest, Overlap& both) {
    both.found = latest != asRead;
    return both.found && both.keepsTheirs ? std::optional(latest) : std::nullopt;
  };
  const auto store = [&](SqlErrorList& errors, const std::optional<Stored>& theirs, const Stored&) {
    if (theirs || write()) return Rc{0};
    AddProgramErrorToErrorList(errors, SqlDeclined);
    return Rc{-1};
  };
  const std::optional<std::optional<Stored>> saved = SaveJoined(subjects, read, compare, store, what, "");
  if (saved && *saved) show(**saved);
  return saved && !*saved;
}

// What was typed here, unless only others have changed it.
template <class Value>
Value JoinValue(const Value& latest, const Value& stored, const Value& now, Overlap& both) {
  if (now == stored) return latest;
  if (latest == stored || latest == now) return now;
  both.found = true;
  return both.keepsTheirs ? latest : now;
}

// If `join` finds an overlap, the question uses this name.
template <class Join>
auto JoinNamed(const std::string& name, Overlap& both, const Join& join) {
  Overlap here{both.keepsTheirs};
  const auto joined = join(here);
  both.found |= here.found;
  if (here.found && !name.empty()) both.rows.insert(name);
  return joined;
}

template <class Value, std::size_t count>  // cell by cell
std::array<Value, count> JoinValue(std::array<Value, count> latest, const std::array<Value, count>& stored,
                                   const std::array<Value, count>& now, Overlap& both) {
  for (std::size_t n = 0; n < count; ++n) latest[n] = JoinValue(latest[n], stored[n], now[n], both);
  return latest;
}

template <class Table, class Row>  // column by column
Row JoinColumns(const Table& table, const Row& latest, const Row& stored, const Row& now, Overlap& both) {
  return table.joined(latest, stored, now, [&](const auto& theirs, const auto& former, const auto& mine) {
    return JoinValue(theirs, former, mine, both);
  });
}

// Merges part by part. A part is a member, or several in a std::tie. All that no part names is one more.
template <class Record, class... Parts>
Record JoinParts(const Record& latest, const Record& stored, const Record& now, Overlap& both, const Parts&... part) {
  const auto rest = [&](Record record) {
    ((std::invoke(part, record) = std::invoke(part, stored)), ...);
    return record;
  };
  Record joined = JoinValue(rest(latest), stored, rest(now), both);
  ((std::invoke(part, joined) =
        JoinValue(std::invoke(part, latest), std::invoke(part, stored), std::invoke(part, now), both)),
   ...);
  return joined;
}

// For rows that form one value per key: the groups of a course, the lines of an area.
template <class Row, class Key>
std::vector<Row> JoinByKey(const std::vector<Row>& latest, const std::vector<Row>& stored, const std::vector<Row>& now,
                           Overlap& both, const Key& key) {
  std::vector<Row> joined;
  for (const auto* rows : {&latest, &now})
    for (const Row& first : *rows) {
      const auto isOther = [&](const Row& row) { return std::invoke(key, row) != std::invoke(key, first); };
      const auto ofKey = [&](std::vector<Row> all) {
        std::erase_if(all, isOther);
        return all;
      };
      if (!std::ranges::all_of(joined, isOther)) continue;
      std::ranges::copy(JoinValue(ofKey(latest), ofKey(stored), ofKey(now), both), std::back_inserter(joined));
    }
  return joined;
}

template <class Row>
std::vector<Row> RowsWithout(std::vector<Row> rows, const std::vector<Row>& others) {
  for (const Row& other : others)
    if (const auto same = std::ranges::find(rows, other); same != rows.end()) rows.erase(same);
  return rows;
}

// How to recognize a row after a change.
template <class Row>
struct SameRow {
  std::function<bool(const Row&, const Row&)> byKey, byRest;  // byRest: if the key has been changed
  bool areUnique = true;                                      // no two rows have the same key
  // True: two users' new rows mean the same, whatever their keys: one course in different sections.
  std::function<bool(const Row&, const Row&)> byMeaning = {};
  std::function<std::string(const Row&)> name = {};  // for questions
  // Merges a row that both have changed; none: as one value.
  std::function<Row(const Row& latest, const Row& stored, const Row& now, Overlap&)> join = {};
};

template <class Row>
struct RowOfTwo {  // none: deleted, or not there yet
  std::optional<Row> stored, theirs, mine, joined = {};
};

// Finds what became of each of the `stored` rows, then lists those that were added.
template <class Row>
std::vector<RowOfTwo<Row>> FollowRows(std::vector<Row> latest, const std::vector<Row>& stored, std::vector<Row> now,
                                      const SameRow<Row>& same) {
  using IsIt = std::function<bool(const Row&, const Row&)>;
  std::vector<RowOfTwo<Row>> rows;
  for (const Row& row : stored) rows.push_back({row, {}, {}});
  const auto isRenamed = [&](const Row& row, const Row& former) {
    const auto hasItsKey = [&](const Row& other) { return same.byKey(row, other); };
    return same.byRest(row, former) && std::ranges::none_of(stored, hasItsKey);
  };
  const auto follow = [&](std::optional<Row> RowOfTwo<Row>::*of, std::vector<Row>& left) {
    for (const IsIt& isIt : {IsIt(std::equal_to()), same.byKey, IsIt(isRenamed)})
      for (RowOfTwo<Row>& row : rows) {
        const auto found =
            row.*of ? left.end() : std::ranges::find_if(left, [&](const Row& each) { return isIt(each, *row.stored); });
        if (found == left.end()) continue;
        row.*of = *found;
        left.erase(found);
      }
  };
  follow(&RowOfTwo<Row>::theirs, latest);
  follow(&RowOfTwo<Row>::mine, now);
  for (const Row& row : latest) rows.push_back({{}, row, {}});
  for (const IsIt& isIt : {IsIt(std::equal_to()), same.byMeaning}) {
    std::vector<Row> alone;
    for (const Row& row : now) {
      const auto isAddedByBoth = [&](const RowOfTwo<Row>& other) {
        return !other.stored && !other.mine && isIt && isIt(*other.theirs, row);
      };
      const auto alike = std::ranges::find_if(rows, isAddedByBoth);
      if (alike == rows.end())
        alone.push_back(row);
      else
        alike->mine = row;
    }
    now = std::move(alone);
  }
  for (const Row& row : now) rows.push_back({{}, {}, row});
  return rows;
}

// Applies to `latest` what was done here to `stored`.
template <class Row>
std::vector<Row> JoinRows(const std::vector<Row>& latest, const std::vector<Row>& stored, const std::vector<Row>& now,
                          const SameRow<Row>& same, Overlap& both) {
  if (latest == stored) return now;
  std::vector<RowOfTwo<Row>> rows = FollowRows(latest, stored, now, same);
  const auto nameOf = [&](const RowOfTwo<Row>& row) {
    return same.name ? same.name(row.theirs ? *row.theirs : row.stored ? *row.stored : *row.mine) : "";
  };
  for (RowOfTwo<Row>& row : rows)
    row.joined = JoinNamed(nameOf(row), both, [&](Overlap& here) {
      return same.join && row.theirs && row.stored && row.mine
                 ? std::optional(same.join(*row.theirs, *row.stored, *row.mine, here))
                 : JoinValue(row.theirs, row.stored, row.mine, here);
    });

  // If both gave one key to different rows, the side that gives way gets the other side's version of its row.
  const auto kept = both.keepsTheirs ? &RowOfTwo<Row>::theirs : &RowOfTwo<Row>::mine;
  const auto other = both.keepsTheirs ? &RowOfTwo<Row>::mine : &RowOfTwo<Row>::theirs;
  const auto givesWay = [&](const RowOfTwo<Row>& row) {
    return row.joined && row.joined != row.*kept && std::ranges::any_of(rows, [&](const RowOfTwo<Row>& each) {
             return &each != &row && each.joined && each.joined != each.*other && same.byKey(*each.joined, *row.joined);
           });
  };
  if (same.areUnique)
    for (auto row = std::ranges::find_if(rows, givesWay); row != rows.end();
         row = std::ranges::find_if(rows, givesWay)) {
      row->joined = (*row).*kept;
      both.found = true;
      if (same.name) both.rows.insert(nameOf(*row));
    }

  std::vector<Row> joined;
  for (const RowOfTwo<Row>& row : rows)
    if (row.joined) joined.push_back(*row.joined);
  return joined;
}

// For rows that others may start to use before their deletion is saved. `inUse`: the `latest` rows that are used.
template <class Row>
std::vector<Row> JoinUsedRows(const std::vector<Row>& latest, const std::vector<Row>& inUse,
                              const std::vector<Row>& stored, std::vector<Row> now, const SameRow<Row>& same,
                              Overlap& both) {
  const auto hasKeyOf = [&](const Row& row, const std::vector<Row>& rows) {
    return std::ranges::any_of(rows, [&](const Row& other) { return same.byKey(row, other); });
  };
  std::vector<Row> deleted = inUse;  // or given another key
  std::erase_if(deleted, [&](const Row& row) { return hasKeyOf(row, now); });
  if (both.keepsTheirs)
    for (const RowOfTwo<Row>& row : FollowRows(latest, stored, now, same)) {
      if (!row.theirs || !std::ranges::count(deleted, *row.theirs)) continue;
      if (row.mine) now.erase(std::ranges::find(now, *row.mine));
      now.push_back(*row.theirs);
    }
  std::vector<Row> joined = JoinRows(latest, stored, now, same, both);
  for (const Row& row : deleted)
    if (!hasKeyOf(row, joined)) Str_AppendTo(both.inUse, "\n", same.name(row));
  return joined;
}
