#pragma once
// Window: whether a whole subject can be changed that one user at a time may edit, or who has it open.
#include "session/record_access.h"

// For editors that hold their subject while they are open. Whoever comes later reads it, sees who has it, and can
// change it as soon as they have left.
class SubjectAccess {
 public:
  static constexpr ItemId OthersHaveLeft = 567;  // a hit of no item
  // `kind` says "the comments" and "comments"; `take` locks them if they are free, and asks nobody.
  SubjectAccess(const RecordAccess::Kind& kind, const TableName&, bool isHeld, std::function<bool()> take);

  ItemId idle();    // for the idle procedure
  bool takeOver();  // after that hit. True: it is held now, and all that is shown has to be read again
  // In a list of numbered names who types at once adds one, and replaces none: the place where he is to stand now,
  // which is the next free one if others have filled that in which he waited.
  int takeOverAt(int place, int last, const std::function<bool(int place)>& isFree);
  bool held() const { return held_; }
  void refuse() const { access_.refuse(); }

 private:
  RecordAccess access_;
  const TableName& table_;
  bool held_;
  const std::function<bool()> take_;
};
