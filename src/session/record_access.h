#pragma once
// Window: whether the record that is shown can be changed, or who has it open.
#include <list>
#include <string>
#include <utility>
#include <vector>

#include "platform/dialogs.h"
#include "session/record_holder.h"

// For windows that show one record after the other: a drawn item beside it says READ-ONLY, and who has it open. What is
// held here gets a note for others, in the user's first pause, since nobody waits then.
class RecordAccess {
 public:
  struct Kind {
    ItemId mark;
    Right right;         // to change the record
    const char* record;  // "student"
    const char* data;    // "student data"
  };
  explicit RecordAccess(const Kind&);
  void show(bool isHeld, const TableName&, std::int64_t key);
  void holdsToo(const TableName&, std::int64_t key);  // since show()
  void clear();                                       // no record is shown
  bool pause();  // for the idle procedure. True: load the record again, since somebody else has it now, or nobody
  std::string whyReadOnly() const;  // "Meyer has this student open."; empty: it is held here
  std::string whoHasItNow() const;  // once what was held here is lost: "Meyer", or "Another user"

 private:
  using Key = std::pair<const TableName*, std::int64_t>;
  void draw(const Rect&) const;
  void setMark();

  Kind kind_;
  Key shown_{};
  bool isHeld_ = true;
  std::string holder_{};
  std::vector<Key> held_{};
  std::list<HolderNote> notes_{};
  bool isNoted_ = true;  // what is held
  int pauses_ = 0;
};
