#pragma once
// Window: whether the record that is shown can be changed, or who has it open.
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "platform/dialogs.h"
#include "platform/shown_values.h"
#include "session/record_holder.h"

// READ-ONLY is said nowhere else, and never without the reason: on a drawn item. No reason: it can be changed. Where
// there is no room for the name with which the reason begins, that is shortened.
void ReadOnly_Show(ItemId mark, std::string why, const std::string& name = {});
std::string ReadOnly_ByRight(Right, const char* data);  // "You may not change student data.", or "" to whom he may

// For windows that show one record after the other: a drawn item beside it says READ-ONLY, and who has it open. What is
// held here gets a note for others, in the user's first pause, since nobody waits then.
class RecordAccess {
 public:
  struct Kind {
    ItemId mark;
    Right right;                      // to change the record
    const char* record;               // "this student"
    const char* data;                 // "student data"
    bool hasNamelessHolders = false;  // some leave no note at all, and to load it again disturbs nobody
  };
  explicit RecordAccess(const Kind& kind) : kind_(kind) { setMark(); }
  void show(bool isHeld, const TableName&, std::int64_t key);
  // It can be changed, and is not held before that: whoever only looks locks nobody out. `isAsShown` tells whether the
  // others have left it as it is: while the cursor waits in Find, what is shown follows them.
  void showFree(std::function<bool()> isAsShown = {});
  void showFree(const TableName&, std::int64_t key, std::function<bool()> isAsShown);  // unless somebody has it open
  void clear();                                                                        // no record is shown
  void leave();   // nothing is held here until the next show()
  bool pause();   // for the idle procedure. True: follow() the others, who have changed the record or left it
  void refuse();  // tells the user why nothing has been changed
  std::string whyReadOnly() const;  // "Meyer has this student open."; empty: it is held here

  // `load` reads and shows again what others may have changed. Whoever may be about to type is told if he reads
  // something else then. `seen`: for a window whose values are no texts. False: `load` has failed.
  template <class Load, class Seen = decltype(&Win_ShownValues)>
  bool follow(const Load& load, const Seen& seen = &Win_ShownValues) const {
    const auto before = seen();
    if (!load()) return false;
    if (seen() != before) tellChanged();
    return true;
  }

 private:
  using Key = std::pair<const TableName*, std::int64_t>;
  void tellChanged() const;
  void setMark() const { ReadOnly_Show(kind_.mark, whyReadOnly(), holder_); }

  Kind kind_;
  Key shown_{};
  bool isHeld_ = true;
  std::function<bool()> isAsShown_{};  // of a free record
  std::string holder_{};
  std::optional<Key> held_{};
  HolderNote note_{};
  bool isNoted_ = true;  // what is held
  unsigned pauses_ = 0;  // while others have it
};
