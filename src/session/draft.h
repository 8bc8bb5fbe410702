#pragma once
// Window: what somebody edits, a record or a subject such as the comments, while others may do the same. Whoever looks
// keeps nobody out. Whoever types takes it by name, so that others see READ-ONLY and who has it, until they try again.
// That is a courtesy which ends with the connection: what keeps data whole is the save, which joins both.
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
  void showAccess(ItemId mark);  // READ-ONLY stands there, with the reason, for as long as that holds
  const std::string& whyReadOnly() const { return why_; }  // as it stands there
  void refuse() const;                                     // tells why nothing has been changed
  void tellChanged() const;                                // whoever is about to type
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
    Right right;                           // to change it
    std::vector<const TableName*> tables;  // locked while it is saved; the first one's name stands for it
    std::int64_t key = AllRecords;         // of a record; then `row` locks that alone
    RowLock row = {};
    LockedSubjects lockTables = {};  // which other programs ask, too
    // These tell the user when they fail. Inside a save `read` locks what `row` does not, and `write` gets what is
    // stored, too.
    std::function<std::optional<Value>(bool lock)> read;
    std::function<bool(const Value& now, const Value& latest)> write;
    std::function<Value(const Value& latest, const Value& stored, const Value& now, Overlap&)> join =
        [](const Value& latest, const Value& stored, const Value& now, Overlap& both) {
          return JoinValue(latest, stored, now, both);
        };
    // Of a record that isn't stored yet. It is all that a save does: it adds the rows, whole or not at all, fills in
    // the numbers that they get, and tells the user when it fails. Then open the record anew, with a draft of its own.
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
  bool openToChange() {  // for editors of a whole subject, which is taken at once
    name_.take();
    return open();
  }
  void showAccess(ItemId mark) { name_.showAccess(mark); }
  const std::string& whyReadOnly() const { return name_.whyReadOnly(); }
  bool held() const { return name_.held(); }

  // With the first change. False: `now` is what is stored, and is to be shown again. The user knows who has it, or
  // that others have changed it since he began to look.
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
    name_.leave();  // until he types again he only looks
    name_.tellChanged();
    return false;
  }

  // At once and for good. Show it again in any case. False: not all that was typed is stored, and the user knows.
  bool save() {
    if (!changed()) return true;
    if (kind_.add) return saveNew();
    bool keepsTheirs = false, isWritten = false;
    std::optional<Value> written;  // as the tables keep it: in plain letters, for one
    const auto join = [&](const Value& latest, Overlap& both) {
      keepsTheirs = both.keepsTheirs;
      return latest == stored_ ? now : kind_.join(latest, stored_, now, both);
    };
    const auto write = [&](SqlErrorList& e, const Value& joined, const Value& latest) {
      if (joined == latest) return Rc{0};
      isWritten = true;
      if (kind_.write(joined, latest) && (written = kind_.read(true))) return Rc{0};
      AddProgramErrorToErrorList(e, SqlDeclined);
      return Rc{-1};
    };
    const std::optional<Value> saved = SaveJoined(
        kind_.lockTables, [this] { return latestToWrite(); }, join, write, kind_.what, "");
    if (saved) {
      now = stored_ = written.value_or(*saved);
      name_.leave();
    }
    if (!saved && isWritten) kind_.read(false);  // what the program has in memory is as it was, too
    return saved && !keepsTheirs;
  }

  // Ask before. `erase` deletes its rows, and tells when that fails. False: it stands as it was, or as others have
  // changed it, and is to be shown again: the user knows.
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
