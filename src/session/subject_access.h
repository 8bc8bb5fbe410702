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

  ItemId idle();  // for the idle procedure
  // After that hit: locks it, if it is free, and then `show` reads and shows all again.
  template <class Show, class Seen = decltype(&Win_ShownValues)>
  void takeOver(const Show& show, const Seen& seen = &Win_ShownValues) {
    const auto load = [&] {
      if (take()) show();
      return held_;
    };
    access_.follow(load, seen);
  }
  bool held() const { return held_; }
  void refuse() { access_.refuse(); }

 private:
  bool take();

  RecordAccess access_;
  const TableName& table_;
  bool held_;
  const std::function<bool()> take_;
};
