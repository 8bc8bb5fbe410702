#pragma once
// Window: a record, or a subject such as the comments, that several users may edit. Viewing locks nobody out. Typing
// claims it by name: others see READ-ONLY and who has it, until they try again. The claim is a courtesy, and ends with
// the connection. The save keeps data whole, as it merges both users' changes.
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "platform/dialogs.h"
#include "session/record_holder.h"
#include "sql/save_lock.h"

class DraftName {
 public:
  DraftName(const char* what, Right right, const TableName& table, std::int64_t key)
      : what_(what), right_(right), table_(table), key_(key) {}
  bool take();  // if nobody else has it, and the user may change it
  bool held() const { return isAlone_ && isAlone_->held(); }
  void leave() { isAlone_.reset(); }
  void showAccess(ItemId mark);  // shows READ-ONLY there, with the reason, for as long as it applies
  const std::string& whyReadOnly() const { return why_; }  // as shown there
  void refuse() const;                                     // tells why nothing has been changed
  void tellChanged() const;                                // tells a user who is about to type
  void tellUnsaved(const SqlErrorList&) const;

 private:
  const char* const what_;
  const Right right_;
  const TableName& table_;
  const std::int64_t key_;
  std::optional<NamedLock> isAlone_;
  ItemId mark_ = 0;
  std::string why_;
};

template <class Value>
class Draft {
 public:
  struct Kind {
    const char* what;                      // "the comments", "this student"
    Right right;                           // needed to change it
    std::vector<const TableName*> tables;  // locked during a save; the first one's name identifies the draft
    std::int64_t key = AllRecords;         // of a record; then `row` locks only that record
    RowLock row = {};
    LockedSubjects lockTables = {};  // which other programs check, too
    // These tell the user when they fail. In a save, `read` locks what `row` does not, and `write` also gets what is
    // stored.
    std::function<std::optional<Value>(bool lock)> read;
    std::function<bool(const Value& now, const Value& latest)> write;
    std::function<Value(const Value& latest, const Value& stored, const Value& now, Overlap&)> join =
        [](const Value& latest, const Value& stored, const Value& now, Overlap& both) {
          return JoinValue(latest, stored, now, both);
        };
    // For a record that isn't stored yet, a save calls only this. It adds all of the rows or none, fills in the numbers
    // that they get, and tells the user when it fails. Then open the record again, with a draft of its own.
    std::function<bool(Value& now)> add = {};
  };
  explicit Draft(Kind kind)
      : kind_(std::move(kind)), name_(kind_.what, kind_.right, *kind_.tables.front(), kind_.key) {}

  Value now{};
  bool changed() const { return now != stored_; }
  void revert() {
    now = stored_;
    name_.leave();
  }
  const Value& stored() const { return stored_; }

  bool open() {  // false: it can't be read, and the user knows
    const std::optional<Value> latest = kind_.read(false);
    if (latest) now = stored_ = *latest;
    return latest.has_value();
  }
  bool openToChange() {  // for editors of a whole subject, which is claimed right away
    name_.take();
    return open();
  }
  void showAccess(ItemId mark) { name_.showAccess(mark); }
  const std::string& whyReadOnly() const { return name_.whyReadOnly(); }
  bool held() const { return name_.held(); }

  // Call at the first change. False: `now` is what is stored; show it again. The user knows who has it, or that others
  // have changed it since it was opened.
  bool take() {
    if (held()) return true;
    const Value seen = stored_, typed = std::exchange(now, stored_);
    if (!name_.take()) {
      name_.refuse();
      return false;
    }
    if (!open()) return false;
    if (stored_ == seen) {
      now = typed;
      return true;
    }
    name_.leave();  // the user only views it until they type again
    name_.tellChanged();
    return false;
  }

  // Stores the changes right away. Show `now` again in any case. False: not all of them are stored, and the user knows.
  bool save() {
    if (!changed()) return true;
    if (kind_.add) return saveNew();
    bool keepsTheirs = false, isWritten = false;
    std::optional<Value> written;  // as the tables store it: in plain letters, for example
    const auto join = [&](const Value& latest, Overlap& both) {
      keepsTheirs = both.keepsTheirs;
      return latest == stored_ ? now : kind_.join(latest, stored_, now, both);
    };
    const auto write = [&](SqlErrorList& e, const Value& joined, const Value& latest) {
      if (joined == latest) return Rc{0};
      isWritten = true;
      written = kind_.write(joined, latest) ? kind_.read(true) : std::nullopt;
      if (written) return Rc{0};
      AddProgramErrorToErrorList(e, SqlDeclined);
      return Rc{-1};
    };
    const std::optional<Value> saved = SaveJoined(
        kind_.lockTables, [this] { return latestToWrite(); }, join, write, kind_.what, "");
    if (saved) {
      now = stored_ = written.value_or(*saved);
      name_.leave();
    }
    if (!saved && isWritten) kind_.read(false);  // puts back what the program has in memory, too
    return saved && !keepsTheirs;
  }

  // Ask the user first. `erase` deletes the rows, and tells the user when that fails. False: it is unchanged, or others
  // have changed it. Show it again; the user knows.
  bool remove(const std::function<bool()>& erase) {
    if (!take()) return false;
    bool isAsSeen = true, isErased = false;
    {
      SqlErrorList e;
      LockedSave saving(kind_.lockTables);
      const std::optional<Value> latest = saving.held() ? latestToWrite() : std::nullopt;
      isAsSeen = !latest || *latest == stored_;
      isErased = latest && isAsSeen && erase() && SqlSucceededOrTold(saving.commit(e), e, "");
    }
    if (!isAsSeen && open()) name_.tellChanged();
    return isErased;
  }

 private:
  bool saveNew() {
    Value added = now;
    if (!kind_.add(added)) return false;
    now = stored_ = std::move(added);
    return true;
  }

  std::optional<Value> latestToWrite() const {
    SqlErrorList e;
    bool isLocked = true;
    if (kind_.row)
      isLocked = SqlSucceeded(kind_.row(e));
    else
      for (const TableName* table : kind_.tables) isLocked = isLocked && SqlSucceeded(SqlLockAllRows(e, *table));
    if (isLocked) return kind_.read(true);
    name_.tellUnsaved(e);
    return {};
  }

  const Kind kind_;
  DraftName name_;
  Value stored_{};
};
