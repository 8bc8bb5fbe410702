#pragma once
// What one user at a time may edit as a whole, such as the comments: locked, read and changed while a window shows it.
#include <functional>
#include <optional>

#include "session/rights.h"
#include "sql/lock_for_editing.h"
#include "sql/save_lock.h"

template <class Value>
class EditedSubject {
 public:
  struct Kind {
    const char* what;  // "the comments"
    Right right;       // to change it
    // These tell the user when they fail.
    std::function<bool(WhenHeld)> lock;
    std::function<std::optional<Value>()> read;
    std::function<bool(const Value&)> write;
    std::function<Value(const Value& latest, const Value& stored, const Value& now, Overlap&)> join =
        [](const Value& latest, const Value& stored, const Value& now, Overlap& both) {
          return JoinValue(latest, stored, now, both);
        };
  };

  explicit EditedSubject(Kind kind) : kind_(std::move(kind)) {}
  ~EditedSubject() { ReleaseRows(); }
  EditedSubject(const EditedSubject&) = delete;
  EditedSubject& operator=(const EditedSubject&) = delete;

  bool open(bool toChange = true) {  // false: it can't be read
    held_ = toChange && MayChange(kind_.right) && kind_.lock(WhenHeld::Ask);
    return read();
  }
  bool takeIfFree() {  // once others have left
    held_ = kind_.lock(WhenHeld::GiveUp) && read();
    return held_;
  }
  bool held() const { return held_; }

  Value now;
  bool changed() const { return now != stored_; }
  void revert() { now = stored_; }
  const Value& stored() const { return stored_; }

  // At once and for good; it stays locked. Others may have changed it if the connection was lost: both are joined.
  // Show it again in any case. False: not all that was typed is stored, and the user knows.
  bool save() { return hold() && store(); }

  bool hold() {  // again, also after ReleaseRows(), with what others have changed. False: nothing may be written
    keepsTheirs_ = false;
    if (!held_) return false;
    while (!RowsStillLocked()) {  // the question below may stay open until the connection ends once more
      ReleaseRows();
      const std::optional<Value> latest = kind_.lock(WhenHeld::Ask) ? kind_.read() : std::nullopt;
      if (!latest) {
        ReleaseRows();  // so that the next save asks again
        return false;
      }
      Overlap both;
      now = JoinOrAsk([&](Overlap& found) { return kind_.join(*latest, stored_, now, found); }, kind_.what, both);
      keepsTheirs_ |= both.keepsTheirs;
      stored_ = *latest;
    }
    return true;
  }

 protected:
  bool store() {
    if (!changed()) return !keepsTheirs_;
    if (!kind_.write(now) || !CommitEdits()) return false;
    stored_ = now;
    if (!kind_.lock(WhenHeld::GiveUp) || !read()) ReleaseRows();  // the next save joins what others have done
    return !keepsTheirs_;
  }

 private:
  bool read() {
    const std::optional<Value> latest = kind_.read();
    if (latest) now = stored_ = *latest;
    return latest.has_value();
  }

  const Kind kind_;
  Value stored_{};
  bool held_ = false, keepsTheirs_ = false;
};
