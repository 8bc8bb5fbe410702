#pragma once
// Window: the lists All Day, AM and PM, which give a day its code. Either the first one is in use or the other two. In
// each, the digit that stands before a code means it, whatever was chosen before.
#include <array>
#include <optional>

#include "attendance/typed_codes.h"
#include "platform/lists.h"
#include "students/attendance_record.h"

namespace attendance {
class CodeLists {
 public:
  enum : ItemId { WholeDay = 2602, Morning, Afternoon };

  // The marks are drawn above the lists in use. `last`: the last code of All Day.
  CodeLists(ItemId wholeDayMark, ItemId halvesMark, Mark last);
  CodeLists(const CodeLists&) = delete;
  CodeLists& operator=(const CodeLists&) = delete;

  static void GoTo(TypedCodes::Place, ItemId numbers);  // `numbers`: where they are typed
  void Show(Halves);
  static bool Owns(ItemId hit);  // a list
  struct TypedCode {
    ItemId list;
    char key;
    std::optional<Mark> mark;  // none: there is no such code
  };
  std::optional<TypedCode> Typed(ItemId hit) const;  // none: the hit is no digit in one of the lists
  void TakeLetters();                                // they are Typed as well
  static void TakeDigits(ItemId in);  // a list in which the user selects whom he codes: as if typed in that of All Day
  struct Choice {
    Halves day;
    bool byArrow;  // the user may go on through the codes
  };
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
