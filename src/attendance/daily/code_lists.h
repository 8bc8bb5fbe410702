#pragma once
// Window: lists of codes. A click chooses right away. A code's digit or name, if typed, counts when the user goes on.
#include <array>
#include <optional>

#include "platform/lists.h"
#include "students/records/attendance_record.h"

namespace attendance {
struct ChosenMark {
  ItemId list;
  std::string typed;         // empty: it was clicked
  std::optional<Mark> mark;  // none: there is no such code
  Mark last;                 // of that list
};
void refuseCode(const ChosenMark&);  // tells which codes there are

class MarkList {
 public:
  MarkList(ItemId, Mark last);
  std::optional<ChosenMark> Accept(ItemId hit) const;  // none: the hit chose nothing here
  void Select(std::optional<Mark>);

 private:
  ItemId item_;
  RowList<Mark> list_;
};

// The lists All Day, AM and PM, which give a day its code. Either the first one is in use or the other two.
class CodeLists {
 public:
  enum : ItemId { WholeDay = 2602, Morning, Afternoon };

  // Draws a line above the lists in use. `last`: the last code of All Day.
  CodeLists(ItemId wholeDayMark, ItemId halvesMark, Mark last);
  CodeLists(const CodeLists&) = delete;
  CodeLists& operator=(const CodeLists&) = delete;

  void Show(std::optional<Halves>);  // none: there is nobody to show
  std::optional<ChosenMark> Accept(ItemId hit) const;
  static Halves Chosen(Halves before, ItemId list, Mark);
  static bool HaveCursor();
  static void MapTab(ItemId hit);  // only where a code ends, as Tab leads from the morning to the afternoon

 private:
  ItemId wholeDayMark_, halvesMark_;
  std::array<MarkList, 3> lists_;
  bool wholeDay_ = true;
};

const char* markText(Mark);      // "Abs E"
std::string halvesText(Halves);  // "Abs E", or "Abs E / Pres"
}  // namespace attendance
