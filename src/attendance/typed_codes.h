#pragma once
// Window: whether a digit that is typed in a list of codes is a code. Clerks type without looking: number, code,
// number, code. So a digit that follows a code in the same list begins the next number. Tab leads from list to list,
// and also there whoever has left the code out: two digits at such a place begin a number too, and the first was no
// code.
#include <string>

#include "platform/basics.h"

namespace attendance {
class TypedCodes {
 public:
  void Leave() { *this = {}; }  // the lists, or the student
  void Tab(ItemId to) {         // from another of the lists
    Leave();
    reached_ = to;
  }
  bool IsReached(ItemId list) const { return reached_ == list; }

  void Choose(ItemId list, std::string_view digit = {}) {  // none: it was chosen in another way
    first_ = IsReached(list) ? digit : "";
    chosenIn_ = list;
  }
  bool IsChosen(ItemId list) const { return chosenIn_ == list; }

  bool TakesBack() const { return !first_.empty(); }  // the next digit, the code
  std::string NumberWith(char digit) const { return first_ + digit; }

 private:
  ItemId reached_ = 0, chosenIn_ = 0;  // 0: none
  std::string first_;
};
}  // namespace attendance
