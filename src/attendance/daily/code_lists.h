#pragma once
// Window: the lists All Day, AM and PM, which give a day its code. Either the first one is in use or the other two. In
// each, the digit that stands before a code chooses it, whatever was chosen before.
#include <array>
#include <optional>

#include "attendance/typed_codes.h"
#include "platform/lists.h"
#include "students/attendance_record.h"

namespace attendance {
class CodeLists {
 public:
  enum : ItemId { WholeDay = 2602, Morning, Afternoon };
  enum class By { Click, Arrow, Digit };
  struct Choice {
    Halves day;
    By by;
  };

  // The marks are drawn above the lists in use. `last`: the last code of All Day.
  CodeLists(ItemId wholeDayMark, ItemId halvesMark, Mark last);
  CodeLists(const CodeLists&) = delete;
  CodeLists& operator=(const CodeLists&) = delete;

  void Show(Halves);
  static bool Owns(ItemId hit);
  struct Digit {
    ItemId list;
    char digit;
    bool isCode;
  };
  std::optional<Digit> Typed(ItemId hit) const;  // none: the hit is no digit in one of the lists
  // Before each wait: Tab gives this hit after a code. Without one it leads to the next list, by way of GoesOn.
  static void MapTab(const TypedCodes&, ItemId afterACode);
  static bool GoesOn(ItemId hit, TypedCodes&);
  std::optional<Choice> Accept(ItemId hit);  // none: the hit has chosen no code
  Halves Choose(ItemId list, Mark);          // as if the user had

 private:
  void Select();

  ItemId wholeDayMark_, halvesMark_;
  std::array<RowList<Mark>, 3> lists_;
  Halves day_;
  bool wholeDay_ = true;
};

const char* markText(Mark);  // "Abs E"
}  // namespace attendance
